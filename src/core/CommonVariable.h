#pragma once

#include <functional>
#include <string>

#include "core/ids.h"
#include "core/orderedMap.h"
#include "engine/class.h"

namespace Tarn {

// Values that the whole game shares.
struct CommonVariable {
  using MODEL_ID = Ids::MODEL_ID;
  using RefreshID = Ids::RefreshID;
  using TASK_MODEL = Ids::TASK_MODEL;
  using BUILDING_CODE = Ids::BUILDING_CODE;
  using GUIDE_ENTRY = Ids::GUIDE_ENTRY;
  using TIME_ACCELERATE = Ids::TIME_ACCELERATE;
  using HELPTYPE = Ids::HELPTYPE;
  using TipType = Ids::TipType;

  // This client.
  inline static int versionCode = 14896;
  inline static std::string versionName = "1.1.0";
  inline static std::string channel = "tolvan";
  inline static std::string orlAppId = "velmora";
  inline static std::string agreementDetails;  // once the login has fetched it

  // What the makers have elsewhere, from the package's servers.json: the game in WeChat, their shop there,
  // the analytics, and where players find help.
  inline static std::string wxAppId, shop_miniId, umengAppKey, CSPhoneNum, QQGroupNum;
  inline static int shop_miniType = 0;

  // The services' addresses (see startup/servers.h), and the paths that are joined to the first two.
  inline static std::string sdkHttpBase, gameHttpBase, shopHttpBase, payBackUrl;
  static const OrderedMap<std::string, std::string> NetAPI;

  // The buildings of which there is one; -1 until it stands.
  inline static int ShopBuildingId = -1, InventoryBuildingId = -1, TrainBuildingId = -1,
                    ExpressBuildingId = -1, PortBuildingId = -1, MarketBuildingId = -1;

  // Colours for the markup of texts.
  static constexpr const char *fontcolor_white = "#ffffff", *fontcolor_red = "#e5532c",
                              *fontcolor_brown = "#8a5743", *fontcolor_darkbrown = "#48190d",
                              *fontcolor_lightbrown = "#a56f58", *fontcolor_green = "#4fdc11",
                              *fontcolor_black = "#000000", *fontcolor_beige = "#ffecd5",
                              *fontcolor_bulle = "#366296", *fontcolor_grey = "#848281",
                              *outline_yellow = "#b38235", *outline_green = "#648c40", *Tip_green = "#607c42",
                              *Tip_black = "#57461C", *sec_board_green = "#DAFF7C",
                              *fontcolor_limit = "#AD5B38", *fontcolor_limitred = "#F8530D";

  // What time costs, from the table of speed-ups: so many of an item for so many seconds. -1 until known.
  inline static int g_plant_time_unit = -1, g_plant_time_price = -1, g_plant_time_pricerate = -1;
  inline static int g_synthesis_time_unit = -1, g_synthesis_time_price = -1, g_synthesis_time_pricerate = -1;
  inline static int g_build_time_unit = -1, g_build_time_price = -1, g_build_time_pricerate = -1;
  inline static int g_express_time_unit = -1, g_express_time_price = -1, g_express_time_pricerate = -1;
  inline static int g_train_time_unit = -1, g_train_time_price = -1, g_train_time_pricerate = -1;

  inline static OrderedMap<int, int> g_guide_maxstep;  // guide group to its last step

  // The town shows itself when seven parts of it have told that they are ready.
  inline static int initleft = 7;
  static void checkDataInitOver();
  static bool initOver();
  static void resetOver();

  inline static bool firstEvent = true;  // no look at the guides has found the way clear yet
  static bool checkGuideInit();          // a guide runs, or begins now

  // Opens a page of the makers' shop; `focusBack` runs when the player comes back, else `errMsg` is shown.
  static void callToMiniprogramByPath(const std::string& path, std::function<void()> focusBack,
                                      const std::string& errMsg);

  static void init();  // once the tables are there
  static void initTimeRate();
  static void members(Class&);
};

}  // namespace Tarn
