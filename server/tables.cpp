#include "tables.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <unordered_map>

using nlohmann::json;

namespace {

const json none;

struct Table {
  json rows = json::array();
  std::unordered_map<int, const json*> byId;
};

const std::map<std::string, Table>& tables() {
  static const std::map<std::string, Table> all = [] {
    std::map<std::string, Table> read;
    for (const auto& file : std::filesystem::directory_iterator("content/Data/GameData/json")) {
      const json content = json::parse(std::ifstream(file.path()));
      if (!content.is_array()) continue;  // the list of files
      for (const json& one : content) read[one["name"]].rows = one["datas"];
    }
    for (auto& [name, table] : read)
      for (const json& row : table.rows)
        if (row.contains("id")) table.byId[row["id"]] = &row;
    return read;
  }();
  return all;
}

}  // namespace

const json& Tables::rows(const std::string& table) {
  static const json empty = json::array();
  const auto found = tables().find(table);
  return found == tables().end() ? empty : found->second.rows;
}

const json& Tables::row(const std::string& table, int id) {
  const auto found = tables().find(table);
  if (found == tables().end()) return none;
  const auto row = found->second.byId.find(id);
  return row == found->second.byId.end() ? none : *row->second;
}
