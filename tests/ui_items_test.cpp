// What pops up around items: what they are, how they are made, what is missing and what it costs.
#include "core/tables/production.h"
#include "engine/loop.h"
#include "engine/text.h"
#include "game/Task.pb.h"
#include "inventory/InventoryManager.h"
#include "inventory/NotEnoughUI.h"
#include "inventory/NotEnoughUIManager.h"
#include "inventory/SkipItemUI.h"
#include "inventory/TextMsgManager.h"
#include "spare/RewardMsgManager.h"
#include "task/Guide.h"
#include "tests/support/town.h"
#include "ui/BonusnodeUIManager.h"
#include "ui/WindowManager.h"
#include "ui/itemCell.h"

class UiItems : public InTown {
 protected:
  static constexpr int gem = 1, wheat = 1001, egg = 3001, cake = 4012, iceCream = 4053, cloudCoin = 10002;

  MainButtonUi& main() { return *MainButtonUi::_instance; }
  static int has(int item) { return InventoryManager::inquireAmount(item); }

  // A cell in the middle of the screen.
  TextMsgManager& cell(int item, int kind = TextMsgManager::thing) {
    SceneObject& made = copy(*Assets::prefab("Prefab/UI/Common/itemCell.prefab"), &*main().windowsGroup);
    showItem(made, item, "x3");
    TextMsgManager& finger = *made.get<TextMsgManager>();
    finger.Type = kind;
    finger.Init(item, 3, {}, 0, WindowType::SkipUI);
    frames(0.5f);  // until it has been seen
    return finger;
  }
  void touch(TouchPhase phase, Vec2 away = {}, float frame = step) {
    Input::touch(0, phase, Screen::size() / 2 + away);
    Loop::frame(frame);
  }
  void hold(float seconds) {
    touch(TouchPhase::Began);
    pass(seconds);
  }
};

TEST_F(UiItems, AHeldCellSaysWhatItShowsUntilItIsLetGo) {
  for (const int kind : {TextMsgManager::thing, TextMsgManager::needed}) {
    const int item = kind == TextMsgManager::thing ? egg : gem;  // gems have no recipe
    const char* name =
        kind == TextMsgManager::thing ? "刚下的鸡蛋，还带着温度。" : "闪亮的宝石，可以加速和购买珍贵的东西。";
    SceneObject& shown = cell(item, kind).object();
    hold(0.1f);
    touch(TouchPhase::Ended);
    frames(0.3f);
    EXPECT_FALSE(MainButtonUi::opened<BaseWindow>(WindowType::ItemMessage)) << "a tap is for the button";
    hold(0.6f);
    EXPECT_TRUE(seen(name));
    picture("itemMessage");
    touch(TouchPhase::Ended);
    frames(0.5f);
    EXPECT_FALSE(seen(name));

    hold(0.1f);
    touch(TouchPhase::Moved, {60, 0});
    frames(0.6f);
    EXPECT_FALSE(seen(name)) << "the list moves";
    touch(TouchPhase::Ended);
    Guide::guiding = true;
    hold(0.6f);
    touch(TouchPhase::Ended);
    EXPECT_FALSE(seen(name));
    Guide::guiding = false;
    shown.destroy();
    frames(1);
  }
}

TEST_F(UiItems, SlowFramesMakeNoTapLonger) {
  for (const auto& [down, held] : {std::pair{0.25f, step}, {step, 0.25f}, {0.25f, 0.1f}}) {
    cell(egg, TextMsgManager::needed);
    touch(TouchPhase::Began, {}, down);
    Loop::frame(held);
    touch(TouchPhase::Ended);
    frames(0.6f);
    EXPECT_FALSE(MainButtonUi::opened<BaseWindow>(WindowType::SkipUI)) << down;
  }
}

TEST_F(UiItems, ATapElsewhereTakesTheBubbleAway) {
  main().openItemMessage(egg, cell(egg).object(), 0);
  frames(0.6f);
  ASSERT_TRUE(seen("刚下的鸡蛋，还带着温度。"));
  Input::touch(0, TouchPhase::Began, {400, 300});
  frames(0.5f);
  Input::touch(0, TouchPhase::Ended, {400, 300});
  EXPECT_FALSE(seen("刚下的鸡蛋，还带着温度。"));
}

TEST_F(UiItems, AHeldProductShowsHowItIsMade) {
  cell(cake, TextMsgManager::product);
  hold(0.8f);
  touch(TouchPhase::Ended);
  EXPECT_TRUE(seen("蛋糕"));
  EXPECT_TRUE(seen("03:00"));
  EXPECT_TRUE(seen("/2"));
  picture("recipe");
  click("close");
  frames(0.5f);
  main().openType2SkipUI(iceCream, 2, {}, WindowType::SkipUI);
  frames(0.6f);
  EXPECT_TRUE(seen("17级解锁")) << "the player has level 12";
  EXPECT_FALSE(seen("03:00"));
  picture("recipeLocked");
}

