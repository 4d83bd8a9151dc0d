// What the player holds, as the server tells it.
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "task/Achievement.h"
#include "tests/support/town.h"
#include "toast/ToastManager.h"

class MarketItems : public InTown {
 protected:
  static constexpr int coin = 2, wheat = 1001;

  void hold(const std::vector<std::pair<int, double>>& items, int expiry = 0) {
    protocol::ItemChangeRes change;
    for (const auto& [id, num] : items) {
      protocol::ItemInfo& item = *change.add_items();
      item.set_itemid(id);
      item.set_num(num);
      item.set_exprietime(expiry);
    }
    push(change);
  }
  static int has(int item) { return InventoryManager::inquireAmount(item); }
};

TEST_F(MarketItems, FollowTheServer) {
  EXPECT_EQ(has(coin), 20000);
  hold({{wheat, 3}, {4711, 5}}, 77);
  const int room = InventoryManager::nowtotalnum;
  hold({{wheat, 10}, {4711, 5}, {coin, 3e12}, {4712, 0}}, 99);
  EXPECT_EQ(has(wheat), 10);
  EXPECT_EQ(InventoryManager::nowtotalnum, room + 7) << "money takes no room";
  EXPECT_EQ(has(coin), INT32_MAX) << "a large balance stays one";
  EXPECT_EQ(InventoryManager::itemLimitTime.at(4711), 77) << "what is held keeps its end";
  EXPECT_FALSE(InventoryManager::itemDic.contains(4712));
  hold({{wheat, 0}});
  EXPECT_FALSE(InventoryManager::itemDic.contains(wheat));
}

TEST_F(MarketItems, AreShownOneAfterTheOther) {
  const auto show = [&](int type, double coins) {
    protocol::ItemShowRes shown;
    shown.set_showtype(type);
    protocol::ItemInfo& item = *shown.add_items();
    item.set_itemid(coin);
    item.set_num(coins);
    push(shown);
  };
  constexpr int reward = 1, levelUp = 3, gain = 4;
  show(gain, 1'500'000);
  EXPECT_TRUE(seen("金币 +1500000"));

  ToastManager::Instance->showAchievement(Achievement::AchieveTask, "", "丰收", nullptr);
  show(levelUp, 1);
  show(levelUp, 200);
  show(reward, 7);
  EXPECT_TRUE(seen("丰收")) << "the player has not read it yet";
  EXPECT_FALSE(seen("获得奖励"));
  click("太棒了");
  EXPECT_TRUE(until([] { return bool(seen("x7")); }, 1));
  EXPECT_FALSE(seen("x200"));
  click("收下");
  EXPECT_TRUE(until([] { return bool(seen("x200")); }, 2)) << "the later one of the two";
  EXPECT_FALSE(seen("获得奖励"));
  EXPECT_FALSE(InventoryManager::CurryLevelUp || InventoryManager::CurryBonus);
  click("太棒了");
  EXPECT_FALSE(seen("x200"));
}

// Two that come at once are read one after the other.
TEST_F(MarketItems, AreNotPushedAwayByTheNext) {
  for (const double coins : {5, 8}) {
    protocol::ItemShowRes shown;
    shown.set_showtype(1);
    protocol::ItemInfo& item = *shown.add_items();
    item.set_itemid(coin);
    item.set_num(coins);
    server.game().push(player, shown);
  }
  EXPECT_TRUE(until([] { return bool(seen("x5")); }, 2));
  EXPECT_FALSE(seen("x8"));
  frames(0.5f);
  click("收下");
  EXPECT_TRUE(until([] { return bool(seen("x8")); }, 2));
}

TEST_F(MarketItems, TwentyRecyclingVouchersBecomeCoins) {
  constexpr int voucher = 5, cloudCoin = 10002;
  const int coins = has(cloudCoin);
  command(str("item 5 ", 19 - has(voucher)));
  EXPECT_EQ(has(voucher), 19);
  command("item 5 22");
  EXPECT_EQ(has(voucher), 1);
  EXPECT_EQ(has(cloudCoin), coins + 20);
}

// The town shows itself when seven parts are there. Each counts once, however often it is told.
TEST_F(MarketItems, CountOnceForTheTownToAppear) {
  InventoryManager::Clear();
  Tarn::CommonVariable::resetOver();
  hold({{wheat, 1}});
  hold({{wheat, 2}});
  EXPECT_EQ(Tarn::CommonVariable::initleft, 6);
}
