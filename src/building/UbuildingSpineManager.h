#pragma once

#include <array>

#include "engine/figure.h"
#include "engine/tween.h"
#include "game/BuildingMsg.names.h"

// Tells the figures that some buildings have instead of a picture what to do: the building's own, up to three
// animals of a farm, the rice and the farmer of a field.
class UbuildingSpineManager : public Component {
 public:
  static constexpr int slots = 6;  // where a farm produces; each animal stands for two
  using SlotStates = std::array<int, slots>;
  enum SlotState { None = -1, Empty, Begun, HalfDone, Finished };

  Ref<Figure> skeletonAnimation;
  std::vector<Ref<Figure>> animals;
  // While it is idle, at work, and has something to collect.
  std::vector<std::string> actions = std::vector<std::string>(3);
  int codeType = -1, buildingType = -1;
  int level = -1;
  float baseBlankTime = 2;  // seconds that pass at least before the next little surprise

  void showBorn(std::vector<std::string> actions, int codeType, int buildingType);
  void SwitchAnimation(int SpineType, int buildingLevel, Shared<const BuildingHusbandryRes> data);

  // It pulses while the player moves the building.
  void BuilingUp();
  void BuilingDown();

  // Of a field: the rice, and whether the land is empty, so that a farmer may come.
  void ShowSpineNode(bool tag, bool empty);
  bool IsSpineShowing() const;
  void UpdateFarmSpineAnimation(std::string aniName);
  void ShowFarmer(bool tag);

  void updateTime();  // looks at the clock for the animals; by itself once in a second

  static void members(Class&);

 private:
  SlotStates slotStates() const;
  void updateMapAnimalState();
  void playFree();
  Routine blink(Ref<Figure> animal);
  void shade(float light);

  Shared<const BuildingHusbandryRes> data;
  SlotStates laststate{};
  std::array<Routine, slots / 2> animalBlinks;
  Tween flashTween;
};
