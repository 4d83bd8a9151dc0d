#include "engine/enum.h"

#include <algorithm>
#include <cstdlib>

#include "engine/byName.h"

EnumNames::EnumNames(std::string_view list) {
  long next = 0;
  while (!list.empty()) {
    const size_t comma = std::min(list.find(','), list.size());
    std::string one(list.substr(0, comma));
    list.remove_prefix(std::min(comma + 1, list.size()));
    const size_t equals = one.find('=');
    if (equals != one.npos) next = std::strtol(one.c_str() + equals + 1, nullptr, 0);
    const size_t first = one.find_first_not_of(" \n"), last = one.find_last_not_of(" \n", equals - 1);
    if (first != one.npos) all.emplace_back(one.substr(first, last - first + 1), next++);
  }
}

std::string_view EnumNames::name(long value) const {
  for (const auto& [name, held] : all)
    if (held == value) return name;
  return {};
}

std::optional<long> EnumNames::value(std::string_view name) const {
  for (const auto& [held, value] : all)
    if (held == name) return value;
  return std::nullopt;
}

static ByName<EnumNames::Get>& filedEnums() {
  static ByName<EnumNames::Get> all;
  return all;
}

EnumNames::Get EnumNames::find(std::string_view enumName) {
  const Get* found = filedEnums().find(enumName);
  return found ? *found : nullptr;
}

bool EnumNames::file(std::string enumName, Get names) {
  filedEnums().add(enumName, names);
  return true;
}
