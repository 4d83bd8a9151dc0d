// Ten minutes on a line that breaks every few seconds, while somebody plays as if nothing were the matter.
#include "tests/support/line.h"

#include <random>

#include "engine/button.h"
#include "engine/desktopPhone.h"
#include "engine/device.h"
#include "engine/loop.h"
#include "engine/time.h"
#include "inventory/InventoryManager.h"
#include "production/PlantIconManager.h"
#include "production/PlantManager.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/places.h"

using Manager = UBuildingManager;

namespace {

std::minstd_rand chance(20);
int upTo(int most) {
  return std::uniform_int_distribution<int>(0, most)(chance);
}

Line* line = nullptr;
double nextCut = 0;
int cuts = 0;

const bool cutting = Loop::at(Phase::Input, [] {
  if (!line || Clock::seconds() < nextCut) return;
  line->cut();
  ++cuts;
  nextCut = Clock::seconds() + 5 + upTo(10);
});

}  // namespace

class BadLine : public InTown {
 protected:
  Line toServer{server.game().port()};
  int level = player.of<Profile>().level = 40;  // opens every window
  double coins = player.of<Bag>().items[Bag::Coin].num = 1'000'000;

  void SetUp() override {
    InTown::SetUp();
    DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });
    Device::openAddressesBy([](const std::string&) {});
    ASSERT_TRUE(Net::NetManager::instance->connect("127.0.0.1", toServer.port));
    frames(1);
  }
  void TearDown() override { line = nullptr; }

  static MainButtonUi& main() { return *MainButtonUi::_instance; }

  // Whatever can be pressed in the open windows.
  void pressSomething() {
    std::vector<Ref<SceneObject>> buttons;
    for (const auto& group :
         {main().windowsGroup, main().frontWindowGroup, main().tipsGroup, main().AchievementGroup})
      for (const Button* one : group->inChildren<Button>())
        if (one->usable()) buttons.push_back(one->object());
    if (buttons.empty()) return;
    const Ref<SceneObject> button = buttons[size_t(upTo(int(buttons.size()) - 1))];
    press(button->inParents<Canvas>()->toScreen(button->worldRect().center()));
  }

  void openSomething() {
    const std::vector<Ref<UBuilding>> all = [] {
      std::vector<Ref<UBuilding>> found;
      for (const auto& [id, one] : Manager::buildingDic)
        if (one && !one->isPlot()) found.push_back(one);
      return found;
    }();
    if (all.empty()) return;
    const Ref<UBuilding> building = all[size_t(upTo(int(all.size()) - 1))];
    goTo(building);
    if (building) tap(*building);
  }

  // Pulls the first seed, or the sickle, over some fields.
  void farm() {
    const Ref<UBuilding> first = Manager::building(Manager::gengdiList.front());
    goTo(first);
    if (!first) return;
    const auto at = [&](int field) {
      return CameraManager::instance->MainCamera->toScreen(first->object().worldPosition() +
                                                           Vec3{1 + float(field), 0.5f - float(field) / 2});
    };
    press(at(0));
    Ref<SceneObject> tool = seen("liandaoIcon");
    if (!tool && PlantManager::_instance)
      if (const auto seeds = PlantManager::_instance->object().inChildren<PlantIconManager>(); !seeds.empty())
        tool = seeds[0]->object();
    if (!tool) return;
    const Vec2 from = tool->inParents<Canvas>()->toScreen(tool->worldRect().center());
    drag(from, at(0) - from);
  }

  // A decoration, as the build menu hands it out.
  void build() {
    constexpr int fence = 8001, tree = 8102;
    const Ref<Manager> manager = Manager::Instance();
    manager->SwitchType(upTo(1) ? fence : tree);
    manager->createNewBuilding(0);
    frames(1);
    if (seen("confirm")) click("confirm");
    frames(1);
    manager->OnExitBuildingEditMode();
  }

  void play() {
    const int chosen = upTo(11);
    if (chosen < 3) farm();
    if (chosen == 3) command("visit");
    if (chosen == 4 && seen("回家")) click("回家");
    if (chosen == 5 || chosen == 6) build();
    if (chosen == 7) main().openInventory();
    if (chosen == 8) main().openTask(nullptr);
    if (chosen > 8) openSomething();
    for (int i = upTo(6); i-- > 0;) pressSomething();
    if (upTo(2) == 0) main().CloseAllWnd();
  }
};

TEST_F(BadLine, LosesNothingThatTheServerHas) {
  line = &toServer;
  const double end = Clock::seconds() + 600;
  while (Clock::seconds() < end) {
    guarded([&] { play(); });
    frames(0.5f);
    ASSERT_EQ(Scene::current(), "MapScene") << "the player was thrown out";
  }
  line = nullptr;
  EXPECT_GT(cuts, 40);

  frames(30);
  main().CloseAllWnd();
  Manager::Instance()->OnExitBuildingEditMode();
  // A loss in the middle of a visit may leave another town standing. The way home shows the own one.
  command("visit");
  ASSERT_TRUE(until([] { return Tarn::UserData::IsVisitor && !covered(); }, 60));
  frames(2);
  main().onClickBackHome();
  ASSERT_TRUE(until([] { return !Tarn::UserData::IsVisitor && !covered(); }, 60));
  frames(10);
  picture("line_end");
  Places differing;
  std::ranges::set_symmetric_difference(drawn(), owned(player), std::inserter(differing, differing.end()));
  EXPECT_THAT(differing, testing::IsEmpty());
  EXPECT_EQ(Tarn::UserData::level, player.of<Profile>().level);
  EXPECT_EQ(Tarn::UserData::exp, player.of<Profile>().experience);
  for (const auto& [id, held] : player.of<Bag>().items)
    EXPECT_EQ(InventoryManager::inquireAmount(id), int(held.num)) << "item " << id;
  for (const auto& [id, count] : InventoryManager::itemDic)
    EXPECT_EQ(count, player.of<Bag>().count(id)) << "item " << id;
}
