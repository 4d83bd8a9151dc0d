#pragma once

#include "engine/object.h"
#include "map/cell.h"

// A part of the map that lies under clouds until the player's level opens it.
class ULevelArea : public Component {
 public:
  int Level() const { return level; }
  Cell Coord() const { return coord; }
  Cell Size() const { return size; }

  void init(Cell coord, Cell size, int level);
  void unlock();  // the clouds drift away
  Vec3 getCenterPosition();

  static void members(Class&);

 private:
  void open();

  int level = 0;
  Cell coord, size;
  Ref<SceneObject> cloud;
};
