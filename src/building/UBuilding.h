#pragma once

#include <array>
#include <vector>

#include "building/BuildingType.h"
#include "building/UBuildingAnimation.h"
#include "core/tables/building.h"
#include "engine/object.h"
#include "engine/spriteRenderer.h"
#include "map/cell.h"

namespace protocol {
class BuildingFactoryRes;
class BuildingHusbandryRes;
class BuildingState;
}  // namespace protocol
using namespace protocol;

class Camera;
class CropManager;
class UBuildingAnimalTrace;
class UbuildingSpineManager;
class objtext;

// What is seen around a building.
enum class EffectState { None, Down, Doing, Ready, End };

// A building, plot of land, fence or decoration of the town. Its picture hangs on the object's first child.
class UBuilding : public Component {
 public:
  using Neighbours = std::array<bool, 4>;  // at (x, y+1), (x+1, y), (x, y-1) and (x-1, y)

  // --- What it is and where ---
  int id = 0;
  int buildingType = 0;
  int dx = 0, dy = 0;              // the cell where its footprint starts
  int width = 1, height = 1;       // in cells
  bool locked = false;             // has to be opened before it can be used
  bool canEdit = false;            // the player may move it
  std::vector<int> settleSurface;  // the kinds of ground that it can stand on
  int MaterialIndex = 0;           // which of its pictures a plot shows
  int areaLevel = 0;               // of a plot
  Vec3 center;                     // from its place to the middle of it, where its signs float

  Row<BuildingBaseData> row() const { return BuildingBaseData::getItemData(buildingType); }
  SpriteRenderer& picture() const;
  bool covers(int x, int y) const;
  bool isPlot() const { return buildingType == BuildingType::weijiesuodikuai; }
  bool isField() const { return buildingType == BuildingType::gengdi; }

  void setBuildingType(int type);
  void checkTag();  // the guide finds buildings by their tags
  bool NeedFixed();
  bool inRuins() { return state == Broken && NeedFixed(); }
  bool isShut() { return locked || inRuins(); }  // has to be opened or repaired before it can be used
  bool CheckBuildingLevel();                     // the player's level allows the first one of this type

  // --- What the server tells of it ---
  enum State : int { Broken = -1, Idle = 0, Working = 1, Removed = 2 };
  int state = Idle;
  int64_t startTime = 0, endTime = 0, buildtime = 0;  // of its work, in server seconds
  int ModelLevel = 1, ModelNum = 1, modelTheme = 0;
  int canUseHelpNum = -1;                           // helps that visitors can still give; -1 in the own town
  Shared<const BuildingHusbandryRes> husbandryRes;  // still to be shown
  Shared<const BuildingHusbandryRes> farmData;
  Shared<const BuildingFactoryRes> factoryData;

  int GetState() const { return state; }
  void setState(int state, const BuildingState* buildingState, bool init);
  void updateModel(int level, int theme, bool islevelUp);
  void UpdateSpine();
  Ref<SceneObject> manager;  // the open window of its feature, which is told of its upgrades
  Ref<SceneObject> GetRedDotTipsUI();

  // --- While it is built; in UBuilding.countdown.cpp ---
  Ref<objtext> timerText;  // its label; only in the own town
  bool constructionOver = true;
  bool isUnlock = false;  // a plot that the player has opened goes with a burst
  void addTimeText(Ref<SceneObject> label, Ref<Camera> GUICamera);
  void updateState();  // shows it as its state and the time say
  void onClickEnd();
  void ReqBuildingGetEndRewardReq();

  // --- What it makes, and what grows on it; in UBuilding.production.cpp ---
  bool making = false;
  bool isGrowed = false;      // a crop stands on the field
  bool cropDragLock = false;  // one request for each stroke of the finger
  int FinishCount = -1;       // products that wait in a factory
  Ref<CropManager> crop;
  void updateMakingState(Shared<const BuildingFactoryRes> factory);
  void updateMakingState(Shared<const BuildingHusbandryRes> farm);
  void UpdateCropTime(std::string time, std::string name, int unitid, int price, float rate, float progress,
                      int64_t lefttime);
  void produce();               // what is to be done in each frame
  void updateHusbandryData();   // shows what the server has told of a farm
  void updateSynthesisData();   // likewise of a field
  void updateMakingParticle();  // asks what has become of work whose time is over
  void UpdateCropSpine();       // rice, or the farmer on empty land
  void plantCrop();
  void RequestCollect();

  // --- Help from visitors; in UBuilding.help.cpp ---
  void SetBeHelp(int number);
  bool CheckHelpBuilding();
  bool CheckHelpGengDi();
  void upDateBeHelp();
  void RequestHelpBuild();

  // --- Fences join their neighbours; in UBuilding.fence.cpp ---
  bool IsFence = false;
  int fenceModel = -1;  // which of 16 shapes
  Neighbours fenceList{};
  void updateFenceModel(Neighbours neighbours, bool edit);
  void updateFenceModel(int index, bool val, bool edit);

  // --- Plots open beside land that is in use; in UBuilding.plot.cpp ---
  using Beside =
      std::vector<std::array<int, 3>>;  // for each cell around it: its own cell there, and 1 if open
  std::vector<Ref<SceneObject>> sideBlocks;
  bool checkCanUnlock(Beside& besideList);
  bool GetCheckCanUnlock();
  bool updateCanUnlockState();

  // --- Effects, selection and order of drawing; in UBuilding.effects.cpp ---
  EffectState effectState = EffectState::None;
  AnimationType aniType = AnimationType::None;
  Ref<UBuildingAnimation> buildAnimation;
  Ref<SceneObject> spineObj;  // the figure that some have instead of a picture
  UbuildingSpineManager* figure() const;
  Ref<UBuildingAnimalTrace> animalTrace;
  void ShowEffects(EffectState state, bool active);
  void CloseEffects(Ref<SceneObject> effect, bool needDelay, std::function<void()> callback);
  void animate(AnimationType type);
  void setSelectState(bool selected);
  void setSortOrder(bool isEdit);
  void UpEnd();
  void fadeAway();

  // --- Under the player's finger; in UBuilding.touch.cpp ---
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void GetTouchFlag(bool value) { touchFlag = value; }

  // --- Its footprint while it is moved; in UBuilding.footprint.cpp ---
  bool isEditing = false;
  void addEditSprites(bool canEdit);
  void showEdit(bool flag);
  void setSpineWorkerActive(bool active);
  bool BuildRegulation();  // it may stand where it is
  static bool BuildRegulation(int dx, int dy, int width, int height, std::vector<int> applySurface);

  // What floats over its middle.
  Bound<SceneObject> InventoryUp, ShopFlush, producttip, editarrow, helpGengDi, helpBuilding;
  Bound<SpriteRenderer> producticon;
  Bound<SceneObject> effectStatePrefab;

  void started() override;
  void shown() override;
  void frame(float seconds) override;
  void destroyed() override;
  static void members(Class&);

 private:
  void showWork(Shared<const BuildingHusbandryRes> farm);
  void showSite();
  void showNormalPicture();
  void hold(float seconds);
  void showArrows(bool on);
  void lift();
  void tapped();
  void openWindow();
  void makeMarkers();
  void checkPlace();
  void setOpacity(float opacity);

  bool touchFlag = false;                     // a press is under way
  double moveTime = 0;                        // since when
  float touchTime = 0;                        // how long it has been held
  std::vector<Ref<SceneObject>> editObjects;  // a marker for each cell, column by column
  Ref<SceneObject> baseEditShadow, effectStateNode;
  Cell preCoordPlace{-1, -1};  // the cell for which BuildRegulation was last asked
};
