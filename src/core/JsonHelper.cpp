#include "core/JsonHelper.h"

#include "engine/hotfix.h"

using nlohmann::json;

MEMBERS(JsonHelper, void, ToJsonStr, ToJson, ToJObject, IsValidJson)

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

json JsonHelper::ToJObject(const std::string& text) {
  HOTFIX_VALUE(text);
  if (text.empty()) return json::object();
  if (!IsValidJson(text)) return {{"res", " " + text}};
  const std::string blank = "&nbsp;";
  std::string clean = text;
  for (size_t place = 0; (place = clean.find(blank, place)) != clean.npos;) clean.erase(place, blank.size());
  return json::parse(clean);
}
