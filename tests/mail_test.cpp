// The mail box: reading letters, taking what is attached to them once, and clearing up.
#include "server/mail.h"

#include "badges/RedDotDataMgr.h"
#include "engine/device.h"
#include "engine/text.h"
#include "game/Mail.pb.h"
#include "server/items.h"
#include "social/MailBox.h"
#include "social/MailCell.h"
#include "tests/support/town.h"
#include "ui/WindowManager.h"

using testing::ElementsAre;

class Mail : public InTown {
 protected:
  Bag& bag = player.of<Bag>();
  MailBag& letters = player.of<MailBag>();

  void openBox() {
    click("btnMail");
    ASSERT_TRUE(until([] { return bool(seen("mailNode")); }, 3));
    frames(0.6f);
  }
  static std::string text(const char* name) { return seen(name)->get<Text>()->text(); }
  static std::vector<std::string> titles() {
    std::vector<std::string> titles;
    for (const auto& cell : seen("letters")->find("view/content")->children())
      if (cell->active()) titles.push_back(cell->findDeep("title")->get<Text>()->text());
    return titles;
  }
  int stateOf(size_t letter) const { return letters.letters[letter].state; }
};

TEST_F(Mail, GivesWhatIsAttachedOnce) {
  EXPECT_FALSE(RedDotDataMgr::Main_Mail_isRead) << "letters wait for a newcomer";
  openBox();
  EXPECT_THAT(titles(), ElementsAre("欢迎来到雾岭", "丰收补给", "丰收市集兑换码", "邻居们想认识你"))
      << "what holds something comes first, then what stays longest";
  EXPECT_EQ(text("unreadNum"), "3") << "the first is read at once";
  EXPECT_EQ(stateOf(0), MailBag::Read);
  picture("mail");
  const double jewels = bag.count(Bag::Jewel), coins = bag.count(Bag::Coin);
  click("btnMailBonusGet");
  frames(1);
  EXPECT_EQ(bag.count(Bag::Jewel), jewels + 20);
  EXPECT_EQ(bag.count(Bag::Coin), coins + 2000);
  picture("mail_gained");
  MainButtonUi::_instance->CloseWindowUI(WindowType::BonusTip);
  frames(1);
  EXPECT_FALSE(seen("btnMailBonusGet"));
  EXPECT_TRUE(seen("cover"));
  picture("mail_taken");
  MailBox::request({1}, MailCell::MAIL_STATE::read_and_get);  // somebody who insists
  frames(0.5f);
  EXPECT_EQ(bag.count(Bag::Jewel), jewels + 20);
}

TEST_F(Mail, GivesOneLetterAfterTheOtherOnASlowLine) {
  openBox();
  const double jewels = bag.count(Bag::Jewel), wheat = bag.count(1001);
  server.setDelay(2);
  click("btnMailBonusGet");
  frames(0.5f);
  click("丰收补给");
  frames(0.5f);
  click("btnMailBonusGet");
  frames(5);
  EXPECT_EQ(bag.count(Bag::Jewel), jewels + 20);
  EXPECT_EQ(bag.count(1001), wheat + 10);
}

TEST_F(Mail, ShowsCodesAndClearsUp) {
  openBox();
  click("丰收市集兑换码");
  frames(0.5f);
  picture("mail_code");
  click("btnCopy");
  EXPECT_EQ(Device::copiedText(), "雾岭传说");
  click("btnQR");
  frames(0.3f);
  EXPECT_TRUE(seen("长期活动"));
  picture("mail_qr");
  click(seen("qrNode")->findDeep("close"));
  click("btnAllGet");
  frames(1);
  MainButtonUi::_instance->CloseWindowUI(WindowType::BonusTip);
  frames(1);
  EXPECT_THAT(letters.letters, testing::Each(testing::Field(&MailBag::Letter::state, MailBag::Taken)));
  EXPECT_TRUE(RedDotDataMgr::Main_Mail_isRead);
  click("btnAllDelete");
  ASSERT_TRUE(until([] { return bool(seen("信箱里还没有邮件")); }, 2));
  picture("mail_none");
}

TEST_F(Mail, ACodeThatNobodyHasSeenIsNotClearedUp) {
  openBox();
  click("btnAllGet");
  frames(1);
  MainButtonUi::_instance->CloseWindowUI(WindowType::BonusTip);
  frames(1);
  click("btnAllDelete");
  frames(1);
  EXPECT_THAT(titles(), ElementsAre("丰收市集兑换码"));
}

TEST_F(Mail, ANewLetterIsShownBeforeAnOldOneOfAnyNumber) {
  const int64_t later = server.millis() + 1'000'000;
  letters.opened = true;
  letters.letters = {
      {.id = 0, .state = MailBag::Taken, .title = "旧信", .expires = later},  // the first in an empty box
      {.id = 1, .title = "新信", .expires = later}};
  openBox();
  EXPECT_EQ(MailBox::current->info->title(), "新信");
}

// Such as all of a pass that was bought and forgotten.
TEST_F(Mail, HowMuchEverIsAttachedCanBeSeen) {
  MailBag::Letter letter{.id = 9, .title = "通行证", .expires = server.millis() + 1'000'000'000'000};
  for (int crop = 1001; crop <= 1015; ++crop) letter.rewards[crop] = crop;
  letters.letters.push_back(letter);
  openBox();
  click("通行证");
  frames(0.5f);
  picture("mail_much");
  const Ref<SceneObject> strip = seen("attached");
  for (int pull = 0; pull < 4; ++pull) drag(middleOf(*strip), {-500, 0});
  frames(1);
  const auto attached = strip->find("view/content")->children();
  ASSERT_EQ(attached.size(), letter.rewards.size());
  EXPECT_LT(middleOf(*attached.back()).x, middleOf(*seen("btnMailBonusGet")).x);
  picture("mail_rest");
  const float first = middleOf(*attached.front()).x;
  click("欢迎来到雾岭");
  frames(1);
  EXPECT_GT(middleOf(*strip->find("view/content")->children().front()).x, first)
      << "the next one from its start";
}

TEST_F(Mail, TellsHowLongALetterStays) {
  const std::pair<int64_t, const char*> cases[] = {
      {86400, "1天之后过期"},
      {86399, "<color=red>23小时之后过期</color>"},
      {3600, "<color=red>1小时之后过期</color>"},
      {3599, "<color=red>1小时内过期</color>"},
      {0, "<color=red>邮件已过期</color>"},
  };
  for (const auto& [left, text] : cases) EXPECT_EQ(MailCell::expiry(left), text);
}

TEST_F(Mail, ACodeWithoutDetailsLeavesNothingOfTheOneBefore) {
  openBox();
  const auto show = [](const std::string& annex) {
    auto info = std::make_shared<MailInfo>();
    info->set_annextype(1);
    info->set_annexinfo(annex);
    MailBox::instance->showMail(info);
    MailBox::instance->onClickShowQRCode(true);
  };
  show(R"({"phone": 123, "startTime": "1790000000000", "endTime": 1790864000000, "exchangeCode": "A1"})");
  EXPECT_EQ(text("qrPhoneText"), "联系电话：123");
  EXPECT_EQ(text("qrTimeText"), "活动时间 2026年9月21日—2026年10月1日");
  for (const char* broken : {"{}", "[1]", "no object"}) {
    show(broken);
    EXPECT_EQ(text("qrPhoneText"), "") << broken;
    EXPECT_EQ(text("qrTimeText"), "长期活动") << broken;
    EXPECT_EQ(MailBox::instance->exchangeCode, "") << broken;
  }
}
