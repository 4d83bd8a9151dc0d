#pragma once

#include "engine/object.h"
#include "game/ActivityMsg.names.h"
#include "game/SmallGame.names.h"
#include "minigame/hub/MiniGamePanel.h"

class Image;
class Text;

// The front panel of a game that is paid with vitality: how much of it there is, the next reward for points,
// and the button that starts the game. Each such game has a class of its own, which templates name.
class MiniGameFront : public MiniGamePanel {
 public:
  static Ref<MiniGameFront> instance;  // the one that was shown last

  void show(Ref<MiniGameHub> manager, int gameId, Shared<const ActivityInfo> info) override;
  void initData(const SmallgameBaseRes& res) override;
  void updateScoreReward(const ScoreInfoRes& res) override;
  void onClickStart();

  void frame(float) override;
  static void members(Class&);

 protected:
  void requestMore() override;
  void onStart(const SmallgameStartRes& res) override;

 private:
  std::string tag() const;

  Bound<Text> time, vitTime, score, vitNum, bonusNum;
  Bound<Image> bonusIcon;
  Bound<SceneObject> vitTimeTip, vitFullTip, activityTimeTip, bonusNode;
};
