// Sowing, growing and harvesting, as the player does it.
#include <algorithm>

#include "core/timeText.h"
#include "engine/scripts.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "production/PlantIconManager.h"
#include "production/PlantManager.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/town.h"

using Manager = UBuildingManager;

class Farming : public InTown {
 protected:
  static constexpr int wheat = 1001, water = 4181;

  // Three fields in a row, in the middle of the screen.
  std::vector<Ref<UBuilding>> fields() {
    std::vector<Ref<UBuilding>> row;
    const Ref<UBuilding> first = Manager::building(Manager::gengdiList.front());
    for (int i = 0; i < 3; ++i) row.push_back(Manager::buildingCoordList.at(Cell{first->dx + i, first->dy}));
    return row;
  }
  static Vec2 onScreen(const UBuilding& field) {
    return CameraManager::instance->MainCamera->toScreen(field.object().worldPosition() + Vec3{1, 0.5f});
  }
  void openPanel(Ref<UBuilding> field) {  // for seeds, or for the harvest
    goTo(field);
    Input::touch(0, TouchPhase::Began, onScreen(*field));
    frames();
    Input::touch(0, TouchPhase::Ended, onScreen(*field));
    frames(0.5f);
  }
  static Ref<SceneObject> seed(int number) {
    return PlantManager::_instance->object().inChildren<PlantIconManager>().at(number)->object();
  }
  static Vec2 placeOf(const Ref<SceneObject>& icon) {
    return icon->inParents<Canvas>()->toScreen(icon->worldRect().center());
  }
  // Pulls something of the panel over the fields in one stroke.
  void sweep(const Ref<SceneObject>& icon, const std::vector<Ref<UBuilding>>& over) {
    Vec2 at = placeOf(icon);
    Input::touch(0, TouchPhase::Began, at);
    frames();
    for (const Ref<UBuilding>& field : over) {
      const Vec2 from = at, way = onScreen(*field) - at;
      for (int i = 1; i <= 8; ++i) {
        at = from + way * (float(i) / 8);
        Input::touch(0, TouchPhase::Moved, at);
        frames();
      }
    }
    picture("farming_stroke");
    Input::touch(0, TouchPhase::Ended, at);
    frames(0.5f);
  }
};

TEST_F(Farming, FieldsAreSownAndHarvestedInOneStroke) {
  const auto row = fields();
  openPanel(row[0]);
  picture("farming_panel");
  sweep(seed(0), row);
  ASSERT_EQ(PlantManager::cropList.size(), 3);
  EXPECT_EQ(player.of<Bag>().count(Bag::Coin), 20000 - 3);
  for (const int stage : {0, 1, 2}) {
    EXPECT_EQ(row[2]->crop->step, stage);
    EXPECT_FALSE(row[2]->crop->canHarvest);
    picture(str("farming_", stage));
    pass(7);
  }
  ASSERT_TRUE(row[2]->crop->canHarvest);
  EXPECT_EQ(row[2]->crop->step, 3);

  openPanel(row[0]);
  picture("farming_sickle");
  const int before = InventoryManager::inquireAmount(wheat);
  sweep(seen("liandaoIcon"), {row[0]});
  openPanel(row[1]);
  sweep(seen("liandaoIcon"), {row[1], row[2]});  // it lies in its place again
  EXPECT_EQ(InventoryManager::inquireAmount(wheat), before + 6);
  EXPECT_EQ(player.of<Profile>().experience, 3);
  EXPECT_TRUE(PlantManager::cropList.empty());
  EXPECT_FALSE(row[0]->isGrowed || row[1]->isGrowed || row[2]->isGrowed);
  EXPECT_FALSE(seen("Plant")) << "the sickle has done its work";
}

// Only a stroke that passes the panel's own field sows, so houses in front of it must not hide it.
TEST_F(Farming, TheFieldToBeginWithIsSeenOverHouses) {
  const auto row = fields();
  const auto orderOf = [](UBuilding& building) { return building.picture().sortingOrder; };
  const int houses = orderOf(**Manager::buildingforTypeDic.get(BuildingType::cangku));
  openPanel(row[0]);
  EXPECT_GT(orderOf(*row[0]), houses);
  sweep(seed(0), {row[0]});
  ASSERT_TRUE(row[0]->crop);
  EXPECT_GT(row[0]->crop->SR[0]->sortingOrder, orderOf(*row[0])) << "what is sown lies on the ground";
  MainButtonUi::_instance->closePlant();
  EXPECT_LT(orderOf(*row[0]), houses);
}

