// The recharge window: goods for money, which the phone has the player pay, for items and for videos.
#include "shop/Charge.h"

#include "engine/desktopPhone.h"
#include "engine/text.h"
#include "game/Pay.pb.h"
#include "server/items.h"
#include "tests/support/town.h"

class Recharge : public InTown {
 protected:
  static constexpr int jewel = 1, coin = 2;
  Bag& bag = player.of<Bag>();
  std::vector<std::string> asked;  // by the phone
  size_t choice = 0;

  void SetUp() override {
    InTown::SetUp();
    Tarn::CommonVariable::payBackUrl = server.address() + "/orlith/game/pay/tolvan/pay";
    DesktopPhone::chooseBy([this](const std::string& question, const Phone::Texts&) {
      asked.push_back(question);
      return choice;
    });
    click("addJewel");
    frames(1.5f);
  }
  // What costs so much.
  void buy(const std::string& price) {
    click(price);
    frames(1);
  }
};

TEST_F(Recharge, MoneyBringsJewelsOnce) {
  picture("charge");
  buy("30元");
  EXPECT_THAT(asked, testing::ElementsAre("支付 30 元购买“300宝石”？"));
  EXPECT_EQ(bag.count(jewel), 600);
  EXPECT_TRUE(seen("支付成功\n宝石 x300"));
  picture("charge_paid");
  frames(5);
  EXPECT_EQ(bag.count(jewel), 600);
}

TEST_F(Recharge, TwoPressesOnASlowLineBuyOnce) {
  server.setDelay(3);
  click("30元");
  frames(1);
  click("30元");
  frames(20);
  EXPECT_EQ(asked.size(), 1u);
  server.setDelay(0);
  frames(5);
  EXPECT_EQ(bag.count(jewel), 600);
}

TEST_F(Recharge, TheGameGoesOnWhileTheTillIsSlow) {
  DesktopPhone::chooseBy([this](const std::string&, const Phone::Texts&) {
    server.setDelay(2);
    return 0;
  });
  buy("30元");
  server.setDelay(0);
  EXPECT_EQ(bag.count(jewel), 300);
  frames(3);
  EXPECT_EQ(bag.count(jewel), 600);
  click("btnOK");
  frames(10);
  EXPECT_FALSE(seen("支付成功\n宝石 x300")) << "he would think that he has paid twice";
}

// The phone's question lies under his finger.
TEST_F(Recharge, NobodyPaysByTappingOn) {
  DesktopPhone::chooseBy(nullptr);
  const Vec2 place = middleOf(*seen("68元"));
  tapOn(place, 9);
  frames(2);
  EXPECT_EQ(bag.count(jewel), 300);
  ASSERT_TRUE(seen("支付"));
  tapOn(place, 1);
  frames(2);
  EXPECT_EQ(bag.count(jewel), 1020);
}

// He has waited long for it, and taps again just as it comes.
TEST_F(Recharge, NobodyPaysByTappingOnAfterALongWait) {
  DesktopPhone::chooseBy(nullptr);
  const Vec2 place = middleOf(*seen("68元"));
  server.setDelay(1.5);
  tapOn(place, 1);
  ASSERT_TRUE(until([] { return bool(seen("支付")); }, 5));
  tapOn(place, 9);
  EXPECT_TRUE(seen("支付"));
}

TEST_F(Recharge, WhatIsPaidInALongTunnelIsConfirmedAfterTheLogin) {
  DesktopPhone::chooseBy(nullptr);
  buy("30元");
  loseLogin([&] { click("支付"); });
  comeBack(account);
  frames(3);
  EXPECT_EQ(bag.count(jewel), 600);
  EXPECT_TRUE(seen("支付成功\n宝石 x300"));
}

// In a short one the window waits, in a long one it goes.
TEST_F(Recharge, WhatIsPaidInOneTunnelIsConfirmedOrderByOrder) {
  const auto payTwo = [this] {
    for (int order = 0; order < 2; ++order) click("支付"), frames(1);
  };
  for (const bool isLong : {false, true}) {
    SCOPED_TRACE(isLong);
    DesktopPhone::chooseBy(nullptr);
    MainButtonUi::_instance->openChargeWnd();
    frames(1.5f);
    for (const int jewels : {6201, 6202}) {
      Charge::instance->onClickCharge(jewels);
      frames(1.5f);
    }
    if (isLong) {
      loseLogin(payTwo);
      comeBack(account);
    } else {
      server.game().setAway(true);
      server.game().drop();
      payTwo();
      server.game().setAway(false);
    }
    for (const char* goods : {"支付成功\n宝石 x60", "支付成功\n宝石 x300"}) {
      EXPECT_TRUE(until([&] { return bool(seen(goods)); }, 10)) << goods;
      click("btnOK");
    }
    frames(5);
    EXPECT_FALSE(seen("btnOK"));
  }
}

