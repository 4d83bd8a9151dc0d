// The privilege cards and the monthly card: bought for items or for money, and what they bring while they
// run.
#include "activity/MonthlyCardManager.h"
#include "badges/RedDotDataMgr.h"
#include "building/BuffManager.h"
#include "engine/desktopPhone.h"
#include "engine/text.h"
#include "game/Buff.pb.h"
#include "game/Pay.pb.h"
#include "game/Privilege.pb.h"
#include "main/MainMenuManager.h"
#include "server/buffs.h"
#include "server/items.h"
#include "shop/PrivilegeManager.h"
#include "shop/privilegeCellManager.h"
#include "tests/support/town.h"

class Cards : public InTown {
 protected:
  static constexpr int jewel = 1, day = 86400;
  Bag& bag = player.of<Bag>();

  void SetUp() override {
    InTown::SetUp();
    Tarn::CommonVariable::payBackUrl = server.address() + "/orlith/game/pay/tolvan/pay";
    DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });
  }
  void press(const std::string& nameOrText, float seconds = 1.5f) {
    click(nameOrText);
    frames(seconds);
  }
  void openMonth() {
    if (!seen("btnMonth")) press("更多", 0.8f);  // the side menu stays unrolled
    press("btnMonth");
  }
  static SceneObject& card(int privilege) {
    SceneObject& window = PrivilegeManager::instance->object();
    return privilege == 4 ? *window.findDeep("buyAll") : window.findDeep("content")->child(privilege - 1);
  }
  static std::string text(SceneObject& in, const char* name) {
    return in.findDeep(name)->get<Text>()->text();
  }
  static bool helped(int buff, int days) {  // for at least so long
    return std::ranges::any_of(BuffManager::buffList, [&](const auto& row) {
      return row->id == buff && row->endTime - Net::Connection::now() >= days * day - 60;
    });
  }
};

TEST_F(Cards, APrivilegeIsBoughtForJewelsAndRunsOut) {
  press("btnPrivilege");
  picture("privilege");
  const double before = bag.count(jewel);
  click(card(1).findDeep("nowValue"));
  frames(1);
  EXPECT_EQ(bag.count(jewel), before - 60);
  EXPECT_TRUE(helped(121, 7));
  EXPECT_THAT(text(card(1), "enableTime"), testing::StartsWith("剩余时间7天"));
  picture("privilege_held");
  click(card(1).findDeep("buyOver"));
  frames(1);
  EXPECT_EQ(bag.count(jewel), before - 60) << "it is paid once";

  protocol::PrivilegesInfoRes ending;
  ending.add_functioninfos()->set_functionid(121);
  ending.mutable_functioninfos(0)->set_endtime((Net::Connection::now() + 4) * 1000);
  push(ending);
  EXPECT_THAT(text(card(1), "enableTime"), testing::MatchesRegex("剩余时间[34]秒"));
  frames(4.5f);
  EXPECT_EQ(text(card(1), "enableTime"), "");
  EXPECT_FALSE(card(1).findDeep("buyOver")->active());
  EXPECT_FALSE(MainMenuManager::instance->btnPrivilege->active()) << "nothing is on offer any more";
}

TEST_F(Cards, APrivilegeHelpsBesideTheMonthlyCard) {
  const auto faster = [this](int building) { return buffOf(player, building, server.millis()); };
  openMonth();
  press("28元", 3);
  press("确定", 0.5f);
  press("close");
  const std::pair<int, int> helps[] = {
      {1, BuildingType::gengdi}, {2, BuildingType::danjichang}, {3, BuildingType::shipinjiagongchang}};
  for (const auto& [privilege, building] : helps) {
    const int before = faster(building);
    press("btnPrivilege");
    click(card(privilege).findDeep("nowValue"));
    frames(1);
    EXPECT_EQ(faster(building), before + 500) << privilege;
    press("close");
  }
  EXPECT_TRUE(helped(101, 30)) << "the card's own";
}

TEST_F(Cards, TheBundleIsBoughtForMoney) {
  press("btnPrivilege");
  const double before = bag.count(jewel);
  click(card(4).findDeep("nowValue"));
  frames(3);
  EXPECT_TRUE(seen("支付成功"));
  EXPECT_EQ(bag.count(jewel), before);
  press("确定", 0.5f);
  EXPECT_TRUE(card(4).findDeep("buyOver")->active());
  EXPECT_TRUE(helped(110, 30));
  picture("privilege_bundle");
  press("close");
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
}

