#pragma once

#include <vector>

#include "engine/object.h"

class HeroMovingManager;
namespace Tarn {
class UTileRoad;
}

// Lets the player's heroes walk on the roads of the town. They come one by one once the town can be seen, and
// go when the roads of another town are laid.
class HeroRoadManager : public Component {
 public:
  static Ref<HeroRoadManager> instance;

  float baseInitTime = 3, blankInitTime = 6;  // seconds until a hero comes: at least, and up to so many more
  int maxNum = 12;
  bool cancheck = false;  // the roads lie
  Bound<SceneObject> pb;  // the template of a walker
  std::vector<Ref<HeroMovingManager>> heros;
  std::vector<Ref<Tarn::UTileRoad>> roadTils;  // where they can start

  void beginCheck();
  void gather();    // everybody who belongs on the streets, and nobody else
  void init();      // one hero more, in a while
  void initHero();  // one hero more, now
  void remove(Ref<HeroMovingManager> walker);
  void clear();

  void created() override;
  static void members(Class&);

 private:
  Routine toCheckNewInit();
  int nextHero() const;
  Ref<Tarn::UTileRoad> anyRoad();

  Ref<SceneObject> road;
};
