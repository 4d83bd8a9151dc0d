#pragma once

#include <string>
#include <vector>

#include "engine/spriteRenderer.h"
#include "game/BuildingMsg.names.h"

class UBuilding;

// What grows on a field: its picture by stage, its clock, and what the harvest gives. A child of the field.
class CropManager : public Component {
 public:
  static constexpr int total = 3;     // stages until it is ripe
  static constexpr int paddy = 1020;  // rice is drawn by the field's own figure

  int id = 0;      // the item that the harvest gives
  int baseId = 0;  // the item by which it looks
  int step = 0;    // the stage: 0 to 3, which is ripe
  bool canHarvest = false;
  int nowGetNum = 0, nowGetExp = 0;  // what the harvest gives
  std::string cropName;
  std::vector<Ref<SpriteRenderer>> SR;  // a picture for each stage

  void init(int id, std::string cropName, const SynthesisData& data);
  void updateState(int64_t starttime, int64_t endtime);  // milliseconds
  void updateSortOrder(int order);
  void setOutline(bool on);  // around the ripe crop
  void growingVoid();        // looks at the clock; by itself once in a second
  void showSpeedUpSpine();   // a clock passes over it while crops grow faster

  void destroyed() override;
  static void members(Class&);

 private:
  Found<UBuilding> field() const;
  Ref<SceneObject> riceFigure() const;
  void showStep();
  void ripen();
  void endClock(std::string animation);

  int64_t startTime = 0, endTime = 0;  // seconds
  bool canReq = false;                 // it was seen growing: the server is asked once it is ripe
  Bound<SceneObject> speedUpNode, speedUpSpinePrefab;
  Ref<SceneObject> speedUpSpine;
};