TEST_F(Recharge, WhoDoesNotPayGetsNothing) {
  choice = 1;
  buy("30元");
  EXPECT_EQ(bag.count(jewel), 300);
  frames(30);
  EXPECT_FALSE(seen("支付成功"));
}

// On two devices, or by somebody who left the till while it was still at work.
TEST_F(Recharge, NobodyPaysTwiceForWhatHeCanHaveOnce) {
  constexpr int newcomersPack = 6211;
  DesktopPhone::chooseBy(nullptr);
  for (int order = 0; order < 2; ++order) {
    Charge::instance->onClickCharge(newcomersPack);
    frames(1.5f);
  }
  click("支付");
  frames(1.5f);
  EXPECT_EQ(bag.count(jewel), 400);
  click("支付");
  frames(1.5f);
  EXPECT_TRUE(seen("这件商品不能再买了，没有扣款。"));
  EXPECT_EQ(bag.count(jewel), 400);
}

TEST_F(Recharge, ItemsBuyUntilTheLimit) {
  drag({1300, 500}, {-900, 0});
  picture("charge_more");
  click("查看");
  frames(0.5f);
  picture("charge_packs");
  EXPECT_TRUE(seen("每日限购(2/2)"));
  for (int i = 0; i < 2; ++i) {
    buy("50");
    click("确定");
    frames(1);
  }
  EXPECT_EQ(bag.count(jewel), 200);
  EXPECT_TRUE(seen("每日限购(0/2)"));
  buy("50");
  EXPECT_TRUE(seen("购买次数已达上限"));
  EXPECT_EQ(bag.count(jewel), 200);
}

TEST_F(Recharge, AnOfferThatCannotBeReadHidesNoOther) {
  const auto list = std::make_shared<protocol::PayOrdersListRes>();
  for (const char* offer :
       {"{", R"({"id": 1, "moduleId": 62, "type": 1, "showGroup": 1, "moneyGame": "7元"})"})
    list->add_ordermodels()->set_data(offer);
  Charge::instance->updateGoodsList(list);
  frames(0.5f);
  EXPECT_TRUE(seen("7元"));
}

TEST_F(Recharge, AVideoBringsItsReward) {
  const double coins = bag.count(coin);
  buy("观看");
  frames(1);
  EXPECT_EQ(bag.count(coin), coins + 500);
  EXPECT_TRUE(seen("每日限购(2/3)"));
}

// --- Every window that sells for money ---

struct Purchase {
  std::string name;
  void (MainButtonUi::*open)();
  std::string price;
};
void PrintTo(const Purchase& purchase, std::ostream* out) {
  *out << purchase.name;
}

class Purchases : public InTown, public testing::WithParamInterface<Purchase> {
 protected:
  bool leaves = false;  // the window, while he is at the till

  void SetUp() override {
    InTown::SetUp();
    Tarn::CommonVariable::payBackUrl = server.address() + "/orlith/game/pay/tolvan/pay";
    DesktopPhone::chooseBy([this](const std::string&, const Phone::Texts&) {
      if (leaves) MainButtonUi::_instance->CloseAllWnd();
      return 0;
    });
  }
  // How often the player is told so, with a word for each.
  int thanksFor(const Purchase& purchase) {
    ((*MainButtonUi::_instance).*purchase.open)();
    frames(8);
    server.setDelay(1.5);
    click(purchase.price);
    int thanks = 0;
    for (int i = 0; i < 30; ++i, frames(0.5f)) {
      const Ref<SceneObject> word = seen("btnOK");
      if (!word) continue;
      ++thanks;
      click(word);
    }
    server.setDelay(0);
    return thanks;
  }
};

TEST_P(Purchases, AreConfirmedOnceOnASlowLine) {
  EXPECT_EQ(thanksFor(GetParam()), 1);
}

TEST_P(Purchases, AreConfirmedToWhoHasLeftTheWindow) {
  leaves = true;
  EXPECT_EQ(thanksFor(GetParam()), 1);
}

INSTANTIATE_TEST_SUITE_P(Windows, Purchases,
                         testing::Values(Purchase{"Recharge", &MainButtonUi::openChargeWnd, "30元"},
                                         Purchase{"Privileges", &MainButtonUi::OpenPrivilege, "30元"},
                                         Purchase{"MonthlyCard", &MainButtonUi::OpenMonthlyCard, "28元"},
                                         Purchase{"LevelPass", &MainButtonUi::OpenActiveTicket, "btnVipBuy"},
                                         Purchase{"AnnualPass", &MainButtonUi::OpenAnnualPass, "298元"}),
                         [](const auto& info) { return info.param.name; });
