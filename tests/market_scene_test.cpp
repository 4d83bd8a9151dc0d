// The farm market's hall: its furniture, what the player builds and sells there, the cash desk and the
// records.
#include <cmath>

#include "core/LoadExcelData.h"
#include "core/tables/market.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "market/MarketBuildMenu.h"
#include "market/MarketConfig.h"
#include "market/MarketFurniture.h"
#include "market/MarketFurnitureButton.h"
#include "market/MarketFurniturePopInfo.h"
#include "market/MarketJarManager.h"
#include "market/MarketLogsManager.h"
#include "market/MarketScene.h"
#include "market/MarketSceneUI.h"
#include "server/items.h"
#include "server/market.h"
#include "tests/support/town.h"

class MarketHall : public InTown {
 protected:
  static constexpr int coin = 2, wheat = 1001, desk = 1, shelf = 2001;
  Bag& bag = player.of<Bag>();

  void visit() {
    const Ref<UBuilding> market = UBuildingManager::buildingforTypeDic.at(BuildingType::nongmaoshichang);
    goTo(market);
    tap(*market);
    ASSERT_TRUE(until([] { return MarketScene::instance && seen("furniture"); }, 10));
    frames(1);
  }
  static SceneObject& part(const char* name) { return *MarketScene::instance->object().findDeep(name); }
  static std::string text(const char* name) { return part(name).get<Text>()->text(); }
  static SceneObject& menu() { return *MarketSceneUI::instance->buildMenu->object().findDeep("content"); }
  static MarketFurniture& piece(int id) { return *MarketScene::Furnitures().at(id); }
  static std::string look(int id) { return piece(id).object().get<Image>()->sprite->name; }

  Counter& counter(int id) {
    Reply unheard(server);
    return serveCustomers(player, unheard)[id];
  }
  void stock(int id, int num, float seconds) {
    counter(id) = {wheat, num, 10, server.millis() + int64_t(seconds * 1000)};
    MarketScene::instance->UpdataFurnitureInfo(id);
    frames(0.3f);
  }
};

TEST_F(MarketHall, StandsAsTheServerTells) {
  const Ref<SceneObject> amounts = seen("goldNode")->parent();
  const Ref<SceneObject> place = amounts->parent();
  visit();
  EXPECT_EQ(amounts->parent(), &MarketScene::instance->object());
  picture("hall");
  const SceneObject& furniture = *piece(desk).object().parent();
  std::vector<float> depths;
  for (int i = 1; i < furniture.childCount(); ++i)
    if (const auto one = furniture.child(i).get<MarketFurniture>()) depths.push_back(one->Index());
  EXPECT_GT(depths.size(), 4u);
  EXPECT_TRUE(std::ranges::is_sorted(depths));
  EXPECT_EQ(piece(9001).object().siblingIndex(), 1) << "a rug lies under everything";
  click("close");
  frames(1);
  EXPECT_FALSE(seen("furniture"));
  EXPECT_EQ(amounts->parent(), place);
  EXPECT_FALSE(MainButtonUi::_instance->uiusing);
}

TEST(MarketFloor, IsMeasuredInCells) {
  const struct {
    int x, y, width, height;
    Vec2 place;
    float depth;
  } cases[] = {{1, 1, 1, 1, {-645, 21}, 249.95f},
               {3, 2, 2, 1, {-495, -29}, 749.85f},
               {1, 4, 1, 1, {-495, 96}, -125.125f},
               {4, 1, 1, 1, {-495, -54}, 624.875f}};
  for (const auto& [x, y, width, height, place, depth] : cases) {
    Vec3 center;
    EXPECT_EQ(MarketConfig::GetLocalPosition(x, y, width, height, center), place);
    EXPECT_NEAR(center.z, depth, 0.001f);
  }
}

