// Land opens plot by plot, beside land that is in use.
#include "building/UBuildingUnlockWnd.h"
#include "core/AssetsManager.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/spending.h"

using Manager = UBuildingManager;
using Type = BuildingType;

class Plots : public InTown {
 protected:
  static Ref<UBuilding> plot(bool opens) {
    for (const Ref<UBuilding>& one : Manager::weijiesuoList)
      if (one->GetCheckCanUnlock() == opens) return one;
    return nullptr;
  }
  static int fences(const UBuilding& plot) {
    int count = 0;
    for (const auto& side : plot.sideBlocks) count += side && side->activeInScene();
    return count;
  }
  static bool marked(const UBuilding& plot) {
    return plot.picture().sprite->name.ends_with("_unlock") && fences(plot);
  }
  void look(Ref<UBuilding> plot) {
    goTo(plot);
    tap(*plot);
    frames(1.5f);
  }
  double coins() { return player.of<Bag>().count(Bag::Coin); }
};

TEST_F(Plots, OpenForMoneyAndTime) {
  const Ref<UBuilding> first = plot(true), further = plot(false);
  ASSERT_TRUE(first && further);
  EXPECT_TRUE(marked(*first));
  EXPECT_FALSE(marked(*further));
  look(further);
  EXPECT_TRUE(wasTold("请先解锁周围区域"));
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
  picture("plot_further");

  look(first);
  picture("plot_window");
  EXPECT_TRUE(seen("20秒"));
  const double before = coins();
  click("btnUnlock");
  frames(1);
  EXPECT_EQ(coins(), before - 60);
  EXPECT_EQ(first->state, UBuilding::Working);
  EXPECT_TRUE(MainButtonUi::_instance->isMainUI());
  picture("plot_working");

  frames(20);
  click("完成");
  frames(1);
  EXPECT_FALSE(first);
  EXPECT_EQ(player.of<Profile>().experience, 10);
  picture("plot_opened");
}

TEST_F(Plots, EachShowsItsOwnPrice) {
  const Ref<UBuilding> first = plot(true);
  const Ref<UBuilding> next = *std::ranges::find_if(
      Manager::weijiesuoList, [&](const auto& one) { return one != first && one->GetCheckCanUnlock(); });
  look(first);
  server.setDelay(3);
  click("btnUnlock");
  MainButtonUi::_instance->CloseAllWnd();
  frames(0.5f);
  look(next);
  EXPECT_FALSE(seen("btnUnlock")) << "it would still be that of the first one";
  frames(3);
  look(next);  // puts the clock of the first one away
  look(next);
  EXPECT_TRUE(seen("btnUnlock"));
}

// Nobody has seen the trees go.
TEST_F(Plots, AreClearedWhileThePlayerIsAway) {
  const Ref<UBuilding> land = plot(true);
  protocol::BuildingState past;
  past.set_starttime(1000);
  past.set_endtime(2000);
  land->setState(UBuilding::Working, &past, true);
  EXPECT_EQ(land->picture().sprite, AssetsManager::LoadDiKuaiUnLockIcon());
}

TEST_F(Plots, LeadFromOneToTheNext) {
  const Ref<UBuilding> further = plot(false);
  while (!further->GetCheckCanUnlock()) {
    const Ref<UBuilding> next = plot(true);
    ASSERT_TRUE(next);
    protocol::BuildingInfosRes gone;
    gone.add_datas()->set_id(next->id);
    gone.mutable_datas(0)->set_state(UBuilding::Removed);
    push(gone);
  }
  EXPECT_TRUE(marked(*further));
}

// Out at sea, between plots that leave one cell.
TEST_F(Plots, NeedANeighbourThatIsInUse) {
  constexpr int x = 10, y = 10, tree = 8102;
  Manager& town = *Manager::Instance();
  auto put = [&, id = 90000](int type, int x, int y) mutable {
    return town.initBuilding(x, y, type, type == Type::weijiesuodikuai, ++id, 0, 0, 0)->get<UBuilding>();
  };
  UBuilding& land = *put(Type::weijiesuodikuai, x, y);
  for (const auto& [dx, dy] : {std::pair(1, -4), {4, 0}, {-4, 0}, {0, 4}})
    put(Type::weijiesuodikuai, x + dx, y + dy);
  const Ref<UBuilding> neighbour = put(tree, x, y - 1);

  UBuilding::Beside beside;
  EXPECT_TRUE(land.checkCanUnlock(beside));
  ASSERT_EQ(beside.size(), 16);
  EXPECT_EQ(beside[0], (std::array{0, 0, 1}));
  EXPECT_EQ(std::ranges::count(beside, std::array{0, 0, 0}), 15);
  EXPECT_TRUE(land.updateCanUnlockState());
  EXPECT_EQ(fences(land), 1);

  neighbour->state = UBuilding::Working;
  EXPECT_FALSE(land.GetCheckCanUnlock());
  neighbour->state = UBuilding::Idle;
  neighbour->locked = true;
  EXPECT_FALSE(land.GetCheckCanUnlock());
  neighbour->locked = false;
  neighbour->canEdit = false;
  EXPECT_FALSE(land.GetCheckCanUnlock());
  town.deleteBuilding(neighbour);
  EXPECT_TRUE(land.GetCheckCanUnlock()) << "nothing is there";
}

TEST_F(Plots, AreRefusedWithoutMaterialsAndToBeginners) {
  const Ref<UBuilding> wanted = plot(true);
  // The third one needs tools, too.
  Manager::deleteDic.insert({1, Type::weijiesuodikuai});
  Manager::deleteDic.insert({2, Type::weijiesuodikuai});
  constexpr int tool = 5011;
  command(str("item ", tool, " ", 1 - int(player.of<Bag>().count(tool))));
  look(wanted);
  picture("plot_missing");
  EXPECT_EQ(seen("needtime")->get<Text>()->text(), "40秒");
  click("btnUnlock");
  frames(1);
  picture("plot_buy");
  EXPECT_EQ(wanted->state, UBuilding::Idle);
  EXPECT_FALSE(MainButtonUi::_instance->checkNoneWindow());

  MainButtonUi::_instance->CloseAllWnd();
  command("level 1");
  look(wanted);
  EXPECT_TRUE(wasTold("新地块6级解锁"));
  EXPECT_TRUE(MainButtonUi::_instance->isMainUI());
}

INSTANTIATE_TEST_SUITE_P(Plots, SpendsOnce,
                         testing::Values(SpendingButton{"Open", MSG::SceneLockBuildingReq,
                                                        [](SpendsOnce& town) {
                                                          const Ref<UBuilding> plot = *std::ranges::find_if(
                                                              Manager::weijiesuoList, [](const auto& one) {
                                                                return one->GetCheckCanUnlock();
                                                              });
                                                          town.goTo(plot);
                                                          town.tap(*plot);
                                                          town.frames(1.5f);
                                                        },
                                                        "btnUnlock"}),
                         SpendsOnce::name);
