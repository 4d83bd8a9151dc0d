// What lights the badges of the main screen, and where they are seen.
#include "badges/RedDotDataMgr.h"
#include "badges/RedDotNormalStore.h"
#include "badges/RedDotSystem.h"
#include "badges/TipsManager.h"
#include "game/General.pb.h"
#include "main/MainMenuManager.h"
#include "social/TalkManager.h"
#include "task/Guide.h"
#include "task/RecommendTaskManager.h"
#include "tests/support/town.h"
#include "ui/WindowManager.h"

using Data = RedDotDataMgr;
using Key = Pim::RedDotDefine;
using Pim::RedDotSystem;
using testing::ElementsAre;
using testing::IsEmpty;

namespace Pim {
void PrintTo(RedDotDefine badge, std::ostream* out) {
  *out << enumName(badge);
}
}  // namespace Pim

namespace {

const auto& nodes = RedDotSystem::mRedDotLogicDic;

std::vector<Key> lit() {
  std::vector<Key> all;
  for (const auto& [key, node] : nodes)
    if (node.redDotActive) all.push_back(key);
  return all;
}

void refreshAll() {
  for (const auto& [key, node] : nodes) RedDotSystem::UpdateRedDotState(key);
}

}  // namespace

class UiBadges : public InTown {
 protected:
  using Info = std::array<int, 3>;  // what kind, which of it, and whether something waits

  void tell(const std::vector<Info>& infos) {
    protocol::RedPointRes news;
    for (const auto& [type, id, show] : infos) {
      auto& info = *news.add_infos();
      info.set_type(type);
      info.set_id(id);
      info.set_show(show);
    }
    push(news);
  }
  static bool marked(const std::string& button) {
    const Ref<SceneObject> badge = seen(button)->parent()->find("badge");
    return badge && badge->activeInScene();
  }
};

TEST_F(UiBadges, TheServerLightsThemAndPutsThemOut) {
  tell({{1, 0, 0}, {7, 0, 0}});  // letters and a neighbour wait for every newcomer
  for (const char* button : {"邮件", "商店", "好友", "伙伴"}) EXPECT_FALSE(marked(button)) << button;
  tell({{1, 0, 1}, {2, 0, 1}, {4, 0, 1}, {7, 0, 1}});
  for (const char* button : {"邮件", "商店", "好友", "更多"}) EXPECT_TRUE(marked(button)) << button;
  EXPECT_FALSE(marked("伙伴"));
  click("更多");
  frames(1);
  picture("badges");
  tell({{1, 0, 0}, {4, 0, 0}, {7, 0, 0}});
  EXPECT_FALSE(marked("邮件"));
}

TEST_F(UiBadges, EachWordOfTheServerHasItsFlag) {
  const struct {
    Info info;
    bool* flag;
    std::vector<Key> badges;
  } cases[] = {
      {{1, 0, 1}, &Data::Main_Mail_isRead, {Key::MainMail, Key::MainBaseBtn}},
      {{2, 0, 1}, &Data::Main_Notice_isRead, {Key::MainNotice, Key::MainBaseBtn}},
      {{3, 11, 1}, &Data::Main_Task_isRead, {Key::MainTask}},
      {{3, 12, 1}, &Data::Main_AchievementTask_isRead, {Key::MainAchieve, Key::MainBaseBtn}},
      {{4, 0, 1}, &Data::Main_Shop_isRead, {Key::MainShop}},
      {{5, 1, 1}, &Data::Main_Welfare_isRead, {Key::MainWelfare}},
      {{6, 5, 1}, &Data::Main_DailyProgress_isRead, {Key::MainTask}},
      {{7, 0, 1},
       &Data::Main_FriendApply_isRead,
       {Key::MainNewFriend}},  // the base button waits for its turn
      {{5, 3, 1}, nullptr, {}},
      {{6, 4, 1}, nullptr, {}},
      {{9, 0, 1}, nullptr, {}},
      {{1000, 0, 1}, nullptr, {}},
  };
  for (const int guide : {6, 7, 15}) Guide::guidelist[guide] = 1;
  for (const auto& [info, flag, badges] : cases) {
    SCOPED_TRACE(str(info[0], " ", info[1]));
    Data::Clear();
    refreshAll();
    EXPECT_THAT(lit(), IsEmpty());
    tell({info});
    if (flag) EXPECT_FALSE(*flag);
    EXPECT_THAT(lit(), testing::UnorderedElementsAreArray(badges));
  }
}

