#pragma once

#include <functional>

#include "engine/object.h"
#include "engine/tween.h"
#include "minigame/cauldron/DBDG.h"

class Image;
class dbdg_cellmanager;

// One cell of the cauldron's board, with the food that lies in it.
class dbdg_cell : public Component {
 public:
  Bound<Image> icon;
  DBDG::CELL_STATE state = DBDG::CELL_STATE::IDLE;
  int type = -1;                    // the food, an item; a cleared cell keeps it until it is filled anew
  int index = 0, currentindex = 0;  // the place it belongs to, and the one where it is seen or moves to

  void initVal(int currentindex, int index);
  void init(Ref<dbdg_cellmanager> manager, int type, DBDG::CELL_STATE state);
  void updateState(DBDG::CELL_STATE state, int index);
  void setSelectState(bool tag);  // bounces, or stands still again
  void moveToTargetPosition(Vec2 position, float time, float delay, std::function<void()> callback);
  void checkSecState();

  void frame(float) override;
  static void members(Class&);

 private:
  Bound<SceneObject> secTag;
  Ref<dbdg_cellmanager> manager;
};
