// The exchange: what the makers' shop sells, how the player gets there, and what stays private on the way.
#include <gmock/gmock.h>

#include "core/PlayerPrefsOverride.h"
#include "core/tables/shop.h"
#include "engine/button.h"
#include "engine/desktopPhone.h"
#include "engine/inputField.h"
#include "engine/text.h"
#include "engine/toggle.h"
#include "game/ActivityMsg.pb.h"
#include "game/Market.pb.h"
#include "game/RealShop.pb.h"
#include "server/items.h"
#include "server/market.h"
#include "server/tasks.h"
#include "shop/ExchangeAddrItem.h"
#include "shop/ExchangeAddressWnd.h"
#include "shop/ExchangeDetailWnd.h"
#include "shop/ExchangeGoods.h"
#include "shop/ExchangeGoodsManager.h"
#include "shop/ExchangeNewActivityWnd.h"
#include "shop/ExchangeScore.h"
#include "startup/serviceReply.h"
#include "tests/support/spending.h"

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class Exchange : public InTown {
 protected:
  static constexpr int points = 10001;
  static constexpr const char* list = "/orlith/game/shop/facade/productlist";
  Bag& bag = player.of<Bag>();
  std::vector<std::string> phone;  // what it has asked
  std::vector<size_t> answers;     // and how the player answers; the last choice leads back

  void SetUp() override {
    InTown::SetUp();
    Tarn::UserData::AccountToken = account.token = "token";
    Tarn::UserData::AccountId = account.id;
    DesktopPhone::chooseBy([this](const std::string& question, const Phone::Texts& choices) {
      phone.push_back(question);
      if (answers.empty()) return choices.size() - 1;
      const size_t answer = answers.front();
      answers.erase(answers.begin());
      return answer;
    });
  }
  void open() {
    MainButtonUi::_instance->openExchangeWnd();
    frames(2.5f);
  }
  void openGoods() {
    open();
    click("农家好物");
    frames(2);
  }
  ExchangeGoodsManager& window() { return *ExchangeGoodsManager::instance; }
  SceneObject& place(int index) {
    return window().object().findDeep("products")->findDeep("content")->child(index);
  }
  static std::string text(SceneObject& in, const char* name) {
    return in.findDeep(name)->get<Text>()->text();
  }
  // The shop's answer, in place of its own.
  void sell(const std::string& answer) { server.answerInstead(list, WebAnswer{answer}); }
  static ServiceReply rowOf(int goods) {
    const auto row = GoodsExchangeJsonData::getItemData(goods);
    return ServiceReply(nlohmann::json{{"F_title", std::string(row->F_title)},
                                       {"F_goods_photo", std::string(row->F_goods_photo)},
                                       {"F_purchase", std::string(row->F_purchase)}}
                            .dump());
  }
};

TEST_F(Exchange, SellsForPointsOnce) {
  bag.items[points].num = 500;
  openGoods();
  picture("exchange");
  EXPECT_TRUE(seen("500"));
  SceneObject& honey = place(0);
  EXPECT_EQ(text(honey, "price"), "x400");
  EXPECT_EQ(text(honey, "num"), "库存120");
  EXPECT_TRUE(honey.findDeep("icon")->active()) << "its picture has come";

  answers = {0, 0, 0};
  click(honey.findDeep("btnExchange"));
  frames(2);
  EXPECT_THAT(phone, ElementsAre(HasSubstr("400云积分"), HasSubstr("下单成功")));
  EXPECT_EQ(bag.count(points), 100);
  EXPECT_TRUE(seen("100")) << "the window knows";

  phone.clear();
  click(honey.findDeep("btnExchange"));
  EXPECT_TRUE(seen("云商积分不足！"));
  EXPECT_TRUE(phone.empty());
  click(honey.findDeep("picture"));  // there the shop itself refuses
  frames(2);
  EXPECT_EQ(bag.count(points), 100);
}

