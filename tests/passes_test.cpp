// The level pass and the annual pass: levels and their rewards, what is bought, and what the player is shown.
#include "server/passes.h"

#include "activity/ActiveTicket.h"
#include "activity/AnnualPassManager.h"
#include "activity/WelfareManager.h"
#include "core/tables/activity.h"
#include "engine/desktopPhone.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "game/Pay.pb.h"
#include "game/RechargeGift.pb.h"
#include "main/MainMenuManager.h"
#include "server/items.h"
#include "tests/support/town.h"

using testing::HasSubstr;

class Passes : public InTown {
 protected:
  static constexpr int jewel = 1, coin = 2;
  Bag& bag = player.of<Bag>();

  void SetUp() override {
    InTown::SetUp();
    DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });
  }
  void press(const std::string& nameOrText, float seconds = 1.5f) {
    click(nameOrText);
    frames(seconds);
  }
  void open(float seconds = 8) { press("btnActiveTicket", seconds); }  // the progress takes its time
  ActiveTicket& window() { return *ActiveTicket::instance; }
  SceneObject& level(int number) { return window().object().findDeep("itemContent")->child(number); }
  static std::string text(SceneObject& in, const char* name) {
    return in.findDeep(name)->get<Text>()->text();
  }
  // A button of one of a level's two rewards.
  void take(int number, const char* reward) {
    click(level(number).findDeep(reward)->findDeep("take"));
    frames(1);
  }
  bool canTake(int number, const char* reward) {
    return level(number).findDeep(reward)->findDeep("take")->active();
  }
};

TEST_F(Passes, LevelsBringRewards) {
  gainPassExperience(player, 60, server.millis());  // 20 and 25 for two levels, and 15 of 30
  open(step);
  ASSERT_TRUE(until([this] { return ActiveTicket::instance && window().IsWaiting(); }, 3));
  picture("pass_rising");
  EXPECT_EQ(text(window().object(), "levelText"), "0");
  const double coins = bag.count(coin);
  take(0, "normalObj");
  EXPECT_EQ(bag.count(coin), coins) << "not while the level rises";
  frames(8);
  picture("pass");
  EXPECT_EQ(text(window().object(), "levelText"), "2");
  EXPECT_FLOAT_EQ(window().object().findDeep("levelProgress")->get<Image>()->fillAmount, 0.5f);
  EXPECT_TRUE(canTake(2, "normalObj"));
  EXPECT_FALSE(canTake(3, "normalObj"));
  EXPECT_FALSE(canTake(0, "vipObj")) << "that takes the pass";

  take(0, "normalObj");
  EXPECT_EQ(bag.count(coin), coins + 200);
  press("收下", 2);
  EXPECT_FALSE(canTake(0, "normalObj"));

  protocol::ActiveGetRewardReq again;  // taps that were on their way
  again.set_acitiveid(ActiveTicket::getActiveId());
  for (const auto& [number, kind] : {std::pair{0, 0}, {3, 0}, {0, 1}, {-1, 0}, {999, 0}, {0, 7}}) {
    again.set_rewardlevel(number);
    again.set_rewardtype(kind);
    Net::send(again);
    frames(0.5f);
  }
  EXPECT_EQ(bag.count(coin), coins + 200);

  press("close");
  open(1);
  EXPECT_FALSE(window().IsWaiting()) << "the player has seen his level";
}

TEST_F(Passes, ThePassUnlocksTheRest) {
  gainPassExperience(player, 60, server.millis());
  open();
  const double jewels = bag.count(jewel);
  const Ref<SceneObject> badge = MainMenuManager::instance->btnActiveTicket->findDeep("badge");
  for (const int number : {0, 1, 2}) {
    take(number, "normalObj");
    press("收下", 1);
  }
  EXPECT_FALSE(badge->active());
  press("btnVipBuy", 3);
  EXPECT_TRUE(seen("支付成功"));
  press("确定", 0.4f);
  picture("pass_unlocking");
  frames(2);
  EXPECT_TRUE(badge->active()) << "the paid ones wait";
  EXPECT_TRUE(seen("通行证已激活"));
  EXPECT_TRUE(WelfareManager::instance->object().findDeep("PassOver")->active())
      << "the calendar says so, too";
  EXPECT_FALSE(seen("btnVipBuy"));
  EXPECT_TRUE(canTake(0, "vipObj"));
  take(0, "vipObj");
  EXPECT_EQ(bag.count(jewel), jewels + 30);
  press("收下", 2);
  picture("pass_bought");

  press("btnBuyLevel", 0.5f);
  EXPECT_TRUE(seen("确认花费68元购买丰收通行证直升礼包？<color=green>(直升到20级)</color>"));
  press("确定", 3);
  press("确定", 9);
  EXPECT_EQ(text(window().object(), "levelText"), "20");
  EXPECT_FALSE(seen("btnBuyLevel"));
  picture("pass_raised");
  gainPassExperience(player, 5000, server.millis());
  press("close");
  open();
  EXPECT_TRUE(seen("已达到最高等级"));
  EXPECT_FALSE(seen("btnToGetScore"));
  picture("pass_top");
}

TEST_F(Passes, ADailyTaskBringsExperience) {
  open();
  EXPECT_FLOAT_EQ(window().object().findDeep("levelProgress")->get<Image>()->fillAmount, 0);
  take(0, "normalObj");
  press("收下", 2);
  const Ref<SceneObject> badge = MainMenuManager::instance->btnActiveTicket->findDeep("badge");
  EXPECT_FALSE(badge->active());
  press("btnToGetScore");
  EXPECT_FALSE(window().object().active());
  press("领取", 1);  // for having logged in
  EXPECT_TRUE(badge->active()) << "the next level's reward waits";
  MainButtonUi::_instance->CloseAllWnd();
  frames(1);
  open();
  EXPECT_EQ(text(window().object(), "levelText"), "1");
  EXPECT_FLOAT_EQ(window().object().findDeep("levelProgress")->get<Image>()->fillAmount, 10 / 25.f);
}

