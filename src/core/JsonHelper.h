#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "engine/class.h"

// Small operations around JSON texts. Tables of scripts are written and read as well.
struct JsonHelper {
  // Compact, with the members in the order in which they are given: ToJsonStr({{"id", 3}, {"name", "麦子"}}).
  static std::string ToJsonStr(const nlohmann::ordered_json& value);

  // An object of any text: JSON without its "&nbsp;", {} for no text, and anything else as the member "res".
  static nlohmann::json ToJObject(const std::string& text);

  // An object or an array without a mistake, blanks around it allowed.
  static bool IsValidJson(std::string_view text);

  // What T says of itself for the JSON library; T{} for no text.
  template <class T>
  static T ToObject(const std::string& text) {
    return text.empty() ? T{} : nlohmann::json::parse(text).get<T>();
  }
  template <class T>
  static std::vector<T> ToList(const std::string& text) {
    return ToObject<std::vector<T>>(text);
  }

  // What the text holds; none for no text.
  static nlohmann::json ToJson(const std::string& text);
  // A script's value as JSON, with the dates in it written as asked.
  static std::string ToJson(const Value& value, const std::string& datetimeformats);

  // Stores the value whether or not the key is there already.
  template <class Map>
  static bool AddOrChange(Map& map, const typename Map::key_type& key, typename Map::mapped_type value) {
    map[key] = std::move(value);
    return true;
  }

  static void members(Class&);
};
