#pragma once

#include "core/orderedMap.h"
#include "engine/class.h"

namespace Tarn {

// Values that the whole game shares.
struct CommonVariable {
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