TEST_F(Cards, TheMonthlyCardBringsAGiftOnceADay) {
  openMonth();
  picture("month");
  EXPECT_TRUE(seen("每日可领取"));
  press("28元", 3);
  EXPECT_TRUE(seen("支付成功"));
  press("确定", 0.5f);
  picture("month_running");
  EXPECT_TRUE(helped(107, 30));
  EXPECT_FALSE(seen("28元"));
  const std::string time = seen("timeText")->get<Text>()->text();
  EXPECT_THAT(time, testing::StartsWith("30 天"));
  const double before = bag.count(jewel);
  press("btnGet");
  picture("month_gift");
  EXPECT_EQ(bag.count(jewel), before + 30);
  MonthlyCardManager::instance->getDailyReward();  // a second tap that was on its way
  frames(1);
  EXPECT_EQ(bag.count(jewel), before + 30);
  EXPECT_FALSE(seen("btnGet"));
  EXPECT_TRUE(seen("已领取"));

  MainButtonUi::_instance->CloseAllWnd();
  frames(1);
  server.setAhead(day);
  openMonth();
  press("btnGet");
  EXPECT_EQ(bag.count(jewel), before + 60);
}

TEST_F(Cards, AMonthlyCardThatEndsIsSoldAgainAtOnce) {
  openMonth();
  press("28元", 3);
  press("确定", 0.5f);
  press("close");
  server.setAhead(30.5 * day - 20);
  openMonth();
  EXPECT_TRUE(seen("btnGet"));
  EXPECT_FALSE(seen("btnBuy"));
  frames(25);
  EXPECT_FALSE(seen("btnGet"));
  press("28元", 3);
  press("确定", 0.5f);
  EXPECT_THAT(seen("timeText")->get<Text>()->text(), testing::StartsWith("30 天"));
}

TEST_F(Cards, ACardMayBeOver) {
  openMonth();
  protocol::MonthlyCardInfoRes over;
  over.set_state(2);
  push(over);
  EXPECT_TRUE(seen("已过期"));
  picture("month_over");
  EXPECT_FALSE(seen("btnGet") || seen("btnBuy"));
}

TEST_F(Cards, TellTheTimeInFewWords) {
  const std::pair<int64_t, const char*> cases[] = {{90061, "1 天1小时"},          {86401, "1 天1秒"},
                                                   {3725, "1小时2分钟5秒"},       {59, "59秒"},
                                                   {86400 + 125, "1 天2分钟5秒"}, {0, ""}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(MonthlyCardManager::timeLeft(seconds), text);
}

TEST_F(Cards, SomethingForNothingShowsABadge) {
  const struct {
    const char* goods;
    int left;
    bool badge;
  } cases[] = {{R"({"moduleId": 62, "moneyGame": "免费", "limitNum": 1})", 1, true},
               {R"({"moduleId": 62, "moneyGame": "免费", "limitNum": 1})", 0, false},
               {R"({"moduleId": 62, "moneyGame": "免费"})", 1, false},
               {R"({"moduleId": 62, "moneyGame": "6元", "limitNum": 1})", 1, false}};
  for (const auto& [goods, left, badge] : cases) {
    protocol::PayOrdersListRes list;
    list.add_ordermodels()->set_data(goods);
    list.mutable_ordermodels(0)->set_limitnumnow(left);
    push(list);
    EXPECT_EQ(!RedDotDataMgr::Main_Charge_isRead, badge) << goods << left;
  }
  protocol::PayOrdersListRes ofRecharge, ofCards;
  ofRecharge.add_ordermodels()->set_data(cases[0].goods);
  ofRecharge.mutable_ordermodels(0)->set_limitnumnow(1);
  ofCards.add_ordermodels()->set_data(R"({"moduleId": 102, "moneyGame": "6元"})");
  push(ofRecharge);
  push(ofCards);
  EXPECT_FALSE(RedDotDataMgr::Main_Charge_isRead) << "the cards say nothing of it";
}
