#pragma once

#include "engine/object.h"
#include "game/ActivityMsg.names.h"
#include "game/SmallGame.names.h"
#include "minigame/hub/MiniGamePanel.h"

class BonusnodeUIManager;
class Image;
class MiniGameEntryNew;
class Text;

// The front panel of a game that is paid with tickets. The running game reaches the server through it.
class MiniGameFrontNew : public MiniGamePanel {
 public:
  static Ref<MiniGameFrontNew> instance;  // the one that was shown last

  int ticketCostNum = 0;   // of a play
  int totalTicketNum = 0;  // that the player has

  void show(Ref<MiniGameHub> manager, int gameId, Shared<const ActivityInfo> info) override;
  void initData(const SmallgameBaseRes& res) override;
  void updateScoreReward(const ScoreInfoRes& res) override;
  void UpdateTicketNum(int itemId, int cost);

  void OnClickStart(bool isContinue);  // the next stage after a won one costs nothing
  void OnClickGetTicket();
  void OnClickExit();
  void onEndGame(bool isWin, const std::string& data);
  int GetNowtotalTicketNum();

  void frame(float) override;
  static void members(Class&);

 protected:
  void requestMore() override;
  void onStart(const SmallgameStartRes& res) override;
  bool playing() const override;

 private:
  MiniGameEntryNew& window() const;
  void showTime();

  int ticketItem = 0;
  Net::Awaited start;  // of a play, which takes a ticket
  bool ended = false;  // it has, and the server knows
  Bound<SceneObject> bonusNode, progressTag;
  Bound<BonusnodeUIManager> box;
  Bound<Image> progress;
  Bound<Text> progressNum, ticketNum, costNum, time;
};
