#pragma once

#include "core/tables/building.h"
#include "net/awaited.h"
#include "ui/BaseWindow.h"

class Button;
class NotEnoughUIManager;
class Text;

// Asks before land is opened or a building is mended: what it costs and how long it takes.
class UBuildingUnlockWnd : public BaseWindow {
 public:
  static Ref<UBuildingUnlockWnd> instance;

  Ref<UBuilding> building;

  void requestUnlock();
  void updateUIShow(std::string id);
  void NotEnoughAgainUIShow();  // what was missing has been bought
  void storeChanged();          // the player has more or less than a moment ago
  void onClickClose();
  void onClose();

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 protected:
  // Not for those whose level is too low, nor where there is no price.
  bool opens(Ref<UBuilding> wanted) override;

 private:
  void fill(const BuildingUnlockJsonData& row);
  bool fillCosts(const BuildingUnlockJsonData& row);  // whether the player has all of it

  std::string Buideid;  // the row of t_building_unlock
  Net::Awaited asked;
  bool ISnotEnough = false;
  Bound<NotEnoughUIManager> notEnough;
  Bound<SceneObject> unlockCellPrefab, costContent;
  Bound<Text> titleText, unlockText, needtime, unlockTip;
  Bound<Button> btnUnlock;
};
