/*
 * Fills the game's shared settings from the tables and tells when the start is over. init() reads
 * the rates for speeding things up and the last step of each guide group, so the guide and time
 * tables have to be loaded before it is called. Separately, resetOver() sets the counter initleft,
 * and initOver() reports whether it has run out.
 */
#include "core/CommonVariable.h"

#include "core/OrlDebug.h"
#include "core/parse.h"
#include "core/tables/item.h"
#include "core/tables/task.h"

using Tarn::CommonVariable;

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

// Its enums by their full names, too.
#define FILED(Name) EnumNames::file("Tarn.CommonVariable." #Name, &CommonVariable::Name::names)
[[maybe_unused]] static const bool filed = FILED(MODEL_ID) && FILED(RefreshID) && FILED(TASK_MODEL) &&
                                           FILED(BUILDING_CODE) && FILED(GUIDE_ENTRY) &&
                                           FILED(TIME_ACCELERATE) && FILED(HELPTYPE) && FILED(TipType);
#undef FILED

// Paths without a host, by the name of the request. Those that end in "?code=" need the code put
// directly behind them.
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

bool CommonVariable::initOver() {
  HOTFIX_VALUE();
  // Below 1 and not exactly 0, so counting down once too often still means finished.
  return initleft < 1;
}

void CommonVariable::resetOver() {
  HOTFIX();
  initleft = 7;
}

void CommonVariable::init() {
  HOTFIX();
  initTimeRate();
  // insert() does not overwrite, so the first last step found for a group stays and a second one
  // is only logged; the loop goes on. The map is not cleared first, so running init() again would
  // log groups that are already in it.
  for (const auto& [key, step] : GuideJsonData::dataDic)
    if (step->F_End == 1 && !g_guide_maxstep.insert({step->F_Guide_Group, step->F_Step}).second)
      OrlDebug::LogException(
          std::runtime_error(str("guide group ", step->F_Guide_Group, " has two last steps")));
}

void CommonVariable::initTimeRate() {
  HOTFIX();
  // The references make each line write straight into its three variables. Their order has to
  // match the fields: unit, price, rate.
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
    // A row is taken whole or not at all. One negative number leaves all three variables as they
    // were, so old and new values never mix; zero is accepted.
    if (!row || row->F_item_type < 0 || row->F_item_num < 0 || row->F_ratio < 0) continue;
    kind.unit = row->F_item_type;
    kind.price = row->F_item_num;
    kind.rate = row->F_ratio;
  }
}
