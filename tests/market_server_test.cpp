// What the server makes of the market: its prices, who buys, and how much it may earn.
#include "core/orderedMap.h"
#include "game/General.pb.h"
#include "game/Item.pb.h"
#include "game/Market.pb.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "server/goodsPrices.h"
#include "server/items.h"
#include "server/market.h"
#include "server/player.h"
#include "tests/support/connected.h"

using namespace protocol;

namespace {

constexpr int64_t anHour = 3'600'000;
constexpr int wheat = 1001, corn = 1002, grape = 1013, henFeed = 2002, dress = 4033;

}  // namespace

TEST(MarketPrices, MoveFromHourToHourAndReturnToWhatIsUsual) {
  constexpr int hours = 24 * 60;
  constexpr int64_t start = 1'700'000'000'000;
  for (const int group : goodsGroups()) {
    ASSERT_FALSE(goodsOf(group).empty()) << group;
    for (const int item : goodsOf(group)) {
      const double usual = usualPrice(item);
      double sum = 0, moved = 0, least = usual, most = usual;
      for (int i = 0; i < hours; ++i) {
        const double price = priceOf({}, item, start + i * anHour);
        moved += std::abs(priceOf({}, item, start + (i + 1) * anHour) - price);
        sum += price;
        least = std::min(least, price);
        most = std::max(most, price);
      }
      EXPECT_NEAR(sum / hours, usual, usual * 0.2) << item;
      EXPECT_GE(least, lowestPrice(item)) << item;
      EXPECT_LE(most, highestPrice(item)) << item;
      EXPECT_GT(most - least, usual * 0.5) << item << " is worth watching";
      EXPECT_LT(moved / hours, usual * 0.2) << item << " doesn't jump about";
    }
  }
}

TEST(MarketPrices, FallForAWhileWhereMuchIsSold) {
  constexpr int64_t now = 1'700'000'000'000;
  GoodsSold sold;
  noteSale(sold, dress, now, 60);
  EXPECT_LT(priceOf(sold, dress, now), priceOf({}, dress, now) * 0.9);
  EXPECT_EQ(priceOf(sold, dress, now - anHour), priceOf({}, dress, now - anHour)) << "what was stays";
  EXPECT_NEAR(priceOf(sold, dress, now + 24 * anHour), priceOf({}, dress, now + 24 * anHour), 1);
}

class MarketServer : public Connected {
 protected:
  void SetUp() override {
    Connected::SetUp();
    enter();
    Tarn::MsgManager::KeyMsgOver = true;
    for (const MSG::Id id : {MSG::MarketGoodsChangeRes, MSG::MarketScoreRes, MSG::MarketItemPanelRes,
                             MSG::MallScoreBaseShowRes, MSG::MarketSellRecordRes, MSG::TipRes})
      Tarn::MsgManager::AddListener(id, this);
  }

 public:
  void onDataRes(MSG id, const Message::MessageEvent& event) {
    if (id == MSG::MarketGoodsChangeRes) lies = event.as<MarketGoodsChangeRes>()->itemnum();
    if (id == MSG::MarketScoreRes) score = *event.as<MarketScoreRes>();
    if (id == MSG::MarketItemPanelRes) panel = *event.as<MarketItemPanelRes>();
    if (id == MSG::MallScoreBaseShowRes) points = *event.as<MallScoreBaseShowRes>();
    if (id == MSG::MarketSellRecordRes) sales = *event.as<MarketSellRecordRes>();
    if (id == MSG::TipRes) tip = event.as<TipRes>()->id();
  }

 protected:
  // How many lie there then; -1 when the server has refused.
  int put(int counter, int item, int count) {
    MarketGoodsChangeReq request;
    request.set_containerid(counter);
    request.set_itemid(item);
    request.set_itemnum(count);
    lies = -1;
    tip = 0;
    Net::send(request);
    frames(0.3f);
    return lies;
  }
  const MarketScoreRes& income() {
    Net::send(MarketScoreReq());
    frames(0.3f);
    return score;
  }
  double waiting() { return income().reward().empty() ? 0 : score.reward(0).num(); }
  void collect() {
    Net::send(MarketGetScoreReq());
    frames(0.3f);
  }
  Player& player() { return server.player(Tarn::UserData::userId); }
  double has(int item) { return player().of<Bag>().count(item); }
  void build(int counter) {
    std::lock_guard guard(server.lock());
    Reply reply(server);
    serveCustomers(player(), reply)[counter];
  }

  int lies = -1, tip = 0;
  MarketScoreRes score;
  MarketItemPanelRes panel;
  MallScoreBaseShowRes points;
  MarketSellRecordRes sales;
};