TEST_F(MarketHall, GetsNewCounters) {
  visit();
  click("build");
  frames(0.3f);
  picture("hall_build");
  std::vector<const MarketFurnitureButton*> offers;
  for (const auto* one : menu().inChildren<MarketFurnitureButton>()) offers.push_back(one);
  ASSERT_EQ(offers.size(), FurnitureJsonData::counterList.size());
  EXPECT_TRUE(std::ranges::is_sorted(
      offers, {}, [](const auto* one) { return std::pair(!one->CanBuild(), one->UnlockLevel()); }));
  EXPECT_TRUE(seen("14级解锁"));
  EXPECT_TRUE(seen("1/3")) << "crops: one stands, the level allows three";

  const int group = offers[0]->GroupId();
  const auto row = FurnitureJsonData::getItemList(group)[0];
  const double coins = bag.count(coin);
  click(menu().child(0));
  frames(0.5f);
  EXPECT_EQ(bag.count(coin), coins - row->costDic.at(coin));
  ASSERT_TRUE(MarketScene::Furnitures().contains(row->id));
  EXPECT_EQ(piece(row->id).Coord(), (Cell{row->coordinate_x, row->coordinate_y}));
  EXPECT_FALSE(seen("14级解锁"));
  picture("hall_built");
}

// The player has closed the menu and looks at something else when the counter comes.
TEST_F(MarketHall, ANewCounterBringsNothingOverWhatIsRead) {
  visit();
  click("build");
  frames(0.3f);
  server.setDelay(1.5);
  click(menu().child(0));
  MarketSceneUI::instance->buildMenu->Hide();
  MarketSceneUI::instance->OpenMarketLogs();
  frames(3);
  EXPECT_FALSE(seen("build"));
}

// What is offered is what will be built: its price, too, when the level after it is still to come.
TEST_F(MarketHall, OffersTheNextCounterOfAKind) {
  visit();
  constexpr int crops = 2;
  const struct {
    int level;
    std::vector<int> built;
    bool canBuild, locked;
    int next;
    Cell num;
  } cases[] = {{5, {2001}, true, true, 2002, {2, 1}},
               {5, {2001, 2002}, false, true, 2003, {2, 2}},
               {13, {2001, 2002, 2003, 2004}, false, false, 0, {4, 4}},
               {0, {}, false, true, 2001, {0, 0}}};
  MarketBuildMenu& menu = *MarketSceneUI::instance->buildMenu;
  const Ref<MarketFurniture> something = piece(desk);
  const int level = Tarn::UserData::level;
  const auto all = MarketScene::furnitureDic;
  for (const auto& one : cases) {
    SCOPED_TRACE(one.next);
    Tarn::UserData::level = one.level;
    MarketScene::furnitureDic.clear();
    for (const int id : one.built) MarketScene::furnitureDic[id] = something;
    bool locked = false;
    MarketBuildMenu::Row next;
    Cell num;
    EXPECT_EQ(menu.getFurnitureBuildState(crops, locked, next, num), one.canBuild);
    EXPECT_EQ(locked, one.locked);
    EXPECT_EQ(next ? next->id : 0, one.next);
    EXPECT_EQ(num, one.num);
  }
  Tarn::UserData::level = level;
  MarketScene::furnitureDic = all;
}

TEST_F(MarketHall, ShowsWhatACounterSells) {
  visit();
  EXPECT_EQ(look(shelf), "crop_empty");
  EXPECT_TRUE(piece(shelf).object().findDeep("Icon")->activeInScene()) << "it asks for goods";
  stock(shelf, 3, 60);
  EXPECT_EQ(look(shelf), "crop_full");
  EXPECT_FALSE(piece(shelf).object().findDeep("Icon")->activeInScene());
  click(piece(shelf).object());
  frames(0.3f);
  EXPECT_TRUE(seen("小麦"));
  EXPECT_TRUE(seen("3/10"));
  EXPECT_NEAR(MarketSceneUI::instance->popInfo->object().findDeep("fill")->get<Image>()->fillAmount, 0.3f,
              0.001f);
  picture("hall_goods");
  stock(shelf, 2, 60);
  EXPECT_TRUE(seen("2/10"));
  const double held = bag.count(wheat);
  click("下架");
  frames(0.3f);
  EXPECT_EQ(bag.count(wheat), held + 2);
  EXPECT_EQ(look(shelf), "crop_empty");
  EXPECT_TRUE(seen("下架成功"));
}