TEST_F(Exchange, NewcomersGetTheirPresentForTheirTasks) {
  open();
  picture("exchange_newcomers");
  const auto& tab = *window().object().find("page/newcomers")->get<ExchangeNewActivityWnd>();
  EXPECT_TRUE(seen("新米尝鲜装"));
  EXPECT_FALSE(tab.finished);
  click("领取");
  EXPECT_TRUE(seen("请先完成所有任务目标"));
  EXPECT_TRUE(phone.empty());

  Reply reply(server);
  progress(player, Counted::Planted, 1001, 6, reply);
  progress(player, Counted::Delivered, 0, 2, reply);
  window().forceChangeMenuType(1);
  frames(2);
  EXPECT_TRUE(tab.finished);
  picture("exchange_newcomers_done");
  answers = {0, 0, 0, 0};
  click("领取");
  frames(2);
  click("领取");
  frames(2);
  EXPECT_THAT(phone, ElementsAre(HasSubstr("新米尝鲜装"), HasSubstr("下单成功"), HasSubstr("新米尝鲜装"),
                                 HasSubstr("只能领取一次")));
}

TEST_F(Exchange, LoadsOneTabAtATime) {
  open();
  EXPECT_EQ(window().menuType, 1) << "the first one that is open";
  EXPECT_FALSE(seen("订单") || seen("限时")) << "they have no activity";
  window().onChangeMenuType(3);
  EXPECT_EQ(window().menuType, 3);
  window().onChangeMenuType(1);
  EXPECT_EQ(window().menuType, 3) << "it is still loading";
  frames(2);
  window().onChangeMenuType(1);
  EXPECT_EQ(window().menuType, 1);

  protocol::ActivityNodeRes others;  // the answer to another window
  others.set_msghash("1");
  push(others);
  EXPECT_FALSE(seen("活动未开放"));
}

