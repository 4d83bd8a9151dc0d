#include "core/JsonHelper.h"

#include "core/TimeUtils.h"
#include "engine/hotfix.h"

using nlohmann::json;

// What a script has answered turns itself into JSON; the library would take it for a text.
template <>
struct nlohmann::adl_serializer<HotfixAnswer> {};

MEMBERS(JsonHelper, void, ToJsonStr,
        (ToJson, nlohmann::json(const std::string&), std::string(const Value&, const std::string&)),
        ToJObject, IsValidJson)

std::string JsonHelper::ToJsonStr(const nlohmann::ordered_json& value) {
  HOTFIX_VALUE(value);
  // Text that is no UTF-8 must not keep a request from going out.
  return value.dump(-1, ' ', false, json::error_handler_t::replace);
}

bool JsonHelper::IsValidJson(std::string_view text) {
  HOTFIX_VALUE(text);
  const size_t first = text.find_first_not_of(" \t\r\n");
  return first != text.npos && (text[first] == '{' || text[first] == '[') && json::accept(text);
}

json JsonHelper::ToJson(const std::string& text) {
  HOTFIX_VALUE(text);
  return text.empty() ? json() : json::parse(text);
}

// Dates become texts, wherever they are in it.
static Value dated(const Value& value, const std::string& format) {
  if (const DateTime* date = dateIn(value)) return {date->written(format)};
  if (const auto* list = std::get_if<std::shared_ptr<Values>>(&value.held)) {
    auto made = std::make_shared<Values>();
    for (const Value& one : **list) made->push_back(dated(one, format));
    return {made};
  }
  if (const auto* pairs = std::get_if<std::shared_ptr<Value::Pairs>>(&value.held)) {
    auto made = std::make_shared<Value::Pairs>();
    for (const auto& [key, one] : **pairs) made->emplace_back(key, dated(one, format));
    return {made};
  }
  return value;
}

std::string JsonHelper::ToJson(const Value& value, const std::string& datetimeformats) {
  HOTFIX_VALUE(value, datetimeformats);
  return ToJsonStr(dated(value, datetimeformats).as<nlohmann::ordered_json>());
}

json JsonHelper::ToJObject(const std::string& text) {
  HOTFIX_VALUE(text);
  if (text.empty()) return json::object();
  if (!IsValidJson(text)) return {{"res", " " + text}};
  const std::string blank = "&nbsp;";
  std::string clean = text;
  for (size_t place = 0; (place = clean.find(blank, place)) != clean.npos;) clean.erase(place, blank.size());
  return json::parse(clean);
}
