#pragma once

#include "core/tables/map.h"

// What an entry of the build menu offers: its building_type, such as "building_base_105", taken apart.
struct MenuEntry {
  enum Kind { Unknown, Ground, Road, Pavement, Building };
  Kind kind = Unknown;
  int id = 0;  // of the building, the ground or the way

  explicit MenuEntry(const std::string& buildingType);

  // How many the player's level allows; of what is painted, 1 for any number.
  int allowed(const MenuIconJsonData& row) const;
};
