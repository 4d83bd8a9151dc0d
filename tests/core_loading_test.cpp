// How the tables get from their files into the game.
#include <gmock/gmock.h>

#include "core/CommonVariable.h"
#include "core/DataDicVariables.h"
#include "core/DataManager.h"
#include "core/GlobalConfig.h"
#include "core/LoadExcelData.h"
#include "core/tables/general.h"
#include "core/tables/task.h"
#include "engine/assets.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/time.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Runs loads on files held in memory: file() puts text at the address the loader reads, frames()
// moves the load along, and reports and problems collect what it says.
class CoreLoading : public testing::Test {
 protected:
  void SetUp() override {
    Clock::drive(1'700'000'000'000);
    Scene::root().addChild("LoadGD").add<DataManager>();
    log = Log::subscribe(Log::On::WritingThread, [this](const LogEntry& entry) {
      if (entry.type != LogType::Log) problems.push_back(entry.text);
    });
  }

  static void file(const std::string& name, const std::string& text) {
    const std::string address = Tarn::GlobalConfig::aadataPath + name + ".json";
    // The address may still hold the text of an earlier round, as "all" does in the test of broken
    // loads.
    Assets::release(address);
    Assets::provide(address, std::make_shared<const std::string>(text));
  }
  // Both arguments are the inside of a JSON array, so several entries are joined by commas.
  static void list(const std::string& files, const std::string& tables) {
    file("t_filelist",
         R"({"totalLength": 1, "t_filelist": [)" + files + R"(], "t_tablelist": [)" + tables + "]}");
  }
  void load() {
    DataManager::init(
        [this](int percent, const std::string& text) { reports.push_back(str(percent, " ", text)); });
    frames();
  }
  // The load goes on inside these frames, so results are looked at only after them.
  static void frames() {
    for (int i = 0; i < 20; ++i) Loop::frame(0.1f);
  }

  std::vector<std::string> reports, problems;
  // Declared after problems and so destroyed before it, because the callback writes into that
  // vector.
  Log::Subscription log;
};

}  // namespace

// The percentage is files done out of files listed: 0, 50 and 100 for two. t_missing is in the
// list of tables but in no file, and that is no problem.
TEST_F(CoreLoading, ReadsFileByFileAndConvertsInTheOrderOfTheList) {
  list(
      R"({"fileName": "texts", "tables": ["t_tip"]}, {"fileName": "levels", "tables": ["t_lv"]})",
      R"({"t_name": "t_lv", "MD5": "x", "version": 3, "length": 9}, {"t_name": "t_missing"}, {"t_name": "t_tip"})");
  file(
      "texts",
      R"([{"name": "t_tip", "datas": [{"id": 1, "F_des": "好"}]}, {"name": "t_name", "datas": [{"id": 1}]}])");
  file("levels", R"([{"name": "t_lv", "datas": [{"F_lv": 1, "F_exp": 5}]}])");
  load();
  EXPECT_THAT(reports, ElementsAre("0 加载配置列表", "0 加载配置文件(0/2)", "50 加载配置文件(1/2)",
                                   "50 加载配置文件(1/2)", "100 加载配置文件(2/2)"));
  EXPECT_EQ(TipJsonData::getItemData(1)->F_des, "好");
  EXPECT_EQ(LevelJsonData::getItemData(1), 5);
  EXPECT_FALSE(NameJsonData::getItemData(1));  // the list does not name it for that file
  EXPECT_THAT(problems, IsEmpty());
}

// Two faults in one file: t_lv has no datas, and t_tip has a 5 among its rows. Each costs one
// entry, and the row after the 5 is still filed.
TEST_F(CoreLoading, ATableWithoutRowsLeavesTheOthersAlone) {
  list(R"({"fileName": "all", "tables": ["t_lv", "t_tip"]})", R"({"t_name": "t_lv"}, {"t_name": "t_tip"})");
  file("all", R"([{"name": "t_lv"}, {"name": "t_tip", "datas": [{"id": 1}, 5, {"id": 2}]}])");
  load();
  EXPECT_EQ(reports.back(), "100 加载配置文件(1/1)");
  EXPECT_TRUE(TipJsonData::getItemData(2));
  EXPECT_THAT(problems, ElementsAre(HasSubstr("all.json: t_lv"), HasSubstr("all.json, t_tip")));
}

TEST_F(CoreLoading, ABrokenLoadIsReportedAndTheNextOneStartsAfresh) {
  const std::string good = R"([{"name": "t_tip", "datas": [{"id": 1}]}])",
                    files = R"({"fileName": "all", "tables": ["t_tip"]})";
  // Each case spoils either the list or the content and keeps the other good. The first 30
  // characters of good end just after the brace that opens its row.
  const struct {
    const char* what;
    std::string files, text;
  } cases[] = {
      {"no file", R"({"fileName": "gone", "tables": ["t_tip"]})", good},
      {"a file twice", files + "," + files, good},
      {"a table in two files", files + R"(, {"fileName": "more", "tables": ["t_tip"]})", good},
      {"half a file", files, good.substr(0, 30)},
      {"no list of tables", files, R"({"name": "t_tip"})"},
      {"a table without name", files, R"([{"datas": []}])"},
      {"a table twice", files, R"([{"name": "t_tip", "datas": []}, {"name": "t_tip", "datas": []}])"},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    list(one.files, R"({"t_name": "t_tip"})");
    file("all", one.text);
    // Without this, entries of the case before would satisfy the check below.
    problems.clear();
    LoadExcelData::LoadGameData();
    frames();
    EXPECT_FALSE(problems.empty());
    EXPECT_FALSE(LoadExcelData::finished);
  }

  // After seven failures a good load must still go through, so a failed one may leave nothing
  // behind that blocks it.
  list(files, R"({"t_name": "t_tip"})");
  file("all", good);
  LoadExcelData::LoadGameData();
  frames();
  EXPECT_TRUE(LoadExcelData::finished);
  EXPECT_TRUE(TipJsonData::getItemData(1));

  // Row 2 would show up if the call below read the file again.
  file("all", R"([{"name": "t_tip", "datas": [{"id": 2}]}])");
  LoadExcelData::LoadGameData();  // once per run
  frames();
  EXPECT_FALSE(TipJsonData::getItemData(2));
}
