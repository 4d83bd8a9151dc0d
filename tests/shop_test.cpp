// The town's shop and the talent market: what is sold, and what the player can do there.
#include "core/tables/shop.h"

#include "badges/RedDotDataMgr.h"
#include "core/PlayerPrefsOverride.h"
#include "core/tables/item.h"
#include "engine/desktopPhone.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "server/items.h"
#include "shop/HeroShopManager.h"
#include "shop/ShopManager.h"
#include "tests/support/town.h"

class Shops : public InTown {
 protected:
  static constexpr int jewel = 1, coin = 2, cloudCoin = 10002;
  Bag& bag = player.of<Bag>();

  void visit(int type) {
    const Ref<UBuilding> building = UBuildingManager::buildingforTypeDic.at(type);
    goTo(building);
    tap(*building);
    frames(1.5f);
  }
  static SceneObject& place(int index) {
    return ShopManager::instance->object().findDeep("listContent")->child(index);
  }
  static std::string text(SceneObject& in, const char* name) {
    return in.findDeep(name)->get<Text>()->text();
  }
  static std::vector<std::string> names() {
    std::vector<std::string> names;
    for (int i = 0; place(i).active() && !place(i).findDeep("LockBoard")->active(); ++i)
      names.push_back(text(place(i), "textName"));
    return names;
  }
  // Goods of the test's choice, as the server would offer them.
  void offer(std::initializer_list<int> goods, int cost = 1, int reward = 1, int building = 0) {
    protocol::ShopGoodsRes list;
    list.set_buildingid(building ? building : Tarn::CommonVariable::ShopBuildingId);
    for (const int id : goods) {
      auto& info = *list.add_infos();
      info.set_goodsid(id);
      info.set_state(1);
    }
    list.set_nextrefreshtime((Net::Connection::now() + 3725) * 1000);
    list.set_rediocost(cost);
    list.set_redioreward(reward);
    list.set_maxrefreshnum(5);
    list.set_refreshnum(2);
    list.set_vipmaxrefreshnum(2);
    list.set_viprefreshnum(1);
    push(list);
  }
};

TEST_F(Shops, NewGoodsLightTheBadgeUntilThePlayerHasLooked) {
  using Data = RedDotDataMgr;
  visit(BuildingType::shangdian);
  MainButtonUi::_instance->closeShop();
  frames(1);
  EXPECT_TRUE(Data::Main_Shop_isRead);
  server.setAhead(2 * 3600);
  ASSERT_TRUE(until([] { return !Data::Main_Shop_isRead; }, 15));
  visit(BuildingType::shangdian);
  EXPECT_TRUE(Data::Main_Shop_isRead);
}

TEST_F(Shops, SellsWhatIsShown) {
  visit(BuildingType::shangdian);
  ASSERT_EQ(names().size(), 6u) << "as many as its level has room for";
  picture("shop");
  SceneObject& first = place(0);
  const std::string name = text(first, "textName");
  const auto before = bag.items;
  click(first.findDeep("btnBuy"));
  frames(0.2f);
  picture("shop_bought");
  frames(1);
  EXPECT_EQ(text(first, "textPrice"), "已售出");
  EXPECT_FALSE(first.findDeep("btnBuy")->active());
  int gained = 0, paid = 0;
  for (const auto& [id, held] : bag.items) {
    const auto had = before.find(id);
    const double change = held.num - (had == before.end() ? 0 : had->second.num);
    if (change > 0 && ItemJsonData::getItemData(id)->F_name == name) ++gained;
    if (change < 0) ++paid;
  }
  EXPECT_EQ(gained, 1);
  EXPECT_EQ(paid, 1);
}

TEST_F(Shops, SaysWhatIsMissing) {
  visit(BuildingType::shangdian);
  offer({21, 1});
  command(str("item 2 ", -int(bag.count(coin))));
  click(place(1).findDeep("btnBuy"));
  EXPECT_TRUE(seen("金币不足"));
  picture("shop_missing");
  // Somebody else was quicker: the shelf of the server has other goods, and bait always comes first.
  click(place(0).findDeep("btnBuy"));
  frames(0.5f);
  EXPECT_TRUE(wasTold("商品已售出"));
  EXPECT_EQ(bag.count(jewel), 300);
}

TEST_F(Shops, ShowsOffersOfTheDay) {
  visit(BuildingType::shangdian);
  offer({1, 21}, 2, 3);
  EXPECT_EQ(names().size(), 2u);
  EXPECT_EQ(text(place(0), "textPrice"), "800");
  EXPECT_EQ(text(place(1), "textNum"), "x9");
  EXPECT_TRUE(seen("今日剩余刷新:3<color=#25C088> + 1</color>"));
  EXPECT_THAT(text(ShopManager::instance->object(), "timeText"), testing::MatchesRegex("01:02:0[45]"));
}

TEST_F(Shops, ChangesItsGoodsForAPrice) {
  visit(BuildingType::shangdian);
  const auto before = names();
  const double held = bag.count(cloudCoin) + bag.count(jewel);
  click("refreshBtn");
  click("refreshBtn");
  frames(1);
  EXPECT_NE(names(), before);
  EXPECT_TRUE(seen("今日剩余刷新:4")) << "the second press comes too soon";
  EXPECT_LT(bag.count(cloudCoin) + bag.count(jewel), held);
  for (int i = 0; i < 4; ++i) {
    click("refreshBtn");
    frames(1.5f);
  }
  EXPECT_FALSE(seen("refreshBtn"));
}

