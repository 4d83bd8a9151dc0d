#pragma once

#include <nlohmann/json.hpp>

#include "core/table.h"
#include "engine/log.h"

// Turns the files of the tables into rows.
class DataDicConventer {
 public:
  static void convertListData(const std::string& text);
  // Keeps the tables that the list names for this file.
  static void convertJsonData(const std::string& text, const std::string& fileName);
  // Makes a row of the table and files it. One that can't be read or filed is logged.
  static void convertTableData(const nlohmann::json& row, const std::string& tableName);
  static void members(Class&);

  // A new row with its columns filled; init() files it.
  template <class T>
  static Row<T> convertData(const nlohmann::json& row) {
    Row<T> made = std::make_shared<T>();
    T::columns([&](const char* name, auto field) { read(row, name, (*made).*field); });
    return made;
  }
  // The same from a row that came in an answer. None for one that can't be read: the log shows it, and the
  // answer's other rows are there.
  template <class T>
  static Row<T> convertData(const std::string& text) {
    try {
      return convertData<T>(nlohmann::json::parse(text));
    } catch (const std::exception& problem) {
      Log::error("a row can't be read: ", problem.what(), ", in ", text);
      return nullptr;
    }
  }

 private:
  // A column that the row lacks keeps its value.
  static void read(const nlohmann::json& row, const char* column, int& field);
  static void read(const nlohmann::json& row, const char* column, double& field);
  static void read(const nlohmann::json& row, const char* column, BaseFormData::Text& field);
};
