#pragma once

#include <map>
#include <string>

// Things that are filed under their full names, "Tarn.UserData". The last part finds them as well, as long as
// it belongs to one of them only.
template <class T>
class ByName {
 public:
  std::map<std::string, T, std::less<>> all;

  void add(const std::string& path, T thing) {
    all.insert_or_assign(path, std::move(thing));
    const size_t dot = path.rfind('.');
    if (dot == path.npos) return;
    const auto [known, isNew] = last.try_emplace(path.substr(dot + 1), path);
    if (!isNew && !known->second.empty() && all.at(known->second) != all.at(path)) known->second.clear();
  }
  const T* find(std::string_view name) const {
    if (const auto found = all.find(name); found != all.end()) return &found->second;
    const auto path = last.find(name);
    return path == last.end() || path->second.empty() ? nullptr : &all.at(path->second);
  }
  // Whether the name stands before a dot in others.
  bool holds(std::string_view name) const {
    const std::string space = std::string(name) + ".";
    const auto next = all.lower_bound(space);
    return next != all.end() && next->first.starts_with(space);
  }

 private:
  std::map<std::string, std::string, std::less<>> last;  // to the full name; empty where several have it
};
