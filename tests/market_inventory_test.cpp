// The warehouse: what it shows, and what the player can do with it.
#include "badges/RedDotDataMgr.h"
#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/tables/building.h"
#include "engine/control.h"
#include "engine/desktopPhone.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "inventory/ItemPanel.h"
#include "server/items.h"
#include "tests/support/town.h"
#include "ui/WindowManager.h"

using testing::ElementsAre;

class Warehouse : public InTown {
 protected:
  static constexpr int coin = 2, wheat = 1001, corn = 1002, box = 8103, pack = 8201, pieces = 201020,
                       ticket = 4, coupon = 8111;
  Bag& bag = player.of<Bag>();

  void SetUp() override {
    InTown::SetUp();
    openIt();
  }
  void openIt() {
    click("仓库");
    frames(1.5f);
  }
  InventoryManager& window() { return *InventoryManager::instance; }

  static std::vector<std::string> cells() {
    std::vector<std::string> names;
    const SceneObject& list = *InventoryManager::instance->object().findDeep("content");
    for (const Ref<SceneObject>& cell : list.children())
      if (cell->active()) names.push_back(cell->find("name")->get<Text>()->text());
    return names;
  }
  ItemPanel& use(int item) {  // as if it was touched, wherever the list stands
    window().onItemClick(item, has(item));
    frames(0.5f);
    for (ItemPanel* panel : window().object().inChildren<ItemPanel>()) return *panel;
    throw std::runtime_error("nothing can be done with it");
  }
  int has(int item) { return InventoryManager::inquireAmount(item); }
};

TEST_F(Warehouse, ShowsWhatThePlayerHas) {
  picture("warehouse");
  command("item 1001 -12");
  EXPECT_THAT(cells(), testing::Not(testing::Contains("小麦")));
  click("作物");
  EXPECT_EQ(cells().front(), "玉米");
  EXPECT_THAT(cells(), testing::Not(testing::Contains("面包")));
  click("道具");
  frames();
  EXPECT_THAT(cells(), testing::IsSupersetOf({"木板", "自选材料包", "桃花碎片"}));
  picture("warehouse_others");
  command("item 1001 7");
  click("作物");
  EXPECT_EQ(cells().back(), "小麦");
  EXPECT_TRUE(seen("x7"));
  EXPECT_FALSE(seen("这里还没有东西"));
  for (int crop = 1001; crop < 2000; ++crop)
    if (has(crop)) command(str("item ", crop, " -", has(crop)));
  EXPECT_TRUE(seen("这里还没有东西"));
}

TEST_F(Warehouse, SellsSome) {
  const double coins = bag.count(coin);
  const int gain = 5 * sellingPrice(wheat);
  click("小麦");
  frames(0.5f);
  EXPECT_TRUE(seen("x6"));  // half of them
  picture("warehouse_sell");
  click("less");
  EXPECT_TRUE(seen("x5"));
  click("act");
  click("act");
  EXPECT_TRUE(until([&] { return bool(seen(str("+", gain))); }, 3)) << "the coins fly to the bar";
  frames(1);
  EXPECT_EQ(bag.count(wheat), 7);
  EXPECT_EQ(bag.count(coin), coins + gain);
  EXPECT_FALSE(seen("less"));
  EXPECT_EQ(InventoryManager::sellOperateId, -1);
  EXPECT_TRUE(seen("x7"));
  click("招募券");
  frames(0.5f);
  EXPECT_TRUE(seen("该物品不能出售"));
}

// The panel is closed before the server answers.
TEST_F(Warehouse, ShowsWhatIsLeftHoweverLateTheServerIs) {
  server.setDelay(2);
  click("小麦");
  frames(0.5f);
  click("act");
  click(seen("less")->parent()->parent()->findDeep("close"));
  frames(0.5f);
  EXPECT_TRUE(seen("x12"));
  frames(4);
  EXPECT_EQ(bag.count(wheat), 6);
  EXPECT_TRUE(seen("x6"));
  EXPECT_EQ(InventoryManager::sellOperateId, -1);
}