TEST_F(Farming, SeedsHaveToBePaidFor) {
  player.of<Bag>().items[Bag::Coin].num = 5;
  const auto row = fields();
  openPanel(row[0]);
  sweep(seed(1), row);  // corn, at 2 coins each
  EXPECT_EQ(PlantManager::cropList.size(), 2);
  EXPECT_FALSE(row[2]->isGrowed);
  EXPECT_TRUE(seen("金币不足"));
}

TEST_F(Farming, ASecondStrokeAsksForNothingTwice) {
  const auto row = fields();
  openPanel(row[0]);
  server.setDelay(4);
  for (int stroke = 0; stroke < 2; ++stroke) sweep(seed(0), row);
  ASSERT_TRUE(PlantManager::cropList.empty()) << "the answers are still on their way";
  frames(5);
  EXPECT_EQ(PlantManager::cropList.size(), 3);
  EXPECT_EQ(std::ranges::count_if(log, [](auto& line) { return line.ends_with("BuildingSynthesisReq"); }), 3);
}

// He taps the field again before the harvest has been answered.
TEST_F(Farming, WhoHasReapedFindsSeeds) {
  const auto row = fields();
  openPanel(row[0]);
  sweep(seed(0), row);
  MainButtonUi::_instance->closePlant();
  frames(21);
  openPanel(row[0]);
  server.setDelay(2);
  click("全部收获");
  openPanel(row[0]);
  ASSERT_TRUE(seen("liandaoIcon")) << "it still looks ripe";
  ASSERT_TRUE(until([&] { return !row[0]->isGrowed; }, 5));
  frames();
  EXPECT_FALSE(seen("liandaoIcon"));
  sweep(seed(0), {row[0]});
  EXPECT_TRUE(until([&] { return row[0]->isGrowed; }, 5));
}

// He goes on sowing elsewhere while the harvest is on its way.
TEST_F(Farming, SeedsAreCountedAsTheHarvestArrives) {
  const auto row = fields();
  openPanel(row[0]);
  sweep(seed(0), {row[0]});
  MainButtonUi::_instance->closePlant();
  frames(21);
  openPanel(row[0]);
  server.setDelay(2);
  click("全部收获");
  openPanel(row[1]);
  const auto told = [] { return seed(0)->get<PlantIconManager>()->num->text(); };
  const std::string before = told();
  EXPECT_TRUE(until([&] { return told() != before; }, 5));
  EXPECT_EQ(told(), str(InventoryManager::inquireAmount(wheat)));
}

// The first field's label opens over what is tapped next, with the ways to have the crop at once.
TEST_F(Farming, WhoTapsFromFieldToFieldBuysNoTime) {
  const auto row = fields();
  openPanel(row[0]);
  sweep(seed(0), row);
  const auto bought = [this] {
    return std::ranges::count_if(log, [](auto& line) { return line.ends_with("BuildingAccelerateReq"); });
  };
  for (const float rhythm : {0.2f, 0.3f, 0.4f, 0.45f}) {
    SCOPED_TRACE(rhythm);
    tapOn(onScreen(*row[0]), 1, rhythm);
    ASSERT_TRUE(seen("speedUpNode"));
    tapOn(middleOf(*seen("tag")), 2, rhythm);
    EXPECT_EQ(bought(), 0);
    MainButtonUi::_instance->CloseAllWnd();
    frames(1);
  }
  tapOn(onScreen(*row[0]), 1, 0.8f);
  click("tag");
  EXPECT_EQ(bought(), 1);
}

TEST_F(Farming, TimeThatIsBeingPaidForNeedsNoVideo) {
  const auto row = fields();
  openPanel(row[0]);
  sweep(seed(0), {row[0]});
  MainButtonUi::_instance->closePlant();
  frames(1);
  tapOn(onScreen(*row[0]), 1, 0.8f);
  server.setDelay(2);
  click("tag");
  click("video");
  frames(1);
  EXPECT_TRUE(std::ranges::none_of(log, [](auto& line) { return line.ends_with("RewardAdStartReq"); }));
}

TEST_F(Farming, AStrokeBeginsAtTheFieldOfThePanel) {
  const auto row = fields();
  openPanel(row[1]);
  sweep(seed(0), {row[0]});
  EXPECT_TRUE(PlantManager::cropList.empty());
  sweep(seed(0), row);
  EXPECT_FALSE(row[0]->isGrowed);
  EXPECT_TRUE(row[1]->isGrowed && row[2]->isGrowed);
  sweep(seed(0), {row[0]});  // it has been passed once and for all
  EXPECT_TRUE(row[0]->isGrowed);
}