TEST_F(MarketServer, PutsOnACounterWhatFitsThere) {
  constexpr int crops = 2001, feeds = 3001;
  EXPECT_EQ(put(crops, wheat, 20), 12) << "all that the player has";
  EXPECT_EQ(has(wheat), 0);
  EXPECT_EQ(put(crops, corn, 5), 5) << "the wheat makes way";
  EXPECT_EQ(has(wheat), 12);
  EXPECT_EQ(put(crops, corn, 999), 12);
  EXPECT_EQ(put(crops, wheat, 0), -1) << "it isn't there";
  EXPECT_EQ(put(crops, henFeed, 5), -1) << "not with the crops";
  EXPECT_EQ(put(crops, grape, 5), -1) << "the player cannot make it yet";
  EXPECT_EQ(put(feeds, henFeed, 5), -1) << "there is no such counter";
  EXPECT_EQ(has(henFeed), 12);
  EXPECT_EQ(put(crops, corn, 0), 0);
  EXPECT_EQ(has(corn), 12);

  constexpr int bagFull = 70742;
  put(crops, wheat, 12);
  player().of<Bag>().capacity = 1;
  EXPECT_EQ(put(crops, wheat, 0), -1);
  EXPECT_EQ(tip, bagFull);
}

TEST_F(MarketServer, SellsUntilNothingIsLeftAndKeepsARecord) {
  constexpr int crops = 2001;
  put(crops, wheat, 12);
  frames(20);
  MarketItemPanelReq request;
  request.set_containerid(crops);
  request.set_itemid(wheat);
  Net::send(request);
  frames(0.3f);
  EXPECT_EQ(panel.containeritemid(), wheat);
  EXPECT_EQ(panel.nummax(), 20);
  EXPECT_EQ(panel.itemmoney_size(), 24);
  EXPECT_EQ(panel.itemmoney(23).price(), panel.pricenow());

  frames(12 * 80);  // at the highest price a customer comes every 80 seconds
  const double earned = waiting();
  EXPECT_GT(earned, 12 * panel.pricemin());
  Net::send(MarketSellRecordReq());
  frames(0.3f);
  int sold = 0;
  for (const MarketSellItem& sale : sales.marketsellitem()) sold += sale.sellitemnum();
  EXPECT_EQ(sold, 12);
  EXPECT_EQ(sales.count(), sales.marketsellitem_size());
  EXPECT_DOUBLE_EQ(sales.sum(), earned);
  collect();
  EXPECT_EQ(waiting(), 0);
  EXPECT_DOUBLE_EQ(score.scorenum(), earned);
}

TEST_F(MarketServer, StopsWhenTheCashDeskIsFullAndWhenTheDayHasBroughtEnough) {
  constexpr int clothes = 7001, card = 41;
  build(clothes);
  player().of<Profile>().level = 26;
  player().of<Bag>().items[dress].num = 60;
  ASSERT_EQ(put(clothes, dress, 20), 20);
  player().of<Profile>().level = 1;
  frames(1000);
  EXPECT_GT(waiting(), 220 - 120);
  EXPECT_LE(waiting(), score.scorestoragelimitmax());
  for (int i = 0; i < 4; ++i) {
    collect();
    frames(500);
  }
  collect();
  EXPECT_LE(income().scorelimituse(), 550);
  EXPECT_GT(score.scorelimituse(), 550 - 120);
  const double before = score.scorelimituse();
  frames(500);
  EXPECT_EQ(income().scorelimituse(), before);

  ItemUseReq more;
  more.set_itemid(card);
  more.set_itemnum(4);
  player().of<Bag>().items[card].num = 4;
  Net::send(more);
  frames(500);
  EXPECT_EQ(income().scorelimitmax(), 550 + 200);
  EXPECT_GT(score.scorelimituse(), before);
  server.setAhead(24 * 3600);
  EXPECT_EQ(income().scorelimitmax(), 550) << "a new day";
}

TEST_F(MarketServer, GivesPointsForJade) {
  constexpr int clothes = 7001, pointsItem = 10001;
  build(clothes);
  player().of<Profile>().level = 40;
  player().of<Bag>().items[dress].num = 20;
  put(clothes, dress, 20);
  frames(1000);
  collect();
  const auto convert = [&](int wanted) {
    MallScoreConvertReq request;
    request.set_mallscore(wanted);
    Net::send(request);
    frames(0.3f);
    Net::send(MallScoreBaseShowReq());
    frames(0.3f);
  };
  const double jade = income().scorenum();
  ASSERT_GT(jade, 300);
  convert(30);
  EXPECT_EQ(points.mallscore(), 30);
  EXPECT_EQ(has(pointsItem), 30);
  EXPECT_DOUBLE_EQ(points.itemnum(), jade - 300);
  EXPECT_EQ(points.limituse(), points.limitall() - 30);
  for (const int wrong : {0, -5, 100000}) convert(wrong);
  EXPECT_EQ(points.mallscore(), 30);
}
