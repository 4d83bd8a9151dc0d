// Notices of events, and the announcements that cross the main screen.
#include "badges/RedDotDataMgr.h"
#include "core/PlayerPrefsOverride.h"
#include "engine/text.h"
#include "game/Notice.pb.h"
#include "server/items.h"
#include "server/notices.h"
#include "social/EventNotice.h"
#include "social/MarqueeManager.h"
#include "social/NoticeCell.h"
#include "tests/support/town.h"
#include "ui/WindowManager.h"

class NoticeBoard : public InTown {
 protected:
  void SetUp() override {
    announceEvents(server);
    InTown::SetUp();
  }
  static bool open() { return bool(seen("autoTag")); }
  void closeIt() {
    click(seen("autoTag")->parent()->findDeep("close"));
    frames(0.6f);
  }
  void lookAgain() {
    MainButtonUi::_instance->checkEventNotice(true);
    frames(1);
  }
};

TEST_F(NoticeBoard, OpensWithTheTownAndHasAPresent) {
  ASSERT_TRUE(until([] { return open(); }, 10));
  ASSERT_TRUE(until([] { return bool(seen("msgPicture")); }, 5)) << "the picture has come";
  frames(1);
  picture("notice");
  Bag& bag = player.of<Bag>();
  const double jewels = bag.count(Bag::Jewel);
  EXPECT_FALSE(RedDotDataMgr::Main_Notice_isRead);
  click("btnGet");
  frames(1);
  EXPECT_EQ(bag.count(Bag::Jewel), jewels + 10);
  MainButtonUi::_instance->CloseWindowUI(WindowType::BonusTip);
  frames(1);
  EXPECT_FALSE(seen("btnGet")) << "once";
  EXPECT_TRUE(RedDotDataMgr::Main_Notice_isRead);
  click("btnNextBase");
  frames(1);
  EXPECT_FALSE(open());
  EXPECT_EQ(bag.count(Bag::Jewel), jewels + 10);
}

TEST_F(NoticeBoard, StaysAwayForADayWhenAsked) {
  ASSERT_TRUE(until([] { return open(); }, 10));
  closeIt();
  lookAgain();
  ASSERT_TRUE(open()) << "nobody has said that it was enough";
  click("autoTag");
  closeIt();
  lookAgain();
  EXPECT_FALSE(open());
  MainButtonUi::_instance->checkEventNotice(false);
  frames(1);
  EXPECT_TRUE(open()) << "the player wants to see it";
  closeIt();
  PlayerPrefsOverride::SetString("event_notice_time", "yesterday");
  lookAgain();
  EXPECT_TRUE(open());
}

TEST_F(NoticeBoard, IsNotOpenedByWhatTheWindowHasAskedFor) {
  ASSERT_TRUE(until([] { return open(); }, 10));
  frames(1);
  server.setDelay(2);
  EventNotice::instance->askAgain();
  closeIt();
  frames(3);
  EXPECT_FALSE(open());
}

TEST_F(NoticeBoard, IsEmptyWhenTheLastNoticeHasGone) {
  ASSERT_TRUE(until([] { return seen("msgPicture") && seen("btnGet"); }, 10));
  EventNotice::instance->updateNoticeList(std::make_shared<NoticeListRes>());
  frames(1);
  EXPECT_TRUE(seen("暂无公告"));
  EXPECT_FALSE(seen("msgPicture") || seen("btnGet"));
  closeIt();
  EXPECT_FALSE(open());
}