TEST_F(Farming, SeedsComeByLevel) {
  openPanel(fields()[0]);
  std::vector<int> shown;
  for (const auto* icon : PlantManager::_instance->object().inChildren<PlantIconManager>())
    shown.push_back(icon->unlockLevel);
  EXPECT_TRUE(std::ranges::is_sorted(shown));
  const int level = player.of<Profile>().level, locked = int(shown.size()) - 1;
  EXPECT_EQ(std::ranges::count_if(shown, [&](int from) { return from > level; }), 1);
  Input::touch(0, TouchPhase::Began, placeOf(seed(1)));
  frames(0.2f);
  EXPECT_TRUE(seen("玉米") && seen("x2") && seen("40秒"));
  picture("farming_info");
  Input::touch(0, TouchPhase::Ended, placeOf(seed(1)));
  frames(0.2f);
  EXPECT_FALSE(seen("40秒"));
  sweep(seed(locked), fields());
  EXPECT_TRUE(PlantManager::cropList.empty()) << "the next one can only be looked at";
  EXPECT_EQ(seed(locked)->parent()->parent()->name, "content");
}

TEST_F(Farming, CropsStandAgainAfterAJourney) {
  const auto row = fields();
  openPanel(row[0]);
  sweep(seed(0), row);
  for (const char* where : {"visit", "home"}) {
    command(where);
    ASSERT_TRUE(until([] { return covered(); }) && until([] { return !covered(); }, 60));
  }
  EXPECT_EQ(PlantManager::cropList.size(), 3);
  frames(10);
  EXPECT_TRUE(fields()[2]->crop->canHarvest) << "they have grown on the way";
}

// What is ready shows over the building, and water is fetched with a tap.
TEST_F(Farming, ProductsWaitInABubble) {
  const Ref<UBuilding> works = Manager::buildingforTypeDic.at(BuildingType::shuichang);
  ASSERT_TRUE(works->producttip->active());
  goTo(works);
  picture("farming_bubble");
  const int before = InventoryManager::inquireAmount(water);
  for (const int bottles : {1, 2}) {
    press(CameraManager::instance->MainCamera->toScreen(works->producticon->object().worldPosition()));
    EXPECT_EQ(InventoryManager::inquireAmount(water), before + bottles);
    EXPECT_TRUE(works->making && !works->producttip->active());
    works->RequestCollect();
    EXPECT_TRUE(seen("还需要" + countdown(works->endTime - Net::Connection::now())));
    frames(31);
    ASSERT_TRUE(works->producttip->active());
  }
}

TEST_F(Farming, VisitorsHelpCropsToGrow) {
  command("visit");
  ASSERT_TRUE(until([] { return covered(); }) && until([] { return !covered(); }, 60));
  protocol::HelpBaseReq request;
  request.set_otherid(neighbour);
  Net::send(request);
  frames(0.5f);
  const auto offered = [](int id) { return Manager::building(id)->CheckHelpGengDi(); };
  const auto helped = std::ranges::find_if(Manager::gengdiList, offered);
  ASSERT_NE(helped, Manager::gengdiList.end());
  const Ref<UBuilding> field = Manager::building(*helped);
  goTo(field);
  picture("farming_visit");
  for (int helps = 3; helps > 0; --helps) {
    EXPECT_EQ(field->canUseHelpNum, helps);
    field->RequestHelpBuild();
    frames(0.5f);
  }
  EXPECT_FALSE(field->CheckHelpGengDi()) << "three helps are enough";
  EXPECT_EQ(Manager::instance->helpNum, 7);
}

// Steps into the way from the login to the harvest and goes on with the game's own methods.
class FarmingWithScript : public Farming {
 protected:
  Scripts scripts;
  FarmingWithScript() {
    scripts.run(R"(
      called = {}
      for _, name in ipairs{
        "LoginSession.SendLoginMessage", "Login.LoginRes", "Tarn.UserData.updateData",
        "Tarn.CommonVariable.checkDataInitOver", "MainButtonUi.fadeIn", "Tarn.MsgManager.BroadcastMsg",
        "PlantManager.show", "UBuilding.plantCrop", "InventoryManager.loadRes", "PlantIconManager.OnDrag"} do
        hotfix(name, function(...)
          called[name] = true
          return original(...)
        end)
      end)",
                "ten");
  }
};

TEST_F(FarmingWithScript, PlaysOnWithTenReplacedMethods) {
  const auto row = fields();
  openPanel(row[0]);
  sweep(seed(0), row);
  frames(21);
  openPanel(row[0]);
  const int before = InventoryManager::inquireAmount(wheat);
  sweep(seen("liandaoIcon"), row);
  EXPECT_EQ(InventoryManager::inquireAmount(wheat), before + 6);
  EXPECT_EQ(scripts.run("local n = 0 for _ in pairs(called) do n = n + 1 end return n", "ten").at(0).whole(),
            10);
}
