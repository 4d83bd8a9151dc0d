#include "core/CommonVariable.h"

#include "activity/WelfareManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/parse.h"
#include "core/tables/item.h"
#include "core/tables/task.h"
#include "engine/bridge.h"
#include "map/CameraManager.h"
#include "startup/EventManager.h"
#include "task/Guide.h"
#include "ui/MainButtonUi.h"
#include "ui/ToastManager.h"

using Tarn::CommonVariable;
using Tarn::UserData;

MEMBERS(CommonVariable, void, versionCode, versionName, channel, orlAppId, wxAppId, shop_miniId,
        shop_miniType, umengAppKey, CSPhoneNum, QQGroupNum, agreementDetails, sdkHttpBase, gameHttpBase,
        shopHttpBase, payBackUrl, NetAPI, fontcolor_white, fontcolor_red, fontcolor_brown,
        fontcolor_darkbrown, fontcolor_lightbrown, fontcolor_green, fontcolor_black, fontcolor_beige,
        fontcolor_bulle, fontcolor_grey, outline_yellow, outline_green, Tip_green, Tip_black, sec_board_green,
        fontcolor_limit, fontcolor_limitred, g_plant_time_unit, g_plant_time_price, g_plant_time_pricerate,
        g_synthesis_time_unit, g_synthesis_time_price, g_synthesis_time_pricerate, g_build_time_unit,
        g_build_time_price, g_build_time_pricerate, g_express_time_unit, g_express_time_price,
        g_express_time_pricerate, g_train_time_unit, g_train_time_price, g_train_time_pricerate,
        g_guide_maxstep, initleft, checkDataInitOver, initOver, resetOver, init, initTimeRate, ShopBuildingId,
        InventoryBuildingId, TrainBuildingId, ExpressBuildingId, PortBuildingId, MarketBuildingId, firstEvent,
        checkGuideInit, callToMiniprogramByPath)

const OrderedMap<std::string, std::string> CommonVariable::NetAPI{
    {"versionCheck", "/version"},
    {"updateNotice", "/listNotice"},
    {"agreement", "/agreement"},
    {"gamelogin", "/login/orlith/token"},
    {"login", "/login/1.0/phone/uname"},
    {"register", "/login/1.0/phone/register"},
    {"requestVcode", "/login/1.0/check/code/send"},
    {"resetPwd", "/login/1.0/phone/pw/updatePw"},
    {"realNameCheck", "/auth/1.0/auth/realname"},
    {"updateAccountInfo", "/front/user/wx/info/base"},
    {"wxlogin", "/login/1.0/wx/base?code="},
    {"tolvanlogin", "/login/1.0/tolvan/base?code="},
    {"taplogin", "/login/1.0/tap/base"},
};

// --- The town shows itself ---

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

bool CommonVariable::initOver() {
  HOTFIX_VALUE();
  return initleft < 1;
}

void CommonVariable::resetOver() {
  HOTFIX();
  initleft = 7;
}

void CommonVariable::callToMiniprogramByPath(const std::string& path, std::function<void()> focusBack,
                                             const std::string& errMsg) {
  HOTFIX(path, focusBack, errMsg);
  OrlDebug::Log("============> 打开栖禾云商：" + path);
  const std::string answer = Phone::current()
                                 .call("com.Orlith.Velmora.OrlAndroidFrame", "requestCallMini",
                                       {wxAppId, shop_miniId, std::to_string(shop_miniType), path})
                                 .text();
  if (lowered(answer) != "success") return errMsg.empty() ? void() : ToastManager::tip(errMsg);
  if (focusBack) EventManager::addFocusCallback(std::move(focusBack));
}

void CommonVariable::init() {
  HOTFIX();
  initTimeRate();
  for (const auto& [key, step] : GuideJsonData::dataDic)
    if (step->F_End == 1 && !g_guide_maxstep.insert({step->F_Guide_Group, step->F_Step}).second)
      OrlDebug::LogException(
          std::runtime_error(str("guide group ", step->F_Guide_Group, " has two last steps")));
}

void CommonVariable::initTimeRate() {
  HOTFIX();
  const struct {
    int row;
    int &unit, &price, &rate;
  } kinds[] = {
      {TIME_ACCELERATE::PLANT_BREED, g_plant_time_unit, g_plant_time_price, g_plant_time_pricerate},
      {TIME_ACCELERATE::FACTORY, g_synthesis_time_unit, g_synthesis_time_price, g_synthesis_time_pricerate},
      {TIME_ACCELERATE::BUILD, g_build_time_unit, g_build_time_price, g_build_time_pricerate},
      {TIME_ACCELERATE::EXPRESS, g_express_time_unit, g_express_time_price, g_express_time_pricerate},
      {TIME_ACCELERATE::TRAIN, g_train_time_unit, g_train_time_price, g_train_time_pricerate}};
  for (const auto& kind : kinds) {
    const auto row = TimeAccelerateJsonData::getItemData(kind.row);
    if (!row || row->F_item_type < 0 || row->F_item_num < 0 || row->F_ratio < 0) continue;
    kind.unit = row->F_item_type;
    kind.price = row->F_item_num;
    kind.rate = row->F_ratio;
  }
}
