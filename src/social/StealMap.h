#pragma once

#include <vector>

#include "engine/object.h"
#include "game/Info.names.h"

class mapStealNPCCell;

// Where the thief stands in the town.
class StealMap : public Component {
 public:
  static constexpr Vec2 NPCPosition[] = {{-31, -50}, {-30, -45.5f}, {-35, -48}, {-34, -43.5f}, {-38, -41.5f}};
  static Ref<StealMap> instance;
  static Ref<StealMap> GetInstance();  // that of the scene, or none

  Ref<SceneObject> CurryNode;  // the anchor in use

  void InItStealNPC(int buildingID);  // shows him if the building stands here
  void InitNPC(int PositionID);
  void leave();
  void dropReward(const Item& reward);

  void frame(float seconds) override;
  static void members(Class&);

 private:
  mapStealNPCCell* thief() const;

  std::vector<Ref<SceneObject>> NPCNode;
  Bound<SceneObject> StealNPCTemplate;
  int beside = 0;  // the building; 0 while nobody steals
};
