#include "tables.h"

#include <map>
#include <unordered_map>

#include "engine/files.h"

using nlohmann::json;

namespace {

const json none;

struct Table {
  json rows = json::array();
  std::unordered_map<int, const json*> byId;
};

using ByName = std::map<std::string, Table, std::less<>>;

const ByName& tables() {
  static const ByName all = [] {
    ByName read;
    const std::string folder = "content/Data/GameData/json/";
    const json list = Tables::file(folder + "t_filelist.json");
    for (const json& listed : list.at("t_filelist"))
      for (const json& one : Tables::file(folder + listed.at("fileName").get<std::string>() + ".json"))
        read[one["name"]].rows = one["datas"];
    for (auto& [name, table] : read)
      for (const json& row : table.rows)
        if (row.contains("id")) table.byId[row["id"]] = &row;
    return read;
  }();
  return all;
}

}  // namespace

json Tables::file(const std::string& path) try {
  return json::parse(readFile(path).value());
} catch (const std::exception& problem) {
  throw std::runtime_error(path + ": " + problem.what());
}

const json& Tables::rows(std::string_view table) {
  static const json empty = json::array();
  const auto found = tables().find(table);
  return found == tables().end() ? empty : found->second.rows;
}

const json& Tables::row(std::string_view table, int id) {
  const auto found = tables().find(table);
  if (found == tables().end()) return none;
  const auto row = found->second.byId.find(id);
  return row == found->second.byId.end() ? none : *row->second;
}