// The first visit is the guide's, so these wait even when nothing has come.
TEST_F(UiBadges, SomeWaitForTheirGuide) {
  Guide::guidelist.clear();
  Data::Clear();
  refreshAll();
  EXPECT_THAT(lit(), ElementsAre(Key::MainTask, Key::MainTrain, Key::MainPort));
}

TEST_F(UiBadges, CountWhatThePlayerHasNotSeen) {
  Data::Clear();
  Data::BUilding_BreedDic = {{"201", true}, {"202", false}, {"203", false}};
  Data::BUilding_FactoryDic = {{"101", false}};
  RedDotSystem::UpdateRedDotState(Key::BUilding_Breed);
  EXPECT_EQ(nodes.at(Key::BUilding_Breed).redDotCount, 2);
  EXPECT_EQ(nodes.at(Key::MainBuilding).redDotCount, 3);  // the whole menu, likewise
  EXPECT_TRUE(seen("3"));
  EXPECT_EQ(RedDotSystem::GetChildNodeRedDotCount(Key::MainBuilding), 3);

  Data::Main_RecommendTaskDic = {{"RecommendTask1", false}};
  RedDotSystem::UpdateRedDotState(Key::MainRecommendTask);
  EXPECT_EQ(nodes.at(Key::MainRecommendTask).redDotCount, 1);
}

TEST_F(UiBadges, TheTownShowsWhatTheShopAndTheWarehouseHave) {
  const auto shop = UBuildingManager::building(Tarn::CommonVariable::ShopBuildingId);
  const auto warehouse = UBuildingManager::building(Tarn::CommonVariable::InventoryBuildingId);
  Data::Main_Shop_isRead = Data::Main_Invetroy_isUnEnought = false;
  refreshAll();
  EXPECT_TRUE(shop->ShopFlush->active());
  EXPECT_TRUE(warehouse->InventoryUp->active());
  Tarn::UserData::level = MainMenuManager::GetInventoryUnlockLevel() - 1;
  refreshAll();
  EXPECT_FALSE(warehouse->InventoryUp->active());
}

// The town is built anew.
TEST_F(UiBadges, TheShopIsStillMarkedAfterAVisit) {
  tell({{4, 0, 1}});
  command("visit");
  ASSERT_TRUE(until([] { return Tarn::UserData::IsVisitor && !covered(); }));
  command("home");
  ASSERT_TRUE(until([] { return !Tarn::UserData::IsVisitor && !covered(); }));
  EXPECT_TRUE(UBuildingManager::building(Tarn::CommonVariable::ShopBuildingId)->ShopFlush->active());
}

// --- The window that suggests the next step ---

TEST_F(UiBadges, TheNextStepLeadsToWhatMattersMost) {
  MainButtonUi& main = *MainButtonUi::_instance;
  const auto shows = [](int window) {
    const Ref<BaseWindow> made = MainButtonUi::Window[window];
    return made && made->object().activeInScene();
  };
  using W = WindowType;
  const struct {
    bool shop, land, warehouse;
    std::string text;
    int opens;
  } cases[] = {
      {true, false, true, "仓库已刷新", W::Shop},
      {false, false, true, "仓库可升级", W::Inventory},
      {false, true, true, "有新地块可解锁", W::UnlockWindow},
      {false, false, false, "", W::NONE},
  };
  for (const auto& [shop, land, warehouse, text, opens] : cases) {
    SCOPED_TRACE(text);
    Data::Main_Shop_isRead = !shop;
    Data::Main_UnLockDiKuai_isUnEnought = !land;
    Data::Main_Invetroy_isUnEnought = !warehouse;
    refreshAll();
    main.OpenRedDotTips();
    frames(1);
    if (!text.empty()) EXPECT_TRUE(seen(text));
    if (warehouse && shop) picture("nextStep");
    click("去看看");
    frames(2);
    EXPECT_FALSE(shows(W::RedDotTips));
    if (opens >= 0) EXPECT_TRUE(shows(opens));
    main.CloseAllWnd();
    frames(1);
  }
}
