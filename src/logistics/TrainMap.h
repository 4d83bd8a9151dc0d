#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/ease.h"
#include "engine/object.h"
#include "engine/tween.h"
#include "game/Exchange.names.h"

class mapTrainCell;

// The trains that stand beside the station in the town. They leave through a tunnel, and come back there.
class TrainMap : public Component {
 public:
  static Ref<TrainMap> instance;
  static Ref<TrainMap> GetInstance();  // that of the scene, or none
  using Line = Shared<const TrainInfo>;

  void UpdateTrainList(Shared<const TrainListRes> res);
  void UpdateTrainBody(Line info);
  void UpdateBody(int bodyId, Line info);  // from 0
  void leave(Line info, float seconds, const Curve& curve);
  void arrive(Line info);
  Vec3 GetOutStation() const;

  void frame(float seconds) override;
  static void members(Class&);

 private:
  std::optional<Vec2> platform(int line) const;
  void moveTo(int line, Vec3 way);
  void drive(int line, Vec3 from, Vec3 to, float seconds, const Curve& curve, std::function<void()> then);

  std::vector<Ref<SceneObject>> bodys;  // a row of cells for each line
  Vec2 offset{3.5f, -0.5f};             // from the station to the end of the first train
  float tunnel = 8;                     // cells from there to where it takes trains in
  Bound<SceneObject> TrainMapPrefab;
  Curve curve;  // of the trains that come when the town appears
  Vec3 outStation{-11, 5.5f, 0};
  std::map<int, Tween> driving;  // by line
};
