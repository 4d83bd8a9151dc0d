#pragma once

#include "engine/object.h"
#include "protocol/messages.h"

class Image;
class Text;

// The bar at the top of the main screen: who plays, how far he is, and what he has. On a visit it shows the
// friend, with the player's own money.
class UserInfo : public Component {
 public:
  static Ref<UserInfo> instance;
  inline static int64_t testtime = 0;  // when the game scene began to load, in milliseconds

  void updateInfo(std::shared_ptr<const PlayerMsg> msg, bool isChangeExp);
  void OpenAddGoldNum(int num);  // the gain flies to its place
  void ShowLevelBoard();
  void CloseLevelBoard();
  static std::string amount(double count);  // "123K" from 100000 on

  int NowPlayerId = -1;  // whose data is shown

  void started() override;
  static void members(Class&);

 private:
  void showMoney();
  void showExperience(int level, int experience, bool animated);

  Bound<Text> townName, level, exp, gold, jewel, dwcoin, addGold, LvNum;
  Bound<Image> headImg, progressImg;
  Bound<SceneObject> expIcon, levelNumBoard;
  Vec3 lastGoldPos;
  float proWidth = 0;
  bool onStartOver = false;
};
