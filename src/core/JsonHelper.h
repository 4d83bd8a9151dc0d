#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

// Small operations around JSON texts.
namespace JsonHelper {

// Compact, with the members in the order in which they are given: ToJsonStr({{"id", 3}, {"name", "麦子"}}).
std::string ToJsonStr(const nlohmann::ordered_json& value);

// An object of any text: JSON without its "&nbsp;", {} for no text, and anything else as the member "res".
nlohmann::json ToJObject(const std::string& text);

// An object or an array without a mistake, blanks around it allowed.
bool IsValidJson(std::string_view text);

// What T says of itself for the JSON library; T{} for no text.
template <class T>
T ToObject(const std::string& text) {
  return text.empty() ? T{} : nlohmann::json::parse(text).get<T>();
}
template <class T>
std::vector<T> ToList(const std::string& text) {
  return ToObject<std::vector<T>>(text);
}

// Stores the value whether or not the key is there already.
template <class Map>
bool AddOrChange(Map& map, const typename Map::key_type& key, typename Map::mapped_type value) {
  map[key] = std::move(value);
  return true;
}

}  // namespace JsonHelper
