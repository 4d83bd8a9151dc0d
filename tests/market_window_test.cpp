// The window in which the player decides what a counter of the market sells, and the list of all prices.
#include "engine/image.h"
#include "engine/lineRenderer.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "game/Market.pb.h"
#include "market/MarketButton.h"
#include "market/MarketGood.h"
#include "market/MarketItem.h"
#include "market/MarketManager.h"
#include "market/MarketScene.h"
#include "server/items.h"
#include "server/market.h"
#include "tests/support/town.h"

class MarketWindow : public InTown {
 protected:
  static constexpr int wheat = 1001, corn = 1002, crops = 2001;
  Bag& bag = player.of<Bag>();

  void enterHall() {
    const Ref<UBuilding> market = UBuildingManager::building(Tarn::CommonVariable::MarketBuildingId);
    ASSERT_TRUE(market);
    goTo(market);
    tap(*market);
    ASSERT_TRUE(until([] { return MarketScene::instance && MarketScene::instance->object().active(); }, 5));
    frames(1);
  }
  void openCounter(int id = crops) {
    enterHall();
    click((*MarketScene::Furnitures().get(id))->object());
    ASSERT_TRUE(until([] { return MarketWnd::instance && MarketWnd::instance->currentGood; }, 5));
    frames(1);
  }
  // By its name, or by a path from a name on: "rack/row/value".
  static SceneObject& part(const std::string& path) {
    const size_t slash = path.find('/');
    SceneObject* found = MarketWnd::instance->object().findDeep(path.substr(0, slash));
    if (found && slash != path.npos) found = found->find(path.substr(slash + 1));
    if (!found) throw std::out_of_range("there is no " + path);
    return *found;
  }
  static std::string text(const char* name) { return part(name).get<Text>()->text(); }
  static std::vector<MarketGood*> goods() { return MarketWnd::instance->object().inChildren<MarketGood>(); }
  static Ref<MarketGood> good(int item) {
    for (MarketGood* one : goods())
      if (one->GetItemID() == item) return one;
    return nullptr;
  }
};

TEST_F(MarketWindow, PutsGoodsOnACounterFillsItUpAndTakesThemBack) {
  openCounter();
  EXPECT_EQ(text("title/text"), "作物货架");
  EXPECT_EQ(MarketWnd::instance->currentGood->GetItemID(), wheat) << "what could be made first";
  picture("market_goods");
  command("item 1001 88");
  click("上架");
  frames(0.5f);
  EXPECT_TRUE(wasTold("上架成功"));
  EXPECT_EQ(bag.count(wheat), 80);
  EXPECT_EQ(text("rack/row/value"), "20/20");
  frames(3);
  picture("market_on_sale");

  ASSERT_TRUE(until([&] { return bag.count(wheat) == 80 && server.millis() && seen("补货"); }, 5));
  frames(60);  // somebody buys
  click("补货");
  frames(0.5f);
  EXPECT_TRUE(wasTold("补货成功"));
  EXPECT_LT(bag.count(wheat), 80);
  const double left = bag.count(wheat);
  click("下架");
  frames(0.5f);
  EXPECT_GT(bag.count(wheat), left + 15);
  picture("market_taken_back");
}

// The last of it is sold while he looks at it.
TEST_F(MarketWindow, GoesOnWhenNothingIsLeftToBeTakenBack) {
  openCounter();
  click("上架");
  frames(0.5f);
  Reply unheard(server);
  serveCustomers(player, unheard).at(crops) = {};
  click("下架");
  frames(0.5f);
  EXPECT_TRUE(wasTold("商品已售出"));
  EXPECT_EQ(text("rack/row/value"), "0/20");
  click(good(corn)->object());
  frames(0.5f);
  click("上架");
  frames(0.5f);
  EXPECT_EQ(text("rack/row/value"), "12/20");
}

TEST_F(MarketWindow, CountsWhatMakesWayForAnotherGood) {
  openCounter();
  for (const int item : {wheat, corn}) {
    click(good(item)->object());
    frames(0.5f);
    click("上架");
    frames(0.5f);
  }
  EXPECT_EQ(good(wheat)->object().findDeep("goodNum")->get<Text>()->text(), "库存:12");
}

TEST_F(MarketWindow, LeadsToWhereAGoodIsMade) {
  openCounter();
  constexpr int grape = 1013;
  EXPECT_TRUE(good(grape)->islock);
  command(str("item ", corn, " -12"));
  click(good(corn)->object());
  frames(0.5f);
  picture("market_none");
  click("去生产");
  frames(2);
  EXPECT_FALSE(MarketWnd::instance->object().active());
  EXPECT_FALSE(MarketScene::instance->object().active()) << "it would hide the field";
  EXPECT_TRUE(MainButtonUi::_instance->plant->active());
  picture("market_to_the_field");
}

