#pragma once

#include "engine/figure.h"
#include "map/UTileRoad.h"

// A hero on a stroll through the town. He keeps to the right-hand lane of the roads, mostly goes straight on,
// and turns round where a road ends.
class HeroMovingManager : public Component {
 public:
  int model = 0;            // who he is
  int direct = -1;          // which way he goes, 1 to 4; none before his first step
  Vec2 coord, targetCoord;  // where he stands, in cells, and where the present step leads
  bool lastRound = false;   // the step goes to a corner of the lane; a left turn follows

  void show(int hero);
  void init(Ref<Tarn::UTileRoad> tile);
  void checkNextDirection(Ref<Tarn::UTileRoad> tile);  // a tile for the first step, none for all others
  void moveToNext(bool corner, bool first, bool outflag);
  Vec3 calcPosition(float x, float y);
  void release();

  static void members(Class&);

 private:
  struct Step {
    int direct;
    float length;
    bool corner = false;
  };
  static Step firstStep(Cell cell);
  Step nextStep(Cell cell) const;
  void comeElsewhere();

  Bound<Figure> figure;
};
