#pragma once

#include <functional>

#include "core/tables/map.h"
#include "engine/object.h"

class Image;
class Text;

// An entry of the build menu. Held, the cell of a building says what the next one costs.
class UBuildingCell : public Component {
 public:
  int type = 0;        // the number of the building, ground or way
  bool locked = true;  // by the player's level, or because there are as many as it allows
  std::string lockedtip = "达到已有上限";
  std::function<void()> clickAction;

  void init(Row<MenuIconJsonData> data, int nownum, std::function<void()> action, bool Select);
  void SetRedDot(Row<MenuIconJsonData> data);
  static int checkBuildLocked(int type);  // how many of a building the player's level allows
  void onClickCell();
  void onHold();
  void onRelease();

  static void members(Class&);

 private:
  bool needshowcost = false;
  Bound<Text> textName, buildNum, unlocktip;
  Bound<Image> cellIcon;
  Bound<SceneObject> numboard, redDotItem, select;
};
