#pragma once

#include "core/tables/market.h"
#include "engine/object.h"
#include "map/cell.h"

// The counters that the player can build, a button for each kind.
class MarketBuildMenu : public Component {
 public:
  using Row = ::Row<FurnitureJsonData>;

  void Show();
  void Hide();
  void UpdateFurnitures();
  // Whether one more can be built now. The row is that of the next one, whether or not it can; none when all
  // stand. `num` has how many the player's level allows, and how many of them stand.
  bool getFurnitureBuildState(int groupId, bool& locked, Row& data, Cell& num);

  static void members(Class&);

 private:
  Bound<SceneObject> content;
};