TEST_F(Warehouse, WhoSellsTheNextThingIsNotDisturbedByTheAnswerForTheLast) {
  server.setDelay(1.5);
  click("小麦");
  frames(0.5f);
  click("act");
  click(seen("less")->parent()->parent()->findDeep("close"));
  frames(0.4f);
  click("玉米");
  const std::string gain = str("+", 6 * sellingPrice(corn));
  ASSERT_TRUE(until([&] { return has(wheat) == 6; }));
  EXPECT_TRUE(seen("less"));
  click("act");
  EXPECT_TRUE(until([&] { return bool(seen(gain)); }, 5)) << "the coins fly to the bar";
  frames(1);
  EXPECT_FALSE(seen("less"));
}

TEST_F(Warehouse, LetsThePlayerChooseHowMany) {
  ItemPanel& panel = use(box);
  const auto usable = [&](const char* name) {
    return panel.object().findDeep(name)->get<Control>()->usable();
  };
  const struct {
    int step, chosen;
    bool fewer, more;
  } steps[] = {{0, 1, true, true}, {-1, 0, false, true}, {-1, 0, false, true}, {20, 12, true, false}};
  for (const auto& [step, chosen, fewer, more] : steps) {
    panel.updateSellNum(step);
    EXPECT_EQ(panel.exchangeNum, chosen);
    EXPECT_EQ(usable("less"), fewer);
    EXPECT_EQ(usable("act"), fewer);
    EXPECT_EQ(usable("more"), more);
  }
  click("bar");  // in the middle
  EXPECT_EQ(panel.exchangeNum, 6);
  EXPECT_TRUE(seen("6/12"));

  command("item 8103 -12");
  use(box);
  EXPECT_TRUE(seen("0/0"));
  for (const char* control : {"less", "more", "act", "bar"}) EXPECT_FALSE(usable(control)) << control;
}

TEST_F(Warehouse, SaysWhenThingsExpire) {
  const std::pair<int, std::string> times[] = {{90000, "1 天"}, {5000, "1小时"}, {90, "1分"}};
  for (const auto& [seconds, text] : times) {
    command(str("item 8103 ", -int(bag.count(box))));
    command(str("item 8103 2 ", seconds));
    use(box);
    EXPECT_TRUE(seen(text)) << text;
  }
  command(str("item 8103 ", -int(bag.count(box))));
  command("item 8103 2 59");
  use(box);
  bool counts = false;
  for (int left = 50; left <= 59; ++left) counts |= bool(seen(str(left, "秒")));
  EXPECT_TRUE(counts);
}

TEST_F(Warehouse, OpensBoxesAndPacks) {
  use(box);
  picture("warehouse_use");
  click("act");
  frames(1);
  EXPECT_EQ(bag.count(box), 11);
  double materials = 0;
  for (int id = 5001; id <= 5006; ++id) materials += bag.count(id);
  EXPECT_EQ(materials, 6 * 12 + 1);
  MainButtonUi::_instance->CloseWindow(WindowType::BonusTip, nullptr);
  frames(1);

  const double bricks = bag.count(5002);
  use(pack);
  picture("warehouse_choice");
  click("砖块");
  click("more");
  click("act");
  frames(1);
  EXPECT_EQ(bag.count(pack), 10);
  EXPECT_EQ(bag.count(5002), bricks + 2);
}

TEST_F(Warehouse, ExchangesPiecesAsOftenAsTheServerAllows) {
  command("item 201020 23");  // 35, and 10 make one ticket
  ItemPanel& panel = use(pieces);
  picture("warehouse_exchange");
  EXPECT_EQ(panel.totalNum, 2) << "twice a day";
  panel.updateSellNum(5);
  click("act");
  frames(1);
  EXPECT_EQ(bag.count(pieces), 15);
  EXPECT_EQ(bag.count(ticket), 14);
  EXPECT_FALSE(panel.object().active());
  use(pieces);
  EXPECT_TRUE(seen("0/2"));
  EXPECT_EQ(panel.totalNum, 0) << "not today";
  EXPECT_FALSE(panel.object().findDeep("act")->get<Control>()->usable());
}

