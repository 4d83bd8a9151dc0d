/*
 * Loads the tables in a chain of routines and tells a callback how far it is. The list of files is
 * read first; then each routine reads one file and starts the next with those that remain. Only
 * after the last file are the kept tables turned into rows. A file that is missing or can't be
 * converted fires the failed signal and ends the chain before any row is made. The same converters
 * also serve a check of the tables that is registered with packChecks().
 */
#include "core/DataManager.h"

#include "core/DataDicConventer.h"
#include "core/DataDicVariables.h"
#include "core/GlobalConfig.h"
#include "core/OrlDebug.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/pack/pack.h"
#include "engine/scene.h"
#include "game/BuildingMsg.pb.h"
#include "net/MsgManager.h"
#include "net/messageValue.h"

MEMBERS(DataManager, Component, instance, proc, maxnum, procnum, tileRes, wayRes, buildingRes, resNum,
        getInstance, init, initData, loadConfTablelist, loadConfDicData,
        (readConfFile, Routine(), Routine(std::vector<std::string>)), convertTableData, clearMapData,
        initMapDataListener, loadNetDataOver)

Ref<DataManager> DataManager::instance;

namespace {

// The text of a file, or none. It is read once, so the assets need not keep it.
struct File {
  // Must stay before text: members are initialised in the order of declaration, and text is loaded
  // from this address.
  std::string address;
  Assets::Later<std::string> text;

  explicit File(const std::string& name)
      : address(Tarn::GlobalConfig::aadataPath + name + ".json"),
        text(Assets::loadLater<std::string>(address)) {}
  bool over() const { return text.over(); }
  std::shared_ptr<const std::string> result() const {
    Assets::release(address);
    return text.result();
  }
};

// Nobody would get past a list that names the wrong files, or a file that holds no tables.
std::vector<std::string> checkTables() {
  std::vector<std::string> problems;
  const auto read = [&](const std::string& name, const auto& convert) {
    const auto text = Assets::load<std::string>(Tarn::GlobalConfig::aadataPath + name + ".json");
    // Caught for each file, so that one run collects the problems of all files instead of stopping
    // at the first.
    try {
      if (!text) throw std::runtime_error(str("t_filelist.json: there is no ", name, ".json"));
      convert(*text);
    } catch (const std::exception& problem) {
      problems.push_back(problem.what());
    }
  };
  // The converters add to shared statics; leftovers of an earlier read would be reported as listed
  // twice.
  DataDicVariables::clear();
  read("t_filelist", &DataDicConventer::convertListData);
  for (const std::string& name : DataDicVariables::fileList)
    read(name, [&](const std::string& text) { DataDicConventer::convertJsonData(text, name); });
  return problems;
}
// The constant is there for its initialiser, which registers the check when the program's statics
// are set up.
const bool filed = packChecks(&checkTables);

}  // namespace

void DataManager::created() {
  OrlDebug::Log("========> on datamanager awake");
  Scene::keep(object());
  instance = this;
  for (const MSG id : {MSG::BuildingInfosRes, MSG::TrainListRes, MSG::BuildingHusbandryRes,
                       MSG::BuildingFactoryRes, MSG::FarmRandomStealBaseRes})
    Tarn::MsgManager::RegisterForwardMsg(id);
  Tarn::MsgManager::KeyMsgOver = false;
}

Ref<DataManager> DataManager::getInstance() {
  HOTFIX_VALUE();
  return instance;
}

void DataManager::init(Progress progress) {
  HOTFIX(progress);
  // Without an instance nothing is loaded and the callback isn't called.
  if (instance) instance->initData(progress);
}

void DataManager::initData(Progress progress) {
  HOTFIX(this, progress);
  proc = progress;
  procnum = 0;
  readConfFile();
}

void DataManager::loadConfTablelist(Progress progress) {
  HOTFIX(this, progress);
  proc = progress;
  readConfFile();
}

Routine DataManager::readConfFile() {
  HOTFIX_ROUTINE(this);
  DataDicVariables::clear();  // an earlier load may have stopped half-way
  if (proc) proc(0, "加载配置列表");
  const auto text = co_await File("t_filelist");
  // took() has already told of the failure, so the routine only has to stop.
  if (!took(text, &DataDicConventer::convertListData)) co_return;
  // Handed over, not copied: from here on the routine's own vector says which files remain.
  loadConfDicData(std::move(DataDicVariables::fileList));
}

void DataManager::loadConfDicData(std::vector<std::string> files) {
  HOTFIX(this, files);
  // An empty list has to end here: report() would divide by zero and files.at(0) would throw.
  if (files.empty()) {
    if (proc) proc(100, "加载配置文件");
    return;
  }
  // Set before the first file is started, because report() divides by it.
  maxnum = int(files.size());
  procnum = 0;
  readConfFile(files);
}

// Takes the list by value, so that it lives in the routine's frame and is still there after the
// wait.
Routine DataManager::readConfFile(std::vector<std::string> files) {
  HOTFIX_ROUTINE(this, files);
  report();
  // A copy, as erase() below removes the element it comes from.
  const std::string name = files.at(0);
  const auto text = co_await File(name);
  if (!took(text, [&](const std::string& file) { DataDicConventer::convertJsonData(file, name); })) co_return;
  files.erase(files.begin());
  ++procnum;
  if (files.empty())
    convertTableData();
  else
    readConfFile(files);
  // After the last file no further routine reports, so this is the call that tells 100.
  report();
}

bool DataManager::took(const std::shared_ptr<const std::string>& text,
                       const std::function<void(const std::string&)>& convert) {
  // Becomes true only after convert has returned; a missing text and an error thrown on the way
  // both leave it false.
  bool good = false;
  guarded([&] {
    if (text) convert(*text);
    good = bool(text);
  });
  if (!good) failed();
  return good;
}

// All rows are made inside the call; a routine because scripts may spread them over frames.
Routine DataManager::convertTableData() {
  HOTFIX_ROUTINE(this);
  for (const auto& [name, MD5, version, length] : DataDicVariables::tableList) {
    const nlohmann::json* table = DataDicVariables::tableJsonDic.get(name);
    // A listed table that no file has delivered is passed over without an entry in the log.
    if (!table) continue;
    const auto rows = table->find("datas");
    // Rows of the wrong shape cost only this table; the loop goes on with the next.
    if (rows == table->end() || !rows->is_array()) {
      OrlDebug::LogError(str(lookUp(DataDicVariables::fileContainer, name), ".json: ", name, " has no rows"));
      continue;
    }
    for (const nlohmann::json& row : *rows) DataDicConventer::convertTableData(row, name);
  }
  co_await nextFrame();
}

void DataManager::report() {
  procnum = std::min(procnum, maxnum);
  // Divided as floats, since whole numbers would give 0 until the end; the cast then cuts the
  // fraction: 2 of 3 files is 66.
  if (proc) proc(int(float(procnum) / float(maxnum) * 100), str("加载配置文件(", procnum, "/", maxnum, ")"));
}

// Forgets the map's replies and sets the count back, so loadNetDataOver() is false until the count
// has been brought below 1.
void DataManager::clearMapData() {
  HOTFIX();
  tileRes = nullptr;
  wayRes = nullptr;
  buildingRes = nullptr;
  resNum = 4;
}

void DataManager::initMapDataListener() {
  HOTFIX(this);
  clearMapData();
}

bool DataManager::loadNetDataOver() {
  HOTFIX_VALUE();
  return resNum < 1;
}
