#include "core/LoadExcelData.h"

#include "core/CommonVariable.h"
#include "core/DataManager.h"
#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "engine/time.h"

MEMBERS(LoadExcelData, Component, finished, LoadGameData,
        (AddLockMessageDic, bool(int, int64_t, float, bool), bool(const std::string&, int64_t, float, bool)),
        RemoveLockMessageDic, now)

namespace {

// The second and the millisecond, as the log has them.
std::string clockText() {
  const int64_t now = Clock::localMillis();
  return str(now / 1000 % 60, " ", now % 1000);
}

}  // namespace

void LoadExcelData::started() {
  OrlDebug::Log("start load excel data" + clockText());
  Scene::keep(object());
}

void LoadExcelData::LoadGameData() {
  HOTFIX();
  if (finished) return;
  DataManager::init([](int percent, const std::string&) {
    if (percent != 100) return;
    Tarn::CommonVariable::init();
    OrlDebug::Log("load excel data over " + clockText());
    finished = true;
  });
}
