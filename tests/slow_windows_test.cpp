// Windows whose answers are late, or never come.
#include "activity/BaseBtn.h"
#include "activity/WelfareManager.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "main/MainMenuManager.h"
#include "map/URoadManager.h"
#include "net/MsgManager.h"
#include "server/notices.h"
#include "social/Friend.h"
#include "tests/support/spending.h"
#include "ui/WindowManager.h"

class SlowWindows : public InTown {
 protected:
  using W = WindowType;
  struct Way {
    int window;
    void (*open)(MainButtonUi&);
  };
  static constexpr Way all[] = {
      {W::FriendWnd, [](MainButtonUi& main) { main.showFriendWnd(); }},
      {W::MailBox, [](MainButtonUi& main) { main.showMailBox(); }},
      {W::steal, [](MainButtonUi& main) { main.OpenSteal(); }},
      {W::Share, [](MainButtonUi& main) { main.openShare(); }},
      {W::Rank, [](MainButtonUi& main) { main.showRank(2); }},
      {W::SnowseasonWnd, [](MainButtonUi& main) { main.openSnowSeasonWnd(); }},
      {W::ActiveTicket, [](MainButtonUi& main) { main.OpenActiveTicket(); }},
      {W::AnnualPassWnd, [](MainButtonUi& main) { main.OpenAnnualPass(); }},
      {W::MonthlyCardWnd, [](MainButtonUi& main) { main.OpenMonthlyCard(); }},
      {W::Welfare, [](MainButtonUi& main) { main.ShowWelfare(); }},
  };
  static MainButtonUi& main() { return *MainButtonUi::_instance; }
  static bool open(int window) { return bool(MainButtonUi::opened<BaseWindow>(window)); }
};

TEST_F(SlowWindows, HaveAWayOutAndDontComeByThemselves) {
  WelfareManager::autoShow = true;  // the presents have greeted the player today
  server.setDelay(10);
  for (const Way& way : all) {
    SCOPED_TRACE(way.window);
    way.open(main());
    frames(1);
    if (open(way.window)) click("close");
    EXPECT_TRUE(until([&] { return main().isMainUI(); }, 8)) << "the main screen can be used again";
  }
  frames(15);
  for (const Way& way : all) EXPECT_FALSE(open(way.window)) << way.window << " is opened by a late answer";
  server.setDelay(0);
  for (const Way& way : all) {
    SCOPED_TRACE(way.window);
    way.open(main());
    EXPECT_TRUE(until([&] { return open(way.window); }, 2)) << "and all can be opened again";
    frames(0.6f);
    click("close");
    frames(0.6f);
  }
}

// Those that appear only with an answer.
TEST_F(SlowWindows, DontComeOverWhatThePlayerHasOpenedSince) {
  constexpr Way late[] = {
      {W::Market, [](MainButtonUi& main) { main.OpenMarket(nullptr); }},
      {W::SnowseasonWnd, [](MainButtonUi& main) { main.openSnowSeasonWnd(); }},
      {W::AnnualPassWnd, [](MainButtonUi& main) { main.OpenAnnualPass(); }},
      {W::NoticeBox, [](MainButtonUi& main) { main.checkEventNotice(false); }},
  };
  constexpr void (*others[])() = {
      [] { main().openInventory(); }, [] { main().OpenGenrepanel(); },
      [] { Tarn::URoadManager::Instance()->StartRoadEdit(true); },
      [] { main().CloseAllWnd(); },  // for the celebration of a new level
  };
  server.serve([&] { announceEvents(server); });
  command("level 30");
  frames(3);
  main().CloseAllWnd();
  server.setDelay(0.8);
  for (const Way& way : late) {
    SCOPED_TRACE(way.window);
    for (const auto& other : others) {
      way.open(main());
      frames(0.4f);
      other();
      frames(4);
      EXPECT_FALSE(open(way.window));
      main().CloseAllWnd();
      main().CloseBuild();
      Tarn::URoadManager::Instance()->CancelRoadOperation();
      frames(1);
    }
    way.open(main());
    EXPECT_TRUE(until([&] { return open(way.window); }, 4)) << "whoever waits gets it";
    frames(1);
    main().CloseAllWnd();
    frames(1);
  }
}

TEST_F(SlowWindows, ComeHoweverLongEachAnswerTakes) {
  command("level 30");
  frames(3);
  main().CloseAllWnd();
  frames(1);
  server.setDelay(3);
  main().openSnowSeasonWnd();
  EXPECT_TRUE(until([] { return open(W::SnowseasonWnd); }, 12));
}

TEST_F(SlowWindows, OfferNothingBeforeItIsKnown) {
  WelfareManager::autoShow = true;
  server.setDelay(10);
  main().ShowWelfare();
  frames(1.5f);
  picture("slow_welfare");
  EXPECT_TRUE(seen("第7天"));
  for (const char* state : {"补签", "领取", "checkImage"}) EXPECT_FALSE(seen(state)) << state;
  for (const char* present : {"累签", "box3"}) click(present);
  click(seen("box3")->parent()->inChildren<BaseBtn>()[0]->object());
  for (const char* claim : {"SginSourceRewardReq", "SginBaseRewardReq"})
    EXPECT_THAT(log, testing::Not(testing::Contains(str("发送消息：", claim))));
  click("close");
  frames(1);
  main().OpenPrivilege();
  frames(1.5f);
  picture("slow_privilege");
  EXPECT_TRUE(seen("小镇达人"));
  EXPECT_FALSE(seen("300")) << "it is sold for money";
  click("close");
  frames(1);
  main().openHeroShop(UBuildingManager::buildingforTypeDic.at(BuildingType::rencaishichang));
  frames(1.5f);
  EXPECT_TRUE(seen("人才市场"));
  EXPECT_FALSE(seen("btnBuy"));
  click("close");
  frames(1);
  main().showMailBox();
  frames(1.5f);
  EXPECT_TRUE(seen("邮件"));
  EXPECT_FALSE(seen("信箱里还没有邮件"));
  click("close");
  frames(1);
  main().openPort();
  frames(2);
  EXPECT_TRUE(seen("港口"));
  EXPECT_FALSE(seen("未开启"));
}

