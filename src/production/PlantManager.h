#pragma once

#include <vector>

#include "building/BuffManager.h"
#include "core/tables/production.h"
#include "production/CropManager.h"

class Button;
class Image;
class ScrollView;
class Text;

// The panel at the foot of the screen from which the player pulls seeds over the fields, or a sickle. It is
// opened for one field, which the finger has to pass first.
class PlantManager : public Component {
 public:
  static Ref<PlantManager> _instance;
  inline static bool finishFlag = false;                  // opens for the harvest; set by those who open it
  inline static std::vector<Ref<SceneObject>> cropList;   // all crops, each named by the id of its field
  static bool allSown() { return cropList.size() >= 6; }  // as many fields as newcomers have

  bool draging = false;                     // a seed or the sickle is on its way
  bool canSow = false, canharvest = false;  // the finger has passed the panel's own field
  Ref<UBuilding> fromBuilding;

  void show(Ref<UBuilding> Building, int itemid);  // marks the seed of this item
  void close();
  void init(int itemid);
  std::vector<Row<SynthesisJsonData>> getCropList();  // what the player can sow, and what comes next
  void updateBuffList(const BuffManager::Buffs& list);
  void showCropInfo(int itemId, Ref<SceneObject> target, bool enabled, int level);
  void hideCropInfo();

  static void harvestAll();  // asks the server for every crop that is ripe
  static void clear();
  static void ClearStatic();

  void created() override;
  void frame(float seconds) override;
  void hidden() override;
  static void members(Class&);

 private:
  void addSeed(const SynthesisJsonData& recipe, bool chosen);
  void mark(bool on);
  void bringIntoView();

  Bound<SceneObject> cropIconPrefab, content, seedNode, baseBoard, liandao, liandaoIcon, buffListContent;
  Bound<Button> btnAll;
  Bound<ScrollView> scrollRect;
  Bound<Text> plantTxt;
  // What is told of the seed under the finger.
  Bound<SceneObject> infoNode, infoEnabled, infoLocked;
  Bound<Image> costIcon;
  Bound<Text> costNum, costTime, infoName, unlockLevel;
};
