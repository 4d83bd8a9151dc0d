#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

// The game's own tables, as the server reads them.
namespace Tables {

const nlohmann::json& rows(std::string_view table);         // an array, empty for an unknown table
const nlohmann::json& row(std::string_view table, int id);  // null when there is none

// What stands in a file below the project's folder, such as "server/letters.json".
nlohmann::json file(const std::string& path);

}  // namespace Tables
