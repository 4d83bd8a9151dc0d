#pragma once

#include "building/BuffManager.h"
#include "engine/object.h"
#include "game/Info.names.h"

class ExtendButton;
class Image;
class Text;

// The bar at the top of the main screen: who plays, how far he is, what he has, and what helps him for a
// time. On a visit it shows the friend, with the player's own money.
class UserInfo : public Component {
 public:
  static Ref<UserInfo> instance;
  inline static int64_t testtime = 0;  // when the game scene began to load, in milliseconds

  int NowPlayerId = -1;  // whose data is shown
  Bound<Text> townName;
  // Labels of what has been gained, and where they rest.
  Bound<Text> addGold, addExp;
  Vec3 lastGoldPos, lastExpPos;
  Ref<SceneObject> buffTip;  // tells more of the buffs; comes with them

  void updateInfo(Shared<const PlayerMsg> msg, bool isChangeExp);
  void OpenAddGoldNum(int num);  // the gain flies to its place
  void updateBuffList(const BuffManager::Buffs& list);
  void ShowBuff();
  void CloseBuff();
  void OnClickSwitchBuff();
  void onPressBuff();
  void ShowLevelBoard();
  void CloseLevelBoard();
  static float progress(int level, int experience);  // of the way to the next level, from 0 to 1
  static std::string amount(double count);           // "123K" from 100000 on
  static std::vector<int> TurnToString(int num);     // its digits, the last one first
  static void Clear() {}                             // the bar goes with its scene

  void started() override;
  void frame(float seconds) override;
  void destroyed() override;
  static void members(Class&);

 private:
  void showMoney();
  void showExperience(int level, int experience, bool animated);
  void fillTo(float part);

  Bound<Text> level, exp, gold, jewel, dwcoin, comme, LvNum;
  Bound<Image> headImg, progressImg;
  Bound<SceneObject> expIcon, levelNumBoard;
  Bound<ExtendButton> buffListBtn;
  Bound<SceneObject> buffListContent, buffNode, btnSwitchBuff;
  float proWidth = 0;
  bool onStartOver = false;
};