TEST_F(SlowWindows, SellNothingBeforeItsPriceIsKnown) {
  server.setDelay(0.3);
  main().OpenMonthlyCard();
  frames(0.5f);
  server.setDelay(3);  // for the second answer
  EXPECT_TRUE(until([] { return bool(seen("btnBuy")); }, 8));
  EXPECT_TRUE(seen("28元"));
}

TEST_F(SlowWindows, AVisitWithoutAnAnswerHoldsNothingBack) {
  main().showFriendWnd();
  frames(1);
  server.game().silent = true;
  auto host = std::make_shared<PlayerMsg>();
  host->set_playerid(neighbour);
  Friend::instance->visit(host);
  frames(3);
  EXPECT_FALSE(Tarn::MsgManager::KeyMsgOver);
  EXPECT_TRUE(until([] { return Tarn::MsgManager::KeyMsgOver.load(); }, 15));
}

// --- Presents: each is claimed once ---

namespace {

void openSigns(SpendsOnce& town) {
  town.click("btnSign");
  town.until([&] { return bool(town.seen("newWelfareToggleGroup")); }, 3);
  town.frames(1);
}
// What the mayor wants first.
void sowWheat(SpendsOnce& town) {
  for (int field = 0; field < 6; ++field) {
    protocol::BuildingSynthesisReq request;
    request.set_buildingid(UBuildingManager::gengdiList.at(size_t(field)));
    request.set_index(1);
    request.set_synthesisid(1001);
    Net::send(request);
  }
  town.frames(0.5f);
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(
    Presents, SpendsOnce,
    testing::Values(SpendingButton{"SignIn", MSG::SginBaseRewardReq, openSigns, "btnGet"},
                    SpendingButton{"TimeOnline", MSG::OnlineRewardReceiveReq,
                                   [](SpendsOnce& town) {
                                     openSigns(town);
                                     town.click("在线奖励");
                                     town.frames(70);
                                   },
                                   "canReceive"},
                    SpendingButton{"Letter", MSG::MailHandleReq,
                                   [](SpendsOnce& town) {
                                     town.click("btnMail");
                                     town.until([&] { return bool(town.seen("btnMailBonusGet")); }, 3);
                                     town.frames(1);
                                   },
                                   "btnMailBonusGet"},
                    SpendingButton{"Notice", MSG::NoticeHandleReq,
                                   [](SpendsOnce& town) {
                                     town.server.serve([&] { announceEvents(town.server); });
                                     town.frames(3);
                                     MainButtonUi::_instance->checkEventNotice(false);
                                     town.until([&] { return bool(town.seen("msgPicture")); }, 5);
                                     town.frames(1);
                                   },
                                   "领取"},
                    SpendingButton{"GoodsForTickets", MSG::SmallGameTicketTaskReceiveReq,
                                   [](SpendsOnce& town) {
                                     town.click("抓抓乐");
                                     town.until([&] { return bool(town.seen("领门票")); }, 5);
                                     town.click("领门票");
                                     town.frames(1);
                                   },
                                   "btnGet",
                                   [](SpendsOnce& town) {  // the first can be had
                                     const Ref<SceneObject> row = town.seen("btnGet")->parent();
                                     town.click(row->parent()->child(0).find("btnGet"));
                                   }},
                    SpendingButton{"SnowTask", MSG::TaskGetRewardReq,
                                   [](SpendsOnce& town) {
                                     town.click("btnSnowSeason");
                                     town.until([&] { return bool(town.seen("种植小麦8次")); }, 5);
                                     town.frames(1);
                                   },
                                   "领取"},
                    SpendingButton{"DailyTask", MSG::TaskGetRewardReq,
                                   [](SpendsOnce& town) {
                                     town.click("任务");
                                     town.frames(1);
                                   },
                                   "领取"},
                    SpendingButton{"RecommendedTask", MSG::TaskGetRewardReq,
                                   [](SpendsOnce& town) {
                                     town.command("item 1002 8");
                                     town.click("推荐");
                                     town.frames(4);
                                   },
                                   "领取",
                                   [](SpendsOnce& town) {  // it is away for a while
                                     town.seen("领取") ? town.click("领取") : town.press(Input::pointer());
                                   }},
                    SpendingButton{"MayorsTask", MSG::TaskGetRewardReq,
                                   [](SpendsOnce& town) {
                                     sowWheat(town);
                                     town.click("镇长");
                                     town.frames(1);
                                   },
                                   "领取奖励"},
                    SpendingButton{"MayorsBubble", MSG::TaskGetRewardReq, sowWheat, "有主线任务已完成"}),
    SpendsOnce::name);
