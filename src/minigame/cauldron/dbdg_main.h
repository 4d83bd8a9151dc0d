#pragma once

#include "core/orderedMap.h"
#include "core/tables/activity.h"
#include "minigame/cauldron/DBDG.h"
#include "minigame/hub/MiniGameMain.h"

class Image;
class Text;
class dbdg_cell;
class dbdg_cellmanager;
class dbdg_help;

// The cauldron game: chains of food on the board cook two dishes, again and again, until the bear is full or
// no step is left.
class dbdg_main : public MiniGameMain {
 public:
  DBDG::GAME_STATE state = DBDG::GAME_STATE::READY;
  bool pauseFlag = false, actorOperaOver = false;  // of the template; each of them locks the board
  int totalFull = 0, nowFull = 0;                  // what fills the bear, and how full he is
  int step = 0;                                    // chains that are left
  std::vector<int> celltype;                       // the foods on the board
  OrderedMap<int, int> itemNumDic;                 // collected and not yet cooked

  void startGame(int gameId, int stage, Ref<MiniGameEntry> entry) override;
  void quitGame() override;
  void restartGame();
  void startNext();
  void pauseGame();
  void onClickHelp();

  // --- For the board ---
  bool checkCanOperate();
  void onCleanItem(int type, std::vector<Ref<dbdg_cell>> cells);
  void checkGameState();

  bool initFood();  // the dishes of the stage, in dbdg_main.stage.cpp; false when there are none
  void updateFull(int num);
  void updateState();
  void showFinish();
  void testAnimation(int id);

  // --- What flies, in dbdg_main.flights.cpp ---
  void showGetFood(int id);
  void showGetItem(int type, Ref<Image> icon);

  static void members(Class&);

 private:
  using Objects = std::vector<Ref<SceneObject>>;
  // One of the two dishes: where its ingredients are shown, which they are, how many it takes of each, and
  // how many there are.
  struct Dish {
    Objects& cost;
    std::vector<int>&target, &num, &now;
  };
  Dish dish(int id);
  bool canCook(int id);
  void cook(int id);
  void showCosts();

  void showDish(int id, const SmallGameNortheastCauldronJsonData& row);
  void addFood(const SmallGameNortheastCauldronJsonData& row);
  void showFull(float full);
  void clearFlights();
  void served();
  SceneObject& flying(Objects& landed, Image& picture);

  std::vector<int> foodTarget1, foodTarget2;        // items, -1 for an empty place
  std::vector<int> foodTargetNum1, foodTargetNum2;  // how many
  std::vector<int> foodNowNum1, foodNowNum2;        // collected
  std::vector<int> foodId;                          // the dishes themselves, as items
  std::vector<int> foodFullRate;                    // how much each dish fills
  OrderedMap<int, Objects> flyTargets;              // the places that wait for a food
  int foodnum = 0;                                  // dishes on their way
  float fullratedisplay = 0;                        // what the gauge shows
  Objects flystack1, flystack2, flystack3;          // landed, to be used again: the two dishes and foods

  Bound<dbdg_cellmanager> cellManager;
  Bound<dbdg_help> help;
  Bound<SceneObject> bear, flynode;
  Bound<Image> foodIcon, foodProc;
  Bound<Text> stageTip, tfoodrate, stepNum;
  Objects food, foodcost1, foodcost2;  // of the dishes; the first child is the picture
  std::vector<Ref<Text>> foodrate;
};