TEST_F(Shops, SellsNothingThatIsBeingChanged) {
  visit(BuildingType::shangdian);
  server.setDelay(1.5);
  click("refreshBtn");
  frames(0.5f);
  click(place(2).findDeep("btnBuy"));
  picture("shop_changing");
  frames(4);
  EXPECT_FALSE(wasTold("商品已售出"));
  click(place(2).findDeep("btnBuy"));
  EXPECT_TRUE(until([] { return place(2).findDeep("soldOut")->active(); }, 5));
}

TEST_F(Shops, GetsOneMorePlace) {
  visit(BuildingType::shangdian);
  click(place(6).findDeep("btnBuy"));
  frames(0.5f);
  picture("shop_unlock");
  EXPECT_TRUE(seen("是否解锁新栏位？\n需要5宝石"));
  click("确定");
  frames(1);
  EXPECT_EQ(names().size(), 7u);
  EXPECT_EQ(bag.count(jewel), 295);
  EXPECT_TRUE(place(7).findDeep("LockBoard")->active());
}

// The place has come, and its offer stands there until the goods have come, too.
TEST_F(Shops, SellsNoPlaceForThePriceOfAnother) {
  visit(BuildingType::shangdian);
  server.setDelay(1.5);
  for (int tap = 0; tap < 2; ++tap, frames(1.8f)) {
    click(place(6).findDeep("btnBuy"));
    frames(0.5f);
    if (seen("确定")) click("确定");
  }
  frames(4);
  EXPECT_EQ(names().size(), 7u);
}

TEST_F(Shops, PointsAreSoldToWhoHasSignedIn) {
  constexpr int points = 33;
  visit(BuildingType::shangdian);
  offer({points});
  Tarn::UserData::AccountToken = account.token = "token";
  Tarn::UserData::AccountId = account.id;
  DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });
  click(place(0).findDeep("btnBuy"));
  EXPECT_TRUE(until([] { return Tarn::UserData::MiniShopTag; }, 5)) << "led to the makers' shop";
  EXPECT_FALSE(seen("商品已售出")) << "nothing was asked of the server";
  click(place(0).findDeep("btnBuy"));
  frames(0.5f);
  EXPECT_TRUE(seen("商品已售出"));
}

// They change by themselves, just as the finger comes down.
TEST_F(Shops, NobodyHiresWhoHasJustTakenTheOthersPlace) {
  command("item 1 1000");
  visit(BuildingType::rencaishichang);
  SceneObject& hero = *HeroShopManager::instance->object().findDeep("heroItem");
  const std::string before = text(hero, "itemName");
  const double jewels = bag.count(jewel);
  for (int hours = 1; text(hero, "itemName") == before; ++hours) {
    ASSERT_LT(hours, 200);
    server.setAhead(hours * 3600);
    until([&] { return text(hero, "itemName") != before; }, 4);
  }
  tapOn(middleOf(*hero.findDeep("btnBuy")), 1);
  frames(1);
  EXPECT_EQ(bag.count(jewel), jewels);
  click(hero.findDeep("btnBuy"));
  frames(1);
  EXPECT_LT(bag.count(jewel), jewels);
}

TEST_F(Shops, TheTalentMarketHasItsOwnGoods) {
  command("item 1 1000");
  visit(BuildingType::rencaishichang);
  picture("talents");
  SceneObject& window = HeroShopManager::instance->object();
  SceneObject &hero = *window.findDeep("heroItem"), &row = *window.findDeep("itemContent");
  const auto item = std::ranges::find_if(ItemJsonData::dataDic, [&](const auto& one) {
    return one.second->F_type == 21 && one.second->F_name == text(hero, "itemName");
  });
  ASSERT_NE(item, ItemJsonData::dataDic.end());
  const std::string mark = str("hero", item->second->F_parameter);
  PlayerPrefsOverride::DeleteKey(mark);
  const double jewels = bag.count(jewel), coins = bag.count(cloudCoin);
  click(hero.findDeep("btnBuy"));
  click(row.child(5).findDeep("btnBuy"));
  frames(0.3f);
  picture("talents_bought");
  frames(1);
  EXPECT_LT(bag.count(jewel), jewels);
  EXPECT_LT(bag.count(cloudCoin), coins);
  EXPECT_TRUE(PlayerPrefsOverride::HasKey(mark));
  for (SceneObject* sold : {&hero, &row.child(5)}) {
    EXPECT_TRUE(sold->findDeep("sold")->active());
    EXPECT_FALSE(sold->findDeep("btnBuy")->active());
  }
  EXPECT_TRUE(row.child(0).findDeep("btnBuy")->active());
  click("close");
  frames(1);
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
  EXPECT_FALSE(seen("commeNode"));
}

TEST_F(Shops, MoreJewelsAreBoughtInBetween) {
  visit(BuildingType::rencaishichang);
  const float away = seen("btnMail")->worldPosition().y;  // the main screen makes room
  click("addJewel");
  frames(1.5f);
  ASSERT_TRUE(seen("30元"));
  EXPECT_FALSE(seen("addJewel"));
  click("close");
  frames(1);
  EXPECT_FALSE(seen("30元"));
  EXPECT_TRUE(seen("addJewel"));
  EXPECT_TRUE(seen("commeNode")) << "the amounts are back in the market";
  EXPECT_EQ(seen("btnMail")->worldPosition().y, away);
  picture("talents_again");
  click("close");
  frames(1);
  EXPECT_TRUE(seen("addJewel"));
  EXPECT_FALSE(seen("commeNode"));
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());

  // Both are pushed away at once while the recharge window has the amounts.
  visit(BuildingType::rencaishichang);
  click("addJewel");
  frames(1.5f);
  MainButtonUi::_instance->CloseAllWnd();
  frames(1);
  EXPECT_TRUE(seen("addJewel"));
  EXPECT_FALSE(seen("commeNode"));
}