TEST_F(UiItems, WhatAProductLacksIsBoughtAtOnce) {
  TextMsgManager& product = cell(cake, TextMsgManager::product);
  product.ProductType = "Factory";
  product.object().add<NotEnoughUIManager>();
  command("item 3001 -12");
  const int coins = has(cloudCoin);
  touch(TouchPhase::Began);
  for (int way = 20; way < 200; way += 20) touch(TouchPhase::Moved, {float(way), 0});
  touch(TouchPhase::Ended, {200, 0});
  frames(0.6f);
  EXPECT_TRUE(seen("材料不足"));
  EXPECT_TRUE(seen("2")) << "two eggs";
  picture("notEnough");
  click("Buy");
  frames(1);
  EXPECT_FALSE(seen("材料不足"));
  EXPECT_EQ(has(egg), 2);
  EXPECT_EQ(has(cloudCoin), coins - 2);
}

TEST_F(UiItems, CoinsAreMissingButNotForSale) {
  constexpr int coin = 2;
  NotEnoughUIManager& missing = main().object().add<NotEnoughUIManager>();
  missing.AddRewards(coin, 500);
  missing.ShowUI("Unlock");
  frames(0.6f);
  EXPECT_TRUE(seen("金币不足"));
  EXPECT_FALSE(seen("材料不足"));
  missing.AddRewards(egg, 2);
  missing.ShowUI("Unlock");
  frames(0.6f);
  EXPECT_TRUE(seen("材料不足"));
  const int coins = has(cloudCoin);
  click("Buy");
  frames(1);
  EXPECT_EQ(has(cloudCoin), coins - 2);
}

TEST_F(UiItems, OnASlowLineItIsBoughtOnce) {
  NotEnoughUIManager& missing = main().object().add<NotEnoughUIManager>();
  missing.AddRewards(egg, 2);
  const int coins = has(cloudCoin);
  server.setDelay(2);
  for (int press = 0; press < 2; ++press) {
    missing.ShowUI("Unlock");
    frames(0.6f);
    click("Buy");
    frames(0.5f);
  }
  frames(4);
  EXPECT_EQ(has(cloudCoin), coins - 2);
  EXPECT_FALSE(seen("材料不足"));
}

TEST_F(UiItems, WhatElseIsMissingStaysInSightWhileTheServerIsAsked) {
  const auto lack = [&](int item) {
    main().OpenGoodsNotEnoughPopUI({{item, 2}}, 1, "Unlock", {}, WindowType::GoodsNotEnoughPop);
    frames(0.6f);
  };
  lack(egg);
  server.setDelay(2);
  click("Buy");
  frames(0.5f);
  lack(wheat);
  frames(3);
  EXPECT_TRUE(seen("材料不足"));
}

TEST_F(UiItems, TheListOfWhatIsMissingGrowsWithIt) {
  NotEnoughUI& list = *static_cast<NotEnoughUI*>(main().UpdateWindow(WindowType::GoodsNotEnoughPop).get());
  const NotEnoughUI::Items goods{{wheat, 2}, {egg, 1}, {gem, 9}, {cake, 1}, {iceCream, 1}};
  for (const auto& [count, width] : {std::pair{3, 680.f}, {4, 860.f}, {5, 1040.f}}) {
    list.RewardShow(goods, count, "Inv");
    EXPECT_EQ(list.object().find("bg")->size().x, width);
  }
  Guide::guiding = true;
  main().OpenGoodsNotEnoughPopUI(goods, 5, "Inv", {}, WindowType::GoodsNotEnoughPop);
  frames(0.6f);
  EXPECT_FALSE(seen("材料不足"));
}

TEST_F(UiItems, AHeldGiftShowsWhatIsInIt) {
  SceneObject& gift = cell(gem).object();
  gift.get<TextMsgManager>()->destroy();
  BonusnodeUIManager& rewards = gift.add<BonusnodeUIManager>();
  for (const auto& [item, count] : {std::pair{gem, 5}, {cloudCoin, 2000}, {egg, 1}})
    rewards.AddRewards(item, count);
  hold(0.3f);
  EXPECT_TRUE(seen("x2000"));
  picture("bonusnode");
  touch(TouchPhase::Ended);
  EXPECT_FALSE(seen("x2000"));

  frames(0.6f);
  hold(0.3f);
  EXPECT_TRUE(seen("x2000"));
  gift.destroy();  // its window closes under the finger
  touch(TouchPhase::Ended);
  EXPECT_TRUE(main().checkNoneWindow());
}

TEST(UiRecipe, SaysHowLongThingsTake) {
  for (const auto& [seconds, text] : std::map<int, std::string>{{0, "0"},
                                                                {5, "05"},
                                                                {45, "45"},
                                                                {90, "01:30"},
                                                                {3600, "01:00:00"},
                                                                {3661, "01:01:01"},
                                                                {86400, "1:00:00"},
                                                                {90061, "1:01:01:01"}})
    EXPECT_EQ(SkipItemUI::timeText(seconds), text);
}

TEST(UiRewards, CountsEachItemOnce) {
  protocol::TaskInfo task;
  for (const auto& [item, count] : {std::pair{14, 5}, {2, 100}, {2, 50}}) {
    task.add_rewards()->set_itemid(item);
    task.mutable_rewards()->rbegin()->set_num(count);
  }
  RewardMsgManager& rewards = Scene::root().addChild("task").add<RewardMsgManager>();
  rewards.Init(task);
  EXPECT_EQ(rewards.rewardlist.size(), 1u);
  EXPECT_EQ(rewards.rewardlist[2], 150);
}