TEST_F(Warehouse, CouponsGoToTheMakersShop) {
  std::vector<std::string> phone;
  DesktopPhone::chooseBy([&](const std::string& question, const Phone::Texts&) {
    phone.push_back(question);
    return 0;
  });
  Tarn::UserData::AccountToken = account.token = "token";
  Tarn::UserData::AccountId = account.id;
  use(coupon);
  click("act");
  EXPECT_TRUE(until([] { return Tarn::UserData::MiniShopTag; }, 5)) << "the player has signed in there";
  EXPECT_EQ(bag.count(coupon), 12);
  click("act");
  frames(1);
  EXPECT_EQ(bag.count(coupon), 11);
  EXPECT_THAT(phone, ElementsAre("你已经登录栖禾云商。", "这里是栖禾云商。"));
}

TEST_F(Warehouse, GrowsForItsMaterials) {
  EXPECT_FALSE(RedDotDataMgr::Main_Invetroy_isUnEnought);
  click("升级");
  frames(0.5f);
  EXPECT_TRUE(seen("仓库升级"));
  const int next = UBuildingManager::building(Tarn::CommonVariable::InventoryBuildingId)->ModelLevel + 1;
  const int room =
      BuildingLevelJsonData::getItemData(tableKey(BuildingType::cangku * 100 + 1, next))->F_capacity;
  EXPECT_TRUE(seen(str("容量 ", Tarn::UserData::itemBagNum, " → ", room)));
  picture("warehouse_upgrade");
  click("confirm");
  frames(1);
  EXPECT_EQ(Tarn::UserData::itemBagNum, room);
  EXPECT_TRUE(RedDotDataMgr::Main_Invetroy_isUnEnought) << "the next level takes more";
  click("太棒了");
  frames(1);
  click("升级");
  frames(0.5f);
  click("confirm");
  frames(1);
  EXPECT_TRUE(seen("材料不足"));
  picture("warehouse_missing");
}

TEST_F(Warehouse, LightsTheBadgeOfTheNextPlot) {
  using Data = RedDotDataMgr;
  command("item 5011 -12");
  EXPECT_FALSE(Data::Main_UnLockDiKuai_isUnEnought) << "the first plots take coins alone";
  command("item 2 -20000");
  EXPECT_TRUE(Data::Main_UnLockDiKuai_isUnEnought);
  command("item 2 60");
  EXPECT_FALSE(Data::Main_UnLockDiKuai_isUnEnought);
  for (const int thing : {2, 5011, 5012, 5013}) command(str("item ", thing, " 999999"));
  Tarn::UserData::level = 60;
  const int plots = int(BuildingUnlockJsonData::buildingUnlockNumDic.at("601").size());
  const auto open = [&](int plot) {
    UBuildingManager::deleteDic[-plot] = BuildingType::weijiesuodikuai;
    window().checkPriceInfo();
  };
  for (int plot = 1; plot < plots; ++plot) open(plot);
  EXPECT_FALSE(Data::Main_UnLockDiKuai_isUnEnought) << "one is left";
  open(plots);
  EXPECT_TRUE(Data::Main_UnLockDiKuai_isUnEnought) << "there is no further one";
}

TEST_F(Warehouse, BorrowsTheAmountsWhileItIsOpen) {
  const Ref<SceneObject> amounts = seen("goldNode")->parent();
  EXPECT_EQ(amounts->parent(), &window().object());
  click("close");
  frames(1);
  EXPECT_NE(amounts->parent(), &window().object());
  EXPECT_TRUE(seen("goldNode"));
  EXPECT_FALSE(MainButtonUi::_instance->uiusing);
}
