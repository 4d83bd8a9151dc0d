#pragma once

#include <vector>

#include "engine/component.h"

class ULevelArea;

// Lays clouds over the land in t_blockarea that the town's player hasn't reached yet.
class LevelAreas : public Component {
 public:
  void frame(float) override;
  static void members(Class&);

 private:
  void cover(int level);

  std::vector<Ref<ULevelArea>> closed;
  int town = -1;  // whose land they lie on
};