TEST_F(MarketHall, TheCashDeskIsEmptiedByHand) {
  visit();
  click(piece(desk).object());
  frames(0.5f);
  click("收取");
  frames(0.3f);
  EXPECT_TRUE(seen("收银台暂无收入"));
  stock(shelf, 5, 1);
  EXPECT_TRUE(until([] { return MarketSceneUI::instance->ShouYinTaiGetNum > 0; }, 30));
  frames(0.5f);
  const std::string waiting = text("nowNum");
  EXPECT_NE(waiting, "0");
  picture("hall_desk");
  click("收取");
  frames(1);
  EXPECT_EQ(text("nowNum"), "0");
  const double got = std::stod(waiting);
  EXPECT_NEAR(std::stod(text("GemText")), got < 1 ? got : std::floor(got), 0.001);

  command("item 41 2");
  click("积分卡");
  frames(0.3f);
  picture("hall_cards");
  const std::string limit = text("scoreLimitTip");
  click(part("use"));
  frames(0.8f);
  EXPECT_TRUE(seen("1"));
  EXPECT_NE(text("scoreLimitTip"), limit);
}

// The day has brought all that it may, so nobody would have come before tomorrow.
TEST_F(MarketHall, ShowsThatACardLetsItsCountersSellOn) {
  constexpr float aDay = 86400;
  visit();
  command("item 41 1");
  stock(shelf, 10, aDay);
  click(piece(desk).object());
  click("积分卡");
  frames(0.3f);
  click(part("use"));
  EXPECT_TRUE(until([] { return piece(shelf).Info()->sellitemnum() < 10; }, 60));
}

TEST_F(MarketHall, WritesNumbersAsPlayersReadThem) {
  visit();
  MarketJarManager& jar = *MarketSceneUI::instance->marketJar;
  const struct {
    double use;
    const char* text;
  } limits[] = {
      {12.5, "12.50/100"}, {0.009, "0/100"}, {0.01, "0.01/100"}, {0.29, "0.29/100"}, {3, "3.00/100"}};
  for (const auto& [use, text_] : limits) {
    const auto score = std::make_shared<protocol::MarketScoreRes>();
    score->set_scorelimituse(use);
    score->set_scorelimitmax(100);
    jar.Init(score);
    EXPECT_EQ(text("scoreLimitTip"), text_);
  }

  const struct {
    int64_t left;
    const char* text;
  } periods[] = {{90000, "1天"}, {86399, "23小时"}, {3599, "59分钟"}, {59, "59秒"}, {0, "---"}};
  for (const auto& [left, text_] : periods) {
    MarketSceneUI::instance->refreshTime = (Net::Connection::now() + left) * 1000;
    MarketSceneUI::instance->UpdateLimitTime();
    EXPECT_EQ(text("timeText"), text_);
  }
}

TEST_F(MarketHall, RemembersItsSales) {
  visit();
  constexpr int yearsAhead = -400'000'000;  // by a clock that is wrong; after 2038 the date is below 0
  const struct {
    int ago;
    const char* text;
  } sales[] = {{yearsAhead, "1分钟前"},
               {150, "2分钟前"},
               {3660, "1小时1分前"},
               {7200, "2小时0分前"},
               {200000, "2天前"}};
  click("logs");
  frames(0.5f);
  EXPECT_TRUE(seen("还没有卖出商品"));
  const auto record = std::make_shared<protocol::MarketSellRecordRes>();
  for (const auto& [ago, text_] : sales) {
    protocol::MarketSellItem& sale = *record->add_marketsellitem();
    sale.set_sellitemid(wheat);
    sale.set_sellitemnum(3);
    sale.set_sellitemscore(1234567.5);
    sale.set_selldate(int(Net::Connection::now() - ago));
  }
  record->set_count(5);
  record->set_sum(20);
  MarketSceneUI::instance->marketLogs->init(record);
  frames(0.1f);
  for (const auto& [ago, text_] : sales) EXPECT_TRUE(seen(text_)) << text_;
  EXPECT_TRUE(seen("1234567.5"));
  EXPECT_FALSE(seen("还没有卖出商品"));
  picture("hall_logs");
  record->mutable_marketsellitem()->DeleteSubrange(1, 4);
  MarketSceneUI::instance->marketLogs->init(record);
  EXPECT_FALSE(seen("2分钟前"));
  click(seen("销售记录")->parent()->parent()->find("close"));
  frames(0.6f);
  EXPECT_TRUE(seen("build"));
}

// The next lesson begins in the town.
TEST_F(MarketHall, IsLeftWhenALevelComes) {
  const Ref<SceneObject> amounts = seen("goldNode")->parent();
  const Ref<SceneObject> place = amounts->parent();
  visit();
  command(str("level ", Tarn::UserData::level + 1));
  EXPECT_FALSE(MarketScene::instance->object().active());
  EXPECT_EQ(amounts->parent(), place);
}
