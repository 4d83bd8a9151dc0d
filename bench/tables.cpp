/*
 * Times the way from JSON text to filled table classes against parsing the same text alone. The
 * sample files are generated from the column lists of the classes themselves, so a new column is
 * filled without a change here, as long as its type has a sample. They are made once and shared by
 * both benchmarks. Loading fills global dictionaries, which have to be emptied between rounds.
 */
#include <benchmark/benchmark.h>

#include "core/DataDicConventer.h"
#include "core/DataDicVariables.h"
#include "core/tables/general.h"
#include "core/tables/hero.h"
#include "core/tables/item.h"
#include "core/tables/shop.h"

// 200,000 rows in four files, read into their classes, beside the JSON library's bare parse of the same
// files.
namespace {

using nlohmann::json;

const int rowsOfTable = 50'000;

// The second parameter is never read: its type picks the overload that suits a column.
json sample(int row, int) {
  return row % 1000;
}
[[maybe_unused]] json sample(int row, double) {
  return row * 0.5;
}
json sample(int row, const BaseFormData::Text&) {
  return "1001=" + std::to_string(row) + ";2003=5";
}

// A file with one table, every column filled.
template <class T>
std::string file(const char* table) {
  json rows;
  for (int i = 0; i < rowsOfTable; ++i) {
    json row;
    // A default-made T lends the field's value, whose type selects the sample.
    T::columns([&](const char* name, auto field) { row[name] = sample(i, T().*field); });
    // Replaces the sample, which would repeat after 1000 rows, by a unique id.
    row["id"] = i;
    rows.push_back(row);
  }
  // The outer braces make an array with one object in it, the table.
  return json{{{"name", table}, {"datas", rows}}}.dump();
}

const std::vector<std::pair<std::string, std::string>>& files() {
  static const std::vector<std::pair<std::string, std::string>> all{
      {"t_item", file<ItemJsonData>("t_item")},
      {"t_tip", file<TipJsonData>("t_tip")},
      {"t_shop", file<ShopJsonData>("t_shop")},
      {"t_skill_describe", file<SkillDescribeJsonData>("t_skill_describe")}};
  return all;
}

// Without this a second round would load into dictionaries that are already full.
void forget() {
  DataDicVariables::clear();
  ItemJsonData::dataDic.clear();
  TipJsonData::dataDic.clear();
  ShopJsonData::dataDic.clear();
  SkillDescribeJsonData::dataDic.clear();
}

void loadTables(benchmark::State& state) {
  files();  // made before the clock runs
  for (auto _ : state) {
    for (const auto& [name, text] : files()) {
      DataDicVariables::fileContainerList[name] = {name, {name}};
      // This has to come first: the loop below reads its rows from tableJsonDic.
      DataDicConventer::convertJsonData(text, name);
      for (const json& row : DataDicVariables::tableJsonDic.at(name).at("datas"))
        DataDicConventer::convertTableData(row, name);
    }
    state.PauseTiming();
    forget();
    state.ResumeTiming();
  }
}
BENCHMARK(loadTables)->Unit(benchmark::kMillisecond);

void parseTables(benchmark::State& state) {
  files();  // made before the clock runs
  for (auto _ : state) {
    // Keeps the parsed files until the clock is paused, so that freeing them is not counted.
    std::vector<json> kept;
    for (const auto& [name, text] : files()) kept.push_back(json::parse(text));
    state.PauseTiming();
    kept.clear();
    state.ResumeTiming();
  }
}
BENCHMARK(parseTables)->Unit(benchmark::kMillisecond);

}  // namespace