TEST_F(Exchange, SaysWhatWentWrong) {
  const struct {
    WebAnswer answer;
    const char* said;
  } cases[] = {
      {{"{}", 500}, "商品列表获取失败，请稍后重试！"},
      {{"<html>an error page</html>"}, "商品列表获取失败，请稍后重试！"},
      {{R"({"state": "1"})"}, "商品列表获取失败，请稍后重试！"},
      {{R"({"tag": "0", "records": []})"}, "暂无商品"},
      {{R"({"tag": "1", "image_url": "http://127.0.0.1:1/none.png", "records": []})"}, "加载页面失败"}};
  open();
  for (const auto& [answer, said] : cases) {
    server.answerInstead(list, answer);
    window().forceChangeMenuType(3);
    frames(2);
    EXPECT_TRUE(seen(said)) << said;
  }
  sell(str(R"({"tag": 1, "records": [], "image_url": ")", server.address(),
           R"(/mall/picture?product=J205"})"));
  window().forceChangeMenuType(3);
  frames(2);
  EXPECT_FALSE(seen("加载页面失败"));
  EXPECT_TRUE(seen("imgShopPic"));
  picture("exchange_poster");
}

TEST_F(Exchange, ReadsEveryKindOfProduct) {
  openGoods();
  const auto record = [](const std::string& changes) {
    auto product = nlohmann::json::parse(
        R"({"productId": "M1", "pointProductId": "P1", "productName": "米", "productPrice": "39.90", "highPrice": "0",
            "linePrice": 59.9, "appId": "a", "imagePath": "", "productNo": "1", "productStock": "12"})");
    product.merge_patch(nlohmann::json::parse(changes));
    return product.dump();
  };
  const struct {
    const char *changes, *price, *stock, *id;
  } cases[] = {
      {"{}", "￥39.90", "库存12", "M1"},
      {R"({"linePrice": 0, "productPrice": 120.9})", "x120", "库存12", "P1"},
      {R"({"linePrice": "0", "pointSku": [{"pointNum": "80.5", "pointMoney": 0}]})", "x80", "库存12", "P1"},
      {R"({"linePrice": 0, "pointSku": [{"pointNum": 80}]})", "x39", "库存12", "P1"},
      {R"({"productStock": 0.5})", "￥39.90", "已售罄", "M1"},
  };
  ExchangeGoods& cell = *place(0).get<ExchangeGoods>();
  for (const auto& [changes, price, stock, id] : cases) {
    cell.init(record(changes), 0);
    EXPECT_EQ(text(cell.object(), "price"), price) << changes;
    EXPECT_EQ(text(cell.object(), "num"), stock) << changes;
    EXPECT_EQ(cell.productId, id) << changes;
  }
  cell.onClickExchange();
  EXPECT_TRUE(phone.empty()) << "it is sold out";

  sell(R"({"records": [{"productId": "1"}, )" + record("{}") + "]}");
  window().forceChangeMenuType(3);
  frames(2);
  EXPECT_FALSE(place(0).active()) << "a broken record is left out";
  EXPECT_TRUE(place(1).active());

  const std::pair<int64_t, const char*> times[] = {{90061, "1 天"}, {3700, "1时"}, {61, "1分"},
                                                   {59, "59秒"},    {0, ""},       {30'000'001, ""}};
  for (const auto& [seconds, left] : times) EXPECT_EQ(ExchangeGoods::timeLeft(seconds), left);
}

TEST_F(Exchange, PointsAreHadForJade) {
  open();
  click("btnMore");
  frames(1);
  ExchangeScore& panel = *window().scoreNode;
  const struct {
    double held;
    int jade, points, most;
  } cases[] = {{250, 100, 1, 2}, {99, 100, 1, 0}, {1250.5, 100, 10, 125}, {50, 0, 1, 0}};
  for (const auto& [held, jade, points, most] : cases) {
    protocol::MallScoreBaseShowRes state;
    state.set_itemnum(held);
    state.set_sellitemscore(jade);
    state.set_getmallscore(points);
    state.set_limituse(120);
    state.set_limitall(3000);
    push(state);
    EXPECT_EQ(panel.totalNum, most);
    EXPECT_EQ(panel.exchangeNum, most) << "everything is offered at first";
    EXPECT_EQ(seen("btnSell")->get<Button>()->interactable, most > 0);
    EXPECT_FALSE(seen("btnMax")->get<Button>()->interactable);
    if (most != 125) continue;
    picture("exchange_points");
    for (const auto& [typed, shown] : {std::pair{"-3", "3"}, {"7", "7"}, {"900", "125"}}) {
      type("exNum", typed);
      EXPECT_EQ(seen("exNum")->get<InputField>()->text(), shown) << typed;
    }
  }
}

// Jade is gone for good once it is changed.
TEST_F(Exchange, NobodyGetsMorePointsThanHeHasChosen) {
  Tarn::UserData::WxUnionId = "known";
  Tarn::UserData::MiniShopTag = true;
  open();
  click("btnMore");
  frames(1);
  protocol::MallScoreBaseShowRes state;
  state.set_sellitemscore(100);
  state.set_getmallscore(10);
  const auto holds = [&](int jade) {
    state.set_itemnum(jade);
    push(state);
  };
  const auto asked = [this] { return std::ranges::count(log, "发送消息：MallScoreConvertReq"); };
  const auto amount = [] { return seen("exNum")->get<InputField>()->text(); };
  holds(1250);

  type("exNum", "7");
  Keyboard::press({"Backspace"});
  frames();
  click("btnSell");
  EXPECT_EQ(asked(), 0) << "he sees no amount";
  click("btnMax");
  EXPECT_EQ(amount(), "125");

  type("exNum", "7");
  click("btnSell");
  EXPECT_EQ(asked(), 1);
  holds(1180);
  EXPECT_EQ(amount(), "7") << "he may want the same once more, and not all";
  tapOn(middleOf(*seen("btnSell")), 6);
  EXPECT_EQ(asked(), 1) << "he goes on tapping";
  frames(1);
  tapOn(middleOf(*seen("btnSell")), 1);
  EXPECT_EQ(asked(), 2) << "he has looked";
}

TEST_F(Exchange, TheShopIsEnteredFirst) {
  account.name.clear();  // who comes with the channel has none
  open();
  click("我的订单");
  EXPECT_TRUE(until([] { return Tarn::UserData::MiniShopTag; }, 5));
  click("我的订单");
  frames(1);
  EXPECT_THAT(phone, ElementsAre("你已经登录栖禾云商。", "还没有订单。"));
}

TEST_F(Exchange, ASlowShopStopsNobodyAndCallsNobodyBack) {
  DesktopPhone::chooseBy(nullptr);  // by touch
  bag.items[points].num = 500;
  openGoods();
  int returns = 0;
  const auto visit = [&] {
    EventManager::addFocusCallback([&] { ++returns; });
    click(place(0).findDeep("picture"));
    frames(1);
  };
  server.setDelay(3);
  visit();
  ASSERT_TRUE(seen("栖禾云商正在加载……"));
  picture("exchange_slow");
  click("返回游戏");
  frames(5);
  EXPECT_EQ(returns, 1);
  EXPECT_FALSE(seen("返回游戏")) << "he has left";

  server.setDelay(0);
  frames(5);
  server.answerInstead("/mall/page", WebAnswer{"", 0});
  visit();
  ASSERT_TRUE(seen("没有收到回应，请检查网络后再试。"));
  server.answerInstead("/mall/page", {});
  click("再试一次");
  frames(1);
  server.setDelay(2);
  click("兑换");
  frames(1);
  EXPECT_EQ(returns, 1) << "the game would look for what he hasn't bought yet";
  frames(3);
  click("返回游戏");
  frames(1);
  EXPECT_EQ(returns, 2);
  EXPECT_EQ(bag.count(points), 100);
}

TEST_F(Exchange, AnOrderCountsOnceThoughItsAnswerWasLost) {
  bag.items[points].num = 900;
  const auto visit = [&](const std::string& page) {
    return nlohmann::json::parse(
        fetch({server.address() + "/mall/page", "POST", {{"Authorization", "token"}}, page}).body);
  };
  const std::string order = visit("detail?productId=J201")["choices"][0]["page"];
  const auto answer = visit(order);
  EXPECT_EQ(bag.count(points), 500);
  EXPECT_EQ(visit(order), answer);
  EXPECT_EQ(bag.count(points), 500);
}

TEST_F(Exchange, AddressesStayWithThePlayer) {
  open();
  auto& form = *window().object().findDeep("address")->get<ExchangeAddressWnd>();
  const auto stored = [] { return PlayerPrefsOverride::GetString("tempAddress"); };
  const auto row = [&](int index) -> ExchangeAddrItem& {
    return *window().object().findDeep("kept")->findDeep("content")->child(index).get<ExchangeAddrItem>();
  };
  const auto fill = [](SceneObject& in, const char* field, const char* text) {
    in.findDeep(field)->get<InputField>()->setText(text);
  };
  form.init(rowOf(1), 2);
  frames(1);
  EXPECT_FALSE(seen("addressBtn"));
  type("nameText", "李小麦");
  click("btnConfirm");
  EXPECT_TRUE(seen("收货地址不能为空"));
  type("addressText", " 云上小镇一号 ");
  type("phoneText", "13800001111");
  picture("exchange_address");
  click("btnConfirm");
  EXPECT_EQ(stored(),
            R"([{"address":"云上小镇一号","name":"李小麦","phone":"13800001111","type":"default"}])");

  form.init(rowOf(1), 1);
  frames(1);
  EXPECT_EQ(seen("nameText")->get<InputField>()->text(), "李小麦");
  click("addressBtn");
  frames(1);
  click(row(1).object());
  click(row(1).object().findDeep("btnSave"));
  EXPECT_TRUE(seen("收货人姓名不能为空!"));
  fill(row(1).object(), "nameText", "王玉米");
  fill(row(1).object(), "phoneText", "13900002222");
  fill(row(1).object(), "addrText", "山下");
  picture("exchange_addresses");
  click(row(1).object().findDeep("btnSave"));
  frames();
  EXPECT_EQ(form.addrList.size(), 2u);
  EXPECT_EQ(form.defaultIndex, 0);
  click(row(1).object().findDeep("defaultToggle"));
  frames();
  EXPECT_EQ(form.defaultIndex, 1);
  EXPECT_THAT(stored(), HasSubstr(R"("phone":"13800001111","type":"normal")"));
  EXPECT_THAT(stored(), HasSubstr(R"("type":"default")"));
  picture("exchange_addresses_kept");
  click(row(1).object().findDeep("btnDelete"));
  frames(0.5f);
  click("确定");
  frames(0.5f);
  EXPECT_EQ(form.addrList.size(), 1u);
  EXPECT_EQ(form.defaultIndex, -1);

  protocol::AddressListRes told;
  auto& address = *told.add_address();
  address.set_name("赵南瓜");
  address.set_phone("13700003333");
  address.set_address("河边");
  push(told);
  for (const char* secret : {"小麦", "1380000", "一号", "玉米", "1390000", "南瓜", "1370000", "河边"})
    EXPECT_THAT(log, Each(Not(HasSubstr(secret))));
}

TEST_F(Exchange, ShowsWhatTheGamesOwnRewardsCost) {
  for (const auto& [item, held] : {std::pair{1001, 12}, {1002, 3}})
    command(str("item ", item, " ", held - bag.count(item)));
  open();
  const auto& detail = *window().object().findDeep("detail")->get<ExchangeDetailWnd>();
  const struct {
    const char* cost;
    int most;
    const char *first, *second;
  } cases[] = {{"1001=5;1002=2", 1, "<color=#4fdc11>12</color>/5", "<color=#4fdc11>3</color>/2"},
               {"1001=5;1002=4", 0, "<color=#4fdc11>12</color>/5", "<color=#e5532c>3</color>/4"}};
  for (const auto& [cost, most, first, second] : cases) {
    window().showExchangeWnd(ServiceReply(
        str(R"({"F_title": "五常大米", "F_goods_photo": "rice_photo", "F_purchase": ")", cost, "\"}")));
    frames(1);
    EXPECT_EQ(detail.maxNum, most);
    EXPECT_TRUE(seen(first));
    EXPECT_TRUE(seen(second));
  }
  picture("exchange_detail");
  EXPECT_FALSE(seen("btnExchange")->get<Button>()->interactable);
}

// A dress is sold for jade, which the panel turns into points of the makers' shop.
static void earnJade(SpendsOnce& town) {
  constexpr int counter = 2001, dress = 4033;
  constexpr int64_t aDay = 86'400'000;
  Tarn::UserData::WxUnionId = "known";
  Tarn::UserData::MiniShopTag = true;
  Reply unheard(town.server);
  const int64_t before = town.server.millis() - aDay;
  serveCustomers(town.player, unheard)[counter] = {dress, 20, 20, before};
  serveCustomers(town.player, unheard);
  Net::send(protocol::MarketGetScoreReq());
  MainButtonUi::_instance->openExchangeWnd();
  town.frames(2.5f);
  town.click("btnMore");
  town.frames(1);
  town.click("less");  // not all of it
}

INSTANTIATE_TEST_SUITE_P(Exchange, SpendsOnce,
                         testing::Values(SpendingButton{"Jade", MSG::MallScoreConvertReq, &earnJade,
                                                        "btnSell"}),
                         SpendsOnce::name);
