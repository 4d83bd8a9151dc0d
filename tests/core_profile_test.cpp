// What the client knows of its player, and how the town comes to show itself.
#include "core/PlayerPrefsOverride.h"
#include "core/tables/item.h"
#include "engine/bridge.h"
#include "engine/markup.h"
#include "engine/text.h"
#include "game/General.pb.h"
#include "task/Guide.h"
#include "tests/support/town.h"

using Tarn::CommonVariable;
using Tarn::UserData;

namespace {

// Opens the makers' shop, or doesn't.
struct ShopPhone : Phone {
  std::string answer;
  Texts asked;

  explicit ShopPhone(std::string answer) : answer(std::move(answer)) {}
  // Keeps the arguments for the test to look at. The test changes answer between calls, so one
  // phone can both open the shop and refuse to.
  Value call(const std::string&, const std::string&, const Texts& arguments) override {
    asked = arguments;
    return toValue(answer);
  }
};

}  // namespace

using CoreProfile = InTown;

TEST_F(CoreProfile, FollowsTheServer) {
  command("exp 10");
  EXPECT_EQ(UserData::exp, 10);
  // A reply without a name must leave the town's name alone; one with a name changes both the
  // stored name and the sign on the screen.
  protocol::ChangeNameRes renamed;
  push(renamed);  // without a name
  EXPECT_EQ(UserData::TownName(), "云上小镇");
  renamed.set_name("海边小镇");
  push(renamed);
  EXPECT_EQ(UserData::TownName(), "海边小镇");
  EXPECT_TRUE(seen("海边小镇"));
}

TEST_F(CoreProfile, ANewLevelIsCelebratedInTheOpenTown) {
  // With the inventory open, checkNoneWindow() is false. The new level has to close it before the
  // celebration is shown.
  MainButtonUi::_instance->openInventory();
  frames(1);
  ASSERT_FALSE(MainButtonUi::_instance->checkNoneWindow());
  command("level 13");
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
  EXPECT_EQ(UserData::ChgLevel, 13);
  EXPECT_TRUE(UserData::isLevelUp);
  EXPECT_TRUE(seen("您已升级到13级"));
  picture("levelUp");
  click("太棒了");
  EXPECT_FALSE(seen("您已升级到13级") || UserData::isLevelUp);

  // On a visit PlayerLevel() is the level of TargetFriend, 12, while Level() stays the player's
  // own, 13.
  protocol::PlayerMsg neighbour;
  neighbour.set_level(12);
  UserData::IsVisitor = true;
  UserData::TargetFriend = std::make_shared<protocol::PlayerMsg>(neighbour);
  EXPECT_EQ(UserData::PlayerLevel(), 12);
  EXPECT_EQ(UserData::Level(), 13);
}

// The level is held between 0 and 60. Without the upper bound, the panel opened below would walk
// through more than two billion levels.
TEST_F(CoreProfile, NoLevelIsBeyondTheLastOne) {
  protocol::LevelRes reply;
  reply.set_level(INT32_MAX);
  push(reply);
  EXPECT_EQ(UserData::Level(), 60);
  MainButtonUi::_instance->OpenGenrepanel();  // looks at each level up to the own one
  frames(0.5f);
  reply.set_level(-5);
  push(reply);
  EXPECT_EQ(UserData::Level(), 0);
}

// The name carries a size tag. It must be shown as plain characters: were the tag obeyed, the
// letters would have size 200 and the toast would be higher than 100.
TEST_F(CoreProfile, ATipShowsAPlayersNameAsItStands) {
  const std::string name = "<size=200>麦</size>";
  protocol::TipRes tip;
  tip.set_id(313);  // 剩余时间：%s
  tip.add_parameters(name);
  push(tip);
  const Ref<SceneObject> toast = seen("剩余时间：" + withoutTags(name));
  ASSERT_TRUE(toast);
  picture("toast_name");
  EXPECT_LT(toast->get<Text>()->preferredHeight(), 100);
}

TEST_F(CoreProfile, ADamagedTemplateEndsOnlyWhatNeedsIt) {
  const std::string story = "Prefab/UI/Guide/CG.prefab";
  // A bare object without children takes the place of the template. showCG must throw at the first
  // one it misses, and the caller can catch that.
  Assets::provide<SceneObject>(story, std::shared_ptr<SceneObject>(SceneObject::make("CG")));
  EXPECT_THROW(MainButtonUi::_instance->showCG(true, nullptr), MissingObject);
}

