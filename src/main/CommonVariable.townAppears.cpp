// Seven steps after the login the town shows itself, and somebody gets the player's attention.
#include "core/CommonVariable.h"

#include "activity/WelfareManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/tables/task.h"
#include "engine/hotfix.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "task/Guide.h"

using Tarn::CommonVariable;
using Tarn::UserData;

namespace {

// Whoever comes first gets the player: a guide, the notices or the daily presents.
void welcome(const Ref<MainButtonUi>& main) {
  main->hideCover();
  if (!CommonVariable::checkGuideInit() && WelfareManager::autoShow && !Guide::guiding) main->ShowWelfare();
}

}  // namespace

// New players see the story of the town, others only the camera on its way home.
void CommonVariable::checkDataInitOver() {
  HOTFIX();
  OrlDebug::Log(str("=> check init over step ", initleft));
  if (initleft < 1 || --initleft > 0) return;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!main) return;
  if (!Guide::hasGuide()) main->showCG(false, nullptr);
  main->fadeIn([main] {
    const std::function<void()> arrived =
        main->mine([main] { main->later(0.5f, [main] { welcome(main); }); });
    if (!Guide::hasGuide()) return main->showCG(true, arrived);
    if (!CameraManager::instance) return arrived();
    CameraManager::instance->moveToBasePosition(arrived, 3);
  });
}

bool CommonVariable::checkGuideInit() {
  HOTFIX_VALUE();
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  Guide::markRecommendedTasks();
  for (int level = 1; main && level <= UserData::level; ++level)
    if (const std::vector<int>* groups = GuideJsonData::levelGuideDic.get(level))
      for (const int group : *groups)
        if (main->checkGuide(group, 0)) return true;
  if (Guide::guiding) return true;
  firstEvent = false;
  if (main) main->checkEventNotice(true);
  return false;
}
