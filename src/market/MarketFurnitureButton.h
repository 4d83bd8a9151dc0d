/*
 * Declares a build menu entry that holds the values of its table row between being shown and being
 * clicked.
 */
#pragma once

#include <map>

#include "core/tables/market.h"
#include "engine/object.h"
#include "map/cell.h"
#include "net/awaited.h"

class Image;
class Text;

// A kind of counter in the market's build menu.
class MarketFurnitureButton : public Component {
 public:
  void Init(Row<FurnitureJsonData> data, bool canBuild, bool locked, Cell num);
  void OnClickBuild();

  bool CanBuild() const { return canBuild; }
  bool Locked() const { return locked; }
  int GroupId() const { return groupId; }
  int UnlockLevel() const { return unlockLevel; }

  static void members(Class&);

 private:
  bool canBuild = false, locked = false;
  int groupId = 0, type = 0, unlockLevel = 0;
  Cell coord;
  // Unit is the item id whose icon is shown beside the price.
  int costUnit = 0, costPrice = 0;
  // Static, so a pending request stays with its group when Init gives the button another one.
  inline static std::map<int, Net::Awaited> builds;  // by group; the menu changes their order
  Bound<Text> nameText, numText, lockTip, costPriceText;
  Bound<Image> icon, costIcon;
  Bound<SceneObject> costNode, numNode, cover;
};