TEST_F(Passes, ReadsWhatTheServerSays) {
  open();
  protocol::ActiveBaseShowRes state;
  state.set_acitiveid(5);
  state.set_level(1);
  state.set_prelevel(1);
  const auto add = [&](const char* row, bool taken) {
    auto& info = *state.add_rewards();
    info.set_leveldata(row);
    info.set_getreward(taken);
  };
  add(R"({"level": 2, "exp": 9, "reward1": "", "reward2": "21110=1", "name2": "蜜儿"})", false);
  add(R"({"level": 0, "exp": 9, "reward1": "2=5;1=x;4=1", "reward2": "1=1;2=2", "rewardIcon2": "jewel"})",
      true);
  add(R"({"level": 1, "exp": 9, "reward1": "24104=3", "reward2": "21104=1", "name1": "碎片", "describe1": "三片"})",
      false);
  add("{", false);
  add(R"({"level": 2147483647, "reward1": "2=5"})", false);
  push(state);
  ASSERT_EQ(window().object().findDeep("itemContent")->childCount(), 4) << "the other levels have gone";
  EXPECT_EQ(text(*level(0).findDeep("normalObj"), "count"), "x5") << "up to what can't be read";
  EXPECT_EQ(text(*level(0).findDeep("vipObj"), "count"), "") << "there are two things";
  EXPECT_FALSE(canTake(0, "normalObj"));
  EXPECT_TRUE(canTake(1, "normalObj"));
  EXPECT_THAT(text(level(2), "tip"), HasSubstr("蜜儿"));
  picture("pass_small");

  const Vec2 at = level(1)
                      .findDeep("normalObj")
                      ->inParents<Canvas>()
                      ->toScreen(level(1).findDeep("normalObj")->findDeep("detail")->worldRect().center());
  Input::touch(0, TouchPhase::Began, at);
  frames(0.2f);
  EXPECT_TRUE(seen("三片"));
  picture("pass_detail");
  Input::touch(0, TouchPhase::Ended, at);
  frames(0.2f);
  EXPECT_FALSE(seen("三片"));
}

TEST_F(Passes, EndsWithItsActivity) {
  protocol::ActivityInfo info = *ActiveTicket::activityInfo;
  info.set_endtime((Net::Connection::now() + 2) * 1000);
  ActiveTicket::updateActivityInfo(info);
  EXPECT_TRUE(ActiveTicket::isActivityOpen());
  frames(4);
  EXPECT_FALSE(seen("btnActiveTicket"));
  MainButtonUi::_instance->OpenActiveTicket();
  frames(0.5f);
  EXPECT_TRUE(seen("通行证活动已结束"));
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
}

TEST_F(Passes, TheAnnualPassIsSoldOnce) {
  press("btnAnnualPass");
  picture("annual");
  EXPECT_TRUE(seen("购买年卡赠送"));
  EXPECT_TRUE(seen("x1200"));
  const double jewels = bag.count(jewel);
  press("298元", 3);
  EXPECT_TRUE(seen("支付成功"));
  EXPECT_EQ(bag.count(jewel), jewels + 1200);
  press("确定", 1);
  if (seen("收下")) press("收下", 2);
  EXPECT_TRUE(seen("userPannel")) << "the town can be played again";
  EXPECT_FALSE(seen("btnAnnualPass")) << "there is nothing more to buy";
  EXPECT_FALSE(AnnualPassManager::instance->object().active());
}

TEST_F(Passes, RewardsCanBeTakenOneAfterTheOtherOnASlowLine) {
  gainPassExperience(player, 60, server.millis());
  open();
  server.setDelay(2);
  for (const int number : {0, 1, 2}) {
    const Vec2 button = middleOf(*level(number).findDeep("normalObj")->findDeep("take"));
    tapOn(button, 2);
  }
  EXPECT_EQ(std::ranges::count(log, "发送消息：ActiveGetRewardReq"), 3);
}

TEST_F(Passes, ARewardTakenJustBeforeTheLevelRisesIsOfferedNoMore) {
  gainPassExperience(player, 30, server.millis());
  open();
  press("close");
  gainPassExperience(player, 30, server.millis());
  server.setDelay(0.8);
  open(0.5f);
  take(0, "normalObj");
  frames(10);
  EXPECT_FALSE(canTake(0, "normalObj"));
}

TEST_F(Passes, WhatHasJustBeenPaidIsOfferedNoMore) {
  for (const auto& [window, offer] :
       {std::pair{"btnActiveTicket", "btnVipBuy"}, {"btnMonth", "28元"}, {"btnAnnualPass", "298元"}}) {
    SCOPED_TRACE(window);
    if (!seen(window)) press("更多");
    press(window, 3);
    server.setDelay(1.5);
    press(offer, 0);
    ASSERT_TRUE(until([] { return bool(seen("支付成功")); }));
    press("确定", 0);
    for (int wait = 0; wait < 80; ++wait, frames()) EXPECT_FALSE(seen(offer));
    server.setDelay(0);
    frames(5);
    MainButtonUi::_instance->CloseAllWnd();
    frames(1);
  }
}

TEST_F(Passes, NobodyPaysForAWindowThatHeHasLeft) {
  int asked = 0;
  DesktopPhone::chooseBy([&](const std::string&, const Phone::Texts&) { return ++asked, 0; });
  press("btnAnnualPass");
  server.setDelay(1);
  click("298元");
  press("close", 4);
  EXPECT_EQ(asked, 0);
}