TEST_F(CoreProfile, TheTownShowsItselfOnceAfterSevenReports) {
  // The seven reports of the town's own start are in by now. One more must not set off the opening
  // again.
  EXPECT_TRUE(CommonVariable::initOver());
  EXPECT_FALSE(CommonVariable::firstEvent);  // the way was clear: no guide, so the notices had their turn
  CommonVariable::checkDataInitOver();       // an eighth report
  frames(1);
  EXPECT_FALSE(covered());
  // Counting starts anew here: six reports are not enough, and the seventh turns initOver() true.
  CommonVariable::resetOver();
  for (int i = 0; i < 6; ++i) CommonVariable::checkDataInitOver();
  EXPECT_FALSE(CommonVariable::initOver());
  frames(1);
  EXPECT_FALSE(covered());
  CommonVariable::checkDataInitOver();
  EXPECT_TRUE(CommonVariable::initOver());
}

TEST_F(CoreProfile, ASpeedUpWithoutAPriceKeepsTheEarlierOne) {
  const int unit = CommonVariable::g_train_time_unit;
  EXPECT_GT(unit, 0);
  // The lookup gives the table's own row, so the edits below are what initTimeRate() reads. With
  // F_ratio at -1 the new F_item_type is not taken over either; with 2 it is.
  const auto row = TimeAccelerateJsonData::getItemData(CommonVariable::TIME_ACCELERATE::TRAIN);
  row->F_item_type = unit + 1;
  row->F_ratio = -1;
  CommonVariable::initTimeRate();
  EXPECT_EQ(CommonVariable::g_train_time_unit, unit);
  row->F_ratio = 2;
  CommonVariable::initTimeRate();
  EXPECT_EQ(CommonVariable::g_train_time_unit, unit + 1);
}

TEST_F(CoreProfile, TheMakersShopOpensOrSaysThatItCannot) {
  auto phone = std::make_unique<ShopPhone>("SUCCESS");
  // Taken before the pointer is moved into Phone::use, and good until that phone is replaced at
  // the end.
  ShopPhone& shop = *phone;
  Phone::use(std::move(phone));
  CommonVariable::callToMiniprogramByPath("pages/a", [] {}, "打开失败");
  EXPECT_EQ(shop.asked, (Phone::Texts{"wx-velmora", "gh-velmora", "0", "pages/a"}));
  // An opened shop leaves one callback waiting for the game to regain focus. The refusal adds
  // none, so the count stays at 1, and the message is shown instead.
  EXPECT_EQ(EventManager::onFocusCallbacks.size(), 1);
  shop.answer = "no";
  CommonVariable::callToMiniprogramByPath("pages/a", [] {}, "打开失败");
  frames();
  EXPECT_EQ(EventManager::onFocusCallbacks.size(), 1);
  EXPECT_TRUE(seen("打开失败"));
  Phone::use(nullptr);
}

// Each start begins before anybody has logged in.
TEST(CoreSettings, TheNextStartSoundsAsItWasLastPlayed) {
  constexpr int quiet = 7, loud = 8;
  // Player 0 stands for a start at which nobody has logged in yet.
  const auto play = [](int player) {
    UserData::userId = player;
    UserData::initVolumeData();
  };
  play(quiet);
  UserData::BGMSwitch = false;
  UserData::saveSetting();
  // quiet has switched the music off and loud has not. Each play(0) must take over the state of
  // the player before it: off after 7, on after 8, off again after 7.
  for (const int player : {quiet, loud, quiet}) {
    play(player);
    play(0);
    EXPECT_EQ(UserData::BGMSwitch, player == loud);
  }
}

TEST(CoreSettings, BelongToThePlayer) {
  // Set before the writes, since they go to the current player. A stored 2 counts as off just as 0
  // does, and player 7, who has stored nothing, gets the music on.
  UserData::userId = 120034;
  PlayerPrefsOverride::SetInt("bgmswitch", 0);
  PlayerPrefsOverride::SetInt("shakeswitch", 2);
  UserData::initVolumeData();
  EXPECT_FALSE(UserData::BGMSwitch || UserData::SHAKESwitch);
  UserData::userId = 7;
  UserData::initVolumeData();
  EXPECT_TRUE(UserData::BGMSwitch);
}
