#pragma once

#include "game/ActivityMsg.names.h"
#include "game/SmallGame.names.h"
#include "minigame/hub/MiniGameHub.h"
#include "net/awaited.h"

// What the front panels of all mini games share: how the game stands for the player, as the server tells it.
class MiniGamePanel : public ServerView {
 public:
  Ref<MiniGameHub> manager;  // the window that shows it
  int gameId = 0;            // which is its activity
  int stage = 0;             // the next one to play
  int vitnum = 0, maxvitnum = 0;
  int64_t nexttime = 0;          // when the next point of vitality comes; server seconds
  int64_t vitLeftTime = 0;       // seconds until then
  int64_t activityLeftTime = 0;  // seconds until the game closes
  Shared<const ActivityInfo> activityInfo;
  bool initover = false;  // the server has told how the game stands
  GameData gameDateDic;   // of the minesweeper

  virtual void show(Ref<MiniGameHub> manager, int gameId, Shared<const ActivityInfo> info);
  virtual void initData(const SmallgameBaseRes& res) = 0;
  virtual void updateVit(const RecoverCostRes& res);
  virtual void updateData();
  virtual void updateScoreReward(const ScoreInfoRes& res) = 0;

  void initListener();
  void clearListener();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  void requestGameData();
  void askAgain() override { requestGameData(); }
  void requestScoreInfo(int activityId, const std::string& hash);
  void timeUpdate();  // once a frame

  void destroyed() override;
  static void members(Class&);

 protected:
  // What goes along when the panel asks how the game stands.
  virtual void requestMore() = 0;
  virtual void onStart(const SmallgameStartRes& res) = 0;
  virtual bool playing() const { return false; }  // a play that would end if the panel asked
  void takeVitality(const RecoverInfo& info);
  bool stale = true;  // the server is to say anew how the game stands
  // The next step of the score bar that brings something; none behind the last one.
  static const ScoreReward* nextReward(const ScoreInfoRes& res);

 private:
  Net::Awaited asked;
  bool recovers = false;  // a point of vitality comes at `nexttime`
};