TEST_F(NoticeBoard, AlwaysHasAWayOut) {
  ASSERT_TRUE(until([] { return open(); }, 10));
  frames(1);
  const auto show = [&](int activity, const std::string& picture) {
    auto info = std::make_shared<NoticeInfo>();
    info->set_acitityid(activity);
    info->set_imgurl(picture);
    info->set_state(1);
    info->add_rewards()->set_itemid(Bag::Jewel);
    EventNotice::instance->showNotice(info);
    frames(1);
  };
  const std::string there = server.address() + "/notice?picture=market";
  show(103, there);
  EXPECT_TRUE(seen("SpringFestival"));
  EXPECT_FALSE(seen("btnNextBase"));
  picture("notice_activity");
  show(103, server.address() + "/notice?picture=nothing");
  EXPECT_TRUE(seen("页面迷路了"));
  EXPECT_TRUE(seen("autoTag")->parent()->find("close")->active());
  EXPECT_TRUE(seen("btnGet")) << "the present can be had without it";
  for (const auto& [activity, leadsOut] :
       {std::pair(103, "btnNext"), {5, "btnNextBase"}, {0, "btnNextBase"}}) {
    show(activity, "");
    EXPECT_TRUE(seen(leadsOut)) << activity;
  }
}

TEST_F(NoticeBoard, OffersAllThatTheServerTells) {
  ASSERT_TRUE(until([] { return open(); }, 10));
  frames(1);
  click("冰雪节");
  frames(1);
  EXPECT_TRUE(seen("msgPicture"));
  picture("notice_snow");
  EXPECT_FALSE(EventNotice::current->object().findDeep("redDotItem")->active()) << "it has been read";
  auto list = std::make_shared<NoticeListRes>();
  for (const char* title : {"金秋市集", "冰雪节", "新店开张"}) {
    NoticeInfo& info = *list->add_infos();
    info.set_id(list->infos_size());
    info.set_title(title);
    info.set_state(1);
    info.add_rewards()->set_itemid(Bag::Jewel);
  }
  list->mutable_infos(0)->set_imgurl(server.address() + "/notice?picture=market");
  EventNotice::instance->updateNoticeList(list);
  frames(1);
  picture("notice_list");
  click("冰雪节");
  frames(1);
  EXPECT_EQ(EventNotice::currentInfo->id(), 2);
  EXPECT_EQ(seen("message")->get<Text>()->text(), "冰雪节") << "it has no picture";
  EXPECT_TRUE(seen("btnNextBase"));
}

TEST_F(NoticeBoard, AnAnnouncementBeginsAnewInAnotherTown) {
  ASSERT_TRUE(until([] { return open(); }, 10));
  closeIt();
  const MarqueeManager& marquee = *MarqueeManager::instance;
  ASSERT_TRUE(until([&] { return marquee.moving; }, 8));
  frames(4);
  command("visit");
  ASSERT_TRUE(until([] { return covered(); }, 5));
  ASSERT_TRUE(until([] { return !covered(); }, 60));
  frames(0.2f);
  EXPECT_TRUE(marquee.moving);
  EXPECT_GT(seen("tips")->position().x, marquee.contentlength / 2) << "from the right edge";
}

TEST_F(NoticeBoard, AnnouncementsCrossTheScreenByLevel) {
  ASSERT_TRUE(until([] { return open(); }, 10));
  closeIt();
  const MarqueeManager& marquee = *MarqueeManager::instance;
  ASSERT_TRUE(until([&] { return marquee.moving; }, 8)) << "a greeting";
  frames(5);
  picture("marquee");
  protocol::MarqueeRes news;
  for (const auto& [text, level, passes] :
       {std::tuple("第五级", 5, 1), std::tuple("太高", 99, 1), std::tuple("第一级", 1, 2)}) {
    auto& info = *news.add_infos();
    info.set_context(text);
    info.set_level(level);
    info.set_showtime(passes);
  }
  push(news);
  std::vector<std::string> shown;
  const auto look = [&] {
    const Ref<SceneObject> tips = seen("tips");
    const std::string text = tips ? tips->get<Text>()->text() : "";
    if (shown.empty() || shown.back() != text) shown.push_back(text);
    return text.empty();
  };
  ASSERT_TRUE(until(look, 120));
  EXPECT_THAT(shown, testing::ElementsAre(server.of<Notices>().announcements[0], "第一级", "第五级", ""));
}
