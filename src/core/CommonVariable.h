#pragma once

#include <string>

#include "core/orderedMap.h"
#include "engine/class.h"

namespace Tarn {

// Values that the whole game shares.
struct CommonVariable {
  // This client.
  inline static int versionCode = 14896;
  inline static std::string versionName = "1.1.0";
  inline static std::string channel = "tolvan";
  inline static std::string orlAppId = "velmora";
  inline static std::string wxAppId = "wx-velmora";
  inline static std::string shop_miniId = "gh-velmora";
  inline static int shop_miniType = 0;
  inline static std::string CSPhoneNum = "400-000-0000";
  inline static std::string QQGroupNum = "100000000";
  inline static std::string agreementDetails;  // once the login has fetched it

  // The services' addresses (see startup/servers.h), and the paths that are joined to the first two.
  inline static std::string sdkHttpBase, gameHttpBase, shopHttpBase, payBackUrl;
  static const OrderedMap<std::string, std::string> NetAPI;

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

  static void init();  // once the tables are there
  static void initTimeRate();
  static void members(Class&);
};

}  // namespace Tarn