TEST_F(MarketWindow, ShowsAPriceAndItsCurve) {
  openCounter();
  const struct {
    double base, now, most, least;
    bool changed;
    const char *change, *folds;
  } cases[] = {
      {10, 12, 15, 5, true, "20%", "1.5x 1.25x 0.75x 0.5x"},
      {10, 9.5, 15, 5, true, "-5%", "1.5x 1.25x 0.75x 0.5x"},
      {10, 10, 20, 5, false, "0%", "2x 1.5x 0.75x 0.5x"},
      {10, 10.29, 15, 5, true, "2%", "1.5x 1.25x 0.75x 0.5x"},
  };
  for (const auto& one : cases) {
    protocol::MarketItemPanelRes panel;
    panel.set_itemid(wheat);
    panel.set_pricebase(one.base);
    panel.set_pricenow(one.now);
    panel.set_pricemax(one.most);
    panel.set_pricemin(one.least);
    panel.set_pricecurrency(2);
    panel.set_numnow(3);
    for (const double price : {one.base, one.most + 5, one.least - 5, (one.base + one.most) / 2})
      panel.add_itemmoney()->set_price(price);
    push(panel);
    EXPECT_EQ(part("change").active(), one.changed) << one.now;
    EXPECT_EQ(text("percent"), one.change);
    EXPECT_EQ(str(text("max"), " ", text("big"), " ", text("small"), " ", text("min")), one.folds);
    const auto& points = part("line").get<LineRenderer>()->points;
    ASSERT_EQ(points.size(), 4u);
    const float height = points[1].y - points[0].y;
    EXPECT_FLOAT_EQ(points[2].y - points[0].y, -height) << "what lies beyond is drawn at the edge";
    EXPECT_FLOAT_EQ(points[3].y - points[0].y, height / 2);
  }
  EXPECT_FALSE(part("scoreNode").active()) << "gold has its own place";
}

// Each answer takes a while, and he doesn't wait for it.
TEST_F(MarketWindow, ShowsNothingOfAnotherGood) {
  openCounter();
  server.setDelay(1.5);
  click(good(corn)->object());
  frames(0.3f);
  EXPECT_EQ(text("now/row/value"), "") << "the price of wheat";
  EXPECT_FALSE(seen("上架"));
  ASSERT_TRUE(until([] { return bool(seen("上架")); }, 5));
  click("上架");
  click(good(wheat)->object());
  frames(5);
  EXPECT_EQ(MarketWnd::instance->currentGood, good(wheat)) << "he has gone on";
  EXPECT_EQ(text("rack/row/value"), "0/20");
}

TEST_F(MarketWindow, ShowsNothingOfAnotherCounter) {
  constexpr int second = 2002;
  openCounter();
  Reply unheard(server);
  serveCustomers(player, unheard)[second];
  server.setDelay(1.5);
  click("上架");
  MarketWnd::instance->OnClose();
  pass(0.6f);
  MainButtonUi::_instance->OpenMarketWnd(MarketWnd::currentGroupId, second);
  EXPECT_FALSE(until([] { return text("rack/row/value") == "12/20"; }, 6));
}

TEST_F(MarketWindow, AsksForNewPricesAndKeepsTheChoice) {
  openCounter();
  click(good(corn)->object());
  frames(0.5f);
  Text& name = *good(corn)->object().findDeep("goodName")->get<Text>();
  name.setText("old");
  frames(110);
  EXPECT_EQ(name.text(), "old");
  frames(15);
  EXPECT_EQ(name.text(), "玉米");
  EXPECT_EQ(MarketWnd::instance->currentGood, good(corn));
}

TEST_F(MarketWindow, CardsAllowMoreJadeToday) {
  constexpr int card = 41;
  command(str("item ", card, " 2"));
  openCounter();
  EXPECT_EQ(text("dailyScoreTxt"), "0/1100");
  click("btnScore");
  frames(1);
  picture("market_cards");
  click(part("scoreCards").inChildren<MarketItem>().front()->object().findDeep("btnUse"));
  frames(0.5f);
  EXPECT_EQ(text("dailyScoreTxt"), "0/1150");
  EXPECT_EQ(bag.count(card), 1);
  EXPECT_TRUE(seen("<color=#82bf20>1</color>/1"));
}

TEST_F(MarketWindow, ListsAllPricesByGroups) {
  openCounter();
  click("全部行情");
  ASSERT_TRUE(until([] { return MarketManager::instance && MarketManager::instance->currentGood; }, 5));
  frames(1);
  SceneObject& window = MarketManager::instance->object();
  EXPECT_EQ(window.inChildren<MarketButton>().size(), 7u);
  picture("market_prices");
  click("上架");
  frames(0.5f);
  Reply reply(server);
  EXPECT_EQ(serveCustomers(player, reply).at(crops).item, wheat) << "on a counter that was free";
  click("饲料货架");
  frames(0.5f);
  EXPECT_EQ(MarketManager::instance->currentGood->GetItemID(), 2002);
  click("上架");
  frames(0.5f);
  EXPECT_TRUE(seen("没有空着的货架了"));
  picture("market_prices_feed");
  frames(80);  // somebody buys
  click("收银");
  frames(1);
  picture("market_prices_desk");
  click("收取");
  frames(0.5f);
  click(seen("MarketJar")->findDeep("close"));
  click(window.findDeep("btnLogs"));
  frames(1);
  EXPECT_TRUE(seen("1分钟前"));
  picture("market_prices_sales");
  click("close");
  frames(1);
  click("close");
  frames(1);
  EXPECT_FALSE(window.active());
  EXPECT_TRUE(MarketScene::instance->object().active());
}
