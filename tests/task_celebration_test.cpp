// What is celebrated: rewards, catches, tasks, levels and more land.
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "game/Fishing.pb.h"
#include "game/Item.pb.h"
#include "inventory/BonusTip.h"
#include "task/Achievement.h"
#include "tests/support/town.h"
#include "toast/GetItem.h"
#include "toast/ToastManager.h"
#include "toast/ask.h"

class TaskCelebration : public InTown {
 protected:
  static constexpr int jewel = 1, coin = 2, wheat = 1001, heroPiece = 24101;

  static protocol::ItemShowRes notice(int type, const std::vector<std::pair<int, double>>& items) {
    protocol::ItemShowRes shown;
    shown.set_showtype(type);
    for (const auto& [id, num] : items) {
      protocol::ItemInfo& item = *shown.add_items();
      item.set_itemid(id);
      item.set_num(num);
    }
    return shown;
  }
  static size_t flying() { return ToastManager::Instance->object().inChildren<GetItem>().size(); }
};

TEST_F(TaskCelebration, RewardsFlyToTheirPlaces) {
  push(notice(1, {{coin, 12500}, {wheat, 8}, {heroPiece, 5}, {jewel, 1}}));
  picture("bonusOpening");
  frames(0.7f);
  EXPECT_TRUE(seen("x12500"));
  EXPECT_TRUE(CameraManager::instance->IsUsingUI) << "the town stays where it is";
  picture("bonus");
  click("收下");
  EXPECT_EQ(flying(), 4u);
  frames(0.3f);
  picture("bonusFlying");
  frames(2);
  EXPECT_FALSE(seen("BonusTip"));
  EXPECT_FALSE(CameraManager::instance->IsUsingUI);

  std::vector<std::pair<int, double>> many;
  for (const auto& [id, item] : ItemJsonData::dataDic)
    if (many.size() < 36) many.push_back({id, 5});
  push(notice(2, many));
  frames(1);
  EXPECT_TRUE(seen("收回物品"));
  picture("bonusMany");
  click("收下");
  frames(2);
  EXPECT_FALSE(seen("BonusTip")) << "its button is on the screen, however much there is";
}

TEST_F(TaskCelebration, NothingIsForgottenThatComesWhileARewardIsRead) {
  for (const auto& [item, count] : {std::pair{coin, 5}, {wheat, 3}, {jewel, 7}})
    push(notice(1, {{item, count}}));
  frames(1);
  EXPECT_FALSE(seen("x3"));
  click("收下");
  frames(1);
  EXPECT_TRUE(seen("x3"));
  EXPECT_TRUE(seen("x7"));
}

TEST_F(TaskCelebration, RewardsLieOverAHelpTextThatIsBeingRead) {
  for (const bool reads : {false, true}) {
    if (reads) MainButtonUi::_instance->showHelp(Tarn::Ids::TipType::helpPort);
    frames(1);
    push(notice(1, {{coin, 5}}));
    frames(1);
    click("收下");
    frames(1);
    EXPECT_FALSE(seen("BonusTip"));
  }
}

// What comes next has the same button in the same place.
TEST_F(TaskCelebration, WhoTapsTwiceHasClosedOnlyWhatHeHasSeen) {
  const struct {
    const char* button;
    std::function<void()> show;  // two, one after the other
  } all[] = {{"收下",
              [this] {
                push(notice(1, {{coin, 5}}));
                push(notice(1, {{wheat, 3}}));
              }},
             {"太棒了",
              [this] {
                command("task 11001");
                command("task 11002");
              }},
             {"确定", [] { tellPlayer("第一", [] { tellPlayer("第二"); }); }}};
  for (const auto& [button, show] : all) {
    SCOPED_TRACE(button);
    show();
    frames(1);
    const Vec2 place = middleOf(*seen(button));
    tapOn(place, 2, 0.4f);
    frames(1);
    EXPECT_TRUE(seen(button));
    tapOn(place, 1, 1);
    EXPECT_FALSE(seen(button));
  }
}

TEST_F(TaskCelebration, ANewFishIsMarked) {
  protocol::FishingResultRes result;
  result.add_item(6001);
  result.add_newitem(6001);
  MainButtonUi::_instance->showBonusTip(std::make_shared<protocol::FishingResultRes>(result));
  frames(0.6f);
  EXPECT_TRUE(seen("新发现"));
  picture("fish");
  result.clear_newitem();
  MainButtonUi::_instance->showBonusTip(std::make_shared<protocol::FishingResultRes>(result));
  frames(0.6f);
  EXPECT_FALSE(seen("新发现"));
}

// The server tells of two more tasks while the first is still celebrated.
TEST_F(TaskCelebration, OfTwoTasksThatWaitTheLaterOneIsShown) {
  command("task 11001");
  picture("taskOpening");
  frames(0.8f);
  picture("task");
  const std::string first =
      ToastManager::Instance->achievement->object().findDeep("Tip")->get<Text>()->text();
  command("task 11002");
  command("task 11003");
  command("task 424242");
  EXPECT_TRUE(seen(first));
  click("太棒了");
  frames(0.8f);
  EXPECT_FALSE(seen(first));
}

TEST_F(TaskCelebration, ANewLevelSaysWhatItBrings) {
  Tarn::UserData::level = 10;
  push(notice(3, {{coin, 500}, {jewel, 5}}));
  frames(1);
  picture("level");
  EXPECT_TRUE(seen("您已升级到10级"));
  EXPECT_TRUE(seen("蛋糕"));
  EXPECT_TRUE(seen("风车"));
  EXPECT_FALSE(seen("x2"));  // there may be as many windmills as one likes

  bool askedForLand = false;  // scripts may have a say there
  const char* const land = "UBuildingManager.checkAreaUnlock";
  Hotfix::fill(land, [&](const Values&) {
    askedForLand = true;
    return Hotfix::original()({});
  });
  Tarn::UserData::isLevelUp = true;
  click("太棒了");
  frames(1);
  Hotfix::fill(land, nullptr);
  EXPECT_TRUE(askedForLand);

  Tarn::UserData::level = 12;
  push(notice(3, {}));
  frames(1);
  picture("levelMany");
  EXPECT_TRUE(seen("奶酪"));
  EXPECT_FALSE(seen("蛋糕"));
  ToastManager::Instance->showAchievement(Achievement::Expand, "expanIcon", "", nullptr);
  frames(1);
  picture("land");
}
