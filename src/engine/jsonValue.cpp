// How JSON reads as a script's value, and the other way round.
#include <nlohmann/json.hpp>

#include "engine/class.h"

using nlohmann::json;
using nlohmann::ordered_json;

namespace {

template <class Json>
Value read(const Json& from) {
  if (from.is_boolean()) return {from.template get<bool>()};
  if (from.is_number_integer()) return {from.template get<int64_t>()};
  if (from.is_number()) return {from.template get<double>()};
  if (from.is_string()) return {from.template get<std::string>()};
  if (from.is_array()) {
    auto list = std::make_shared<Values>();
    for (const Json& one : from) list->push_back(read(one));
    return {list};
  }
  if (!from.is_object()) return {};
  auto pairs = std::make_shared<Value::Pairs>();
  for (const auto& [key, one] : from.items()) pairs->emplace_back(Value{key}, read(one));
  return {pairs};
}

template <class Json>
struct Write {
  Json operator()(std::monostate) const { return nullptr; }
  template <class Plain>
  Json operator()(const Plain& value) const {
    return value;
  }
  Json operator()(const std::shared_ptr<Values>& list) const {
    Json array = Json::array();
    for (const Value& one : *list) array.push_back(toJson(one));
    return array;
  }
  Json operator()(const std::shared_ptr<Value::Pairs>& pairs) const {
    Json object = Json::object();
    for (const auto& [key, one] : *pairs) object[key.text()] = toJson(one);
    return object;
  }
  Json operator()(const std::shared_ptr<Look>& look) const {
    const auto* plain = dynamic_cast<const ObjectLook*>(look.get());
    if (!plain) return look->text();
    Json object = Json::object();
    for (const Member* field : plain->type.fields())
      object[std::string(field->name)] = toJson(field->type->get(field->field(plain->object)));
    return object;
  }
  Json operator()(const AnyRef&) const { return nullptr; }
  Json operator()(const std::shared_ptr<Value::Function>&) const { return nullptr; }

  static Json toJson(const Value& value) { return std::visit(Write(), value.held); }
};

}  // namespace

Value Convert<json>::to(const json& from) {
  return read(from);
}
json Convert<json>::from(const Value& value) {
  return Write<json>::toJson(value);
}
Value Convert<ordered_json>::to(const ordered_json& from) {
  return read(from);
}
ordered_json Convert<ordered_json>::from(const Value& value) {
  return Write<ordered_json>::toJson(value);
}
