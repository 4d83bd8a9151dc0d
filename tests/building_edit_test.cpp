// The player lifts, places, moves and sells buildings, and taps them.
#include "core/tables/task.h"
#include "engine/button.h"
#include "engine/loop.h"
#include "engine/scripts.h"
#include "game/BuildingMsg.pb.h"
#include "main/MainMenuManager.h"
#include "map/UTerrainManager.h"
#include "server/items.h"
#include "server/player.h"
#include "tests/support/spending.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

using Manager = UBuildingManager;
using Type = BuildingType;

class BuildingEdit : public InTown {
 protected:
  static constexpr int fence = 8001, tree = 8102;

  // Free land, with a mill and a row of three fences.
  int mill = stand(Type::siliaochang, 60, 62), inn = stand(Type::minxiu, 64, 62);
  int fences[3] = {stand(fence, 60, 66), stand(fence, 61, 66), stand(fence, 62, 66)};

  int level = player.of<Profile>().level = 40;  // opens every window

  int stand(int type, int x, int y) { return player.of<Standing>().add({.type = type, .x = x, .y = y}); }

  static UBuilding& at(int id) { return *Manager::building(id); }
  static Manager& manager() { return *Manager::instance; }
  static Cell cellOf(const UBuilding& building) { return {building.dx, building.dy}; }
  static Ref<UBuilding> inHand() {
    return Manager::currentBuilding ? Manager::currentBuilding->get<UBuilding>() : nullptr;
  }
  Cell known(int id) {
    const auto& building = player.of<Standing>().buildings.at(id);
    return {building.x, building.y};
  }

  static Vec2 onScreen(Cell cell) {
    return CameraManager::instance->MainCamera->toScreen(
        Tarn::UTerrainManager::instance->calMapPos(cell.x, cell.y));
  }
  void finger(TouchPhase phase, Vec2 at, float rest = step) {
    Input::touch(0, phase, at);
    pass(rest);
  }
  void hold(int id, float seconds = 0.7f) {
    goTo(at(id));
    const Vec2 middle = onScreen(cellOf(at(id)));
    finger(TouchPhase::Began, middle, seconds);
    finger(TouchPhase::Ended, middle, 0.5f);
  }
  void dragTo(Cell cell) {
    finger(TouchPhase::Began, onScreen(inHand() ? cellOf(*inHand()) : cell));
    finger(TouchPhase::Moved, onScreen(cell));
    finger(TouchPhase::Ended, onScreen(cell));
  }
  // As the build menu does.
  void create(int type) {
    manager().SwitchType(type);
    manager().createNewBuilding(0);
    frames(2);
  }
};

TEST_F(BuildingEdit, MovesWhatIsHeld) {
  const Cell home = cellOf(at(mill));
  hold(mill, 0.35f);
  EXPECT_FALSE(Manager::isEditMode) << "too short, and no tap either";
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
  goTo(at(mill));
  finger(TouchPhase::Began, onScreen(home), 0.35f);
  picture("building_hold");
  finger(TouchPhase::Stationary, onScreen(home), 0.35f);
  finger(TouchPhase::Ended, onScreen(home), 0.3f);
  ASSERT_EQ(inHand(), Ref(at(mill)));
  EXPECT_TRUE(seen("buttons") && !seen("btnBuild") && !seen("remove"));
  picture("building_lifted");

  dragTo({63, 62});  // half on the inn
  picture("building_blocked");
  EXPECT_FALSE(seen("confirm")->get<Button>()->interactable);
  click("confirm");
  EXPECT_EQ(known(mill), home);

  dragTo({66, 65});
  EXPECT_TRUE(seen("confirm")->get<Button>()->interactable);
  picture("building_free");
  click("confirm");
  frames(0.3f);
  EXPECT_EQ(known(mill), (Cell{66, 65}));
  frames(1);
  picture("building_moved");
  EXPECT_EQ(cellOf(at(mill)), (Cell{66, 65}));
  EXPECT_EQ(Manager::buildingCoordList.at(Cell{66, 65}), Ref(at(mill)));
  EXPECT_FALSE(Manager::buildingCoordList.contains(home));
  EXPECT_EQ(at(mill).object().position(), Manager::reCalculatePos(66, 65, at(mill)));
  EXPECT_TRUE(seen("btnBuild") && !seen("confirm"));
}

TEST_F(BuildingEdit, PutsBackWhatIsCancelled) {
  const Cell home = cellOf(at(mill));
  const Vec3 place = at(mill).object().position();
  hold(mill);
  dragTo({66, 65});
  click("cancel");
  frames(1);
  EXPECT_EQ(cellOf(at(mill)), home);
  EXPECT_EQ(at(mill).object().position(), place);
  EXPECT_FALSE(Manager::isEditMode || inHand());
  // What has not been moved asks for nothing.
  const auto asked = [this] {
    return std::ranges::count_if(log, [](const std::string& line) { return line.starts_with("发送消息"); });
  };
  const auto before = asked();
  hold(mill);
  click("confirm");
  EXPECT_FALSE(Manager::isEditMode);
  EXPECT_EQ(asked(), before);
}

TEST_F(BuildingEdit, PlacesANewOne) {
  const double coins = player.of<Bag>().count(Bag::Coin);
  const size_t count = Manager::buildingDic.size();
  goTo(at(mill));
  create(tree);
  picture("building_new");
  EXPECT_EQ(Manager::buildingDic.size(), count) << "nobody finds it before the server knows it";
  const Ref<UBuilding> given = inHand();
  click("cancel");
  EXPECT_FALSE(given);

  create(tree);
  const Ref<UBuilding> made = inHand();
  click("confirm");
  frames(1);
  EXPECT_EQ(player.of<Bag>().count(Bag::Coin), coins - 8);
  EXPECT_EQ(known(made->id), cellOf(*made));
  EXPECT_EQ(Manager::building(made->id), made);
  picture("building_placed");
}

// On a slow line people press again, and try another place.
TEST_F(BuildingEdit, BuysOnceHoweverOftenThePlayerConfirms) {
  player.of<Bag>().items[Bag::Coin].num = 0;
  create(tree);
  click("confirm");
  frames(1);
  EXPECT_TRUE(inHand()) << "he can't pay";
  player.of<Bag>().items[Bag::Coin].num = 100;
  const size_t count = player.of<Standing>().buildings.size();
  const Cell place = cellOf(*inHand());
  server.setDelay(2);
  click("confirm");
  dragTo(place + Cell{2, 0});
  click("confirm");
  frames(1);
  server.setDelay(0);
  frames(3);
  EXPECT_EQ(player.of<Standing>().buildings.size(), count + 1);
  EXPECT_TRUE(Manager::buildingCoordList.contains(place));
  EXPECT_FALSE(Manager::isEditMode);
}

TEST_F(BuildingEdit, SellsDecorations) {
  hold(fences[1]);
  picture("building_sell");
  click("remove");
  frames(1);
  EXPECT_FALSE(Manager::building(fences[1]));
  EXPECT_FALSE(Manager::isEditMode);
  EXPECT_EQ(at(fences[0]).fenceModel, 0) << "stands alone";
}

TEST_F(BuildingEdit, FencesPartFromWhatLeavesThem) {
  const auto shapes = [this] { return std::array{at(fences[0]).fenceModel, at(fences[2]).fenceModel}; };
  const auto joined = shapes();
  hold(fences[1]);
  dragTo({62, 67});
  EXPECT_EQ(shapes(), (std::array{0, 8})) << "it stands beside the third one only";
  click("cancel");
  frames(1);
  EXPECT_EQ(shapes(), joined);

  create(fence);
  dragTo({61, 66});  // over the row
  dragTo({63, 66});
  EXPECT_NE(shapes(), joined);
  click("cancel");
  EXPECT_EQ(shapes(), joined);

  create(fence);
  dragTo({66, 66});
  server.setDelay(1.5);
  click("confirm");
  dragTo({61, 66});
  server.setDelay(0);
  frames(3);
  EXPECT_FALSE(Manager::isEditMode);
  EXPECT_EQ(shapes(), joined);
  EXPECT_EQ(Manager::buildingCoordList.at(Cell{61, 66}), Ref(at(fences[1])));
}

TEST_F(BuildingEdit, WhatIsBeingPaidForIsNotPutAway) {
  create(tree);
  server.setDelay(1.5);
  click("confirm");
  click("cancel");
  EXPECT_TRUE(Manager::isEditMode) << "it looks as if he had changed his mind in time";
  frames(3);
  EXPECT_FALSE(Manager::isEditMode);
}

// What the player gave up is bought all the same when the server was quicker.
TEST_F(BuildingEdit, LosesNothingToALateAnswer) {
  create(tree);
  const Cell place = cellOf(*inHand());
  manager().settleDownBuilding();
  manager().OnExitBuildingEditMode();
  frames(1);
  ASSERT_TRUE(Manager::buildingCoordList.contains(place));
  EXPECT_EQ(Manager::buildingCoordList.at(place)->buildingType, tree);
}

TEST_F(BuildingEdit, StandsWhereItWasMovedThoughItIsLiftedAgain) {
  hold(mill);
  dragTo({66, 65});
  server.setDelay(2);
  click("confirm");
  click("cancel");
  hold(mill);
  frames(2);
  ASSERT_EQ(known(mill), (Cell{66, 65}));
  ASSERT_EQ(inHand(), Ref(at(mill)));
  click("cancel");
  EXPECT_EQ(cellOf(at(mill)), (Cell{66, 65}));
  EXPECT_EQ(Manager::buildingCoordList.at(Cell{66, 65}), Ref(at(mill)));
}

TEST_F(BuildingEdit, LearnsAfterABreakWhatTheServerHasDone) {
  player.of<Bag>().items[Bag::Coin].num = 0;  // the request stays without an answer
  create(tree);
  const Ref<UBuilding> preview = inHand();
  const Cell place = cellOf(*preview);
  click("confirm");
  frames(1);
  EXPECT_TRUE(preview);
  protocol::BuildingInitRes world;
  describe(stand(tree, place.x, place.y), {.type = tree, .x = place.x, .y = place.y}, 0,
           *world.mutable_infos()->add_datas());
  push(world);
  EXPECT_FALSE(preview || Manager::isEditMode);
  EXPECT_TRUE(Manager::buildingCoordList.contains(place));
}

// The server has moved it, and nobody has heard of that.
TEST_F(BuildingEdit, IsSeenWhereItStandsAfterABreak) {
  hold(fences[2]);
  dragTo({64, 70});
  server.setDelay(2);
  click("confirm");
  pass(0.5f);
  server.game().drop();
  server.setDelay(0);
  const UBuilding& moved = at(fences[2]);
  ASSERT_TRUE(until([&] { return !Manager::isEditMode && cellOf(moved) == Cell{64, 70}; }, 20));
  frames(0.5f);
  EXPECT_EQ(moved.object().position(), Manager::reCalculatePos(64, 70, moved));
}

TEST_F(BuildingEdit, OneBadRecordLeavesTheOthersAlone) {
  Scripts scripts;
  scripts.run("hotfix('UBuilding.updateModel', function(self) if self.id == 1 then error('bad') end end)",
              "");
  protocol::BuildingInitRes world;
  protocol::BuildingInfosRes news;
  for (const int id : {1, 2}) {
    describe(id, {.type = tree, .x = 66 + id, .y = 62}, 0, *world.mutable_infos()->add_datas());
    describe(id, {.type = tree, .x = 66 + id, .y = 62, .state = Standing::Broken}, 0, *news.add_datas());
  }
  push(world);
  ASSERT_TRUE(Manager::building(2));
  push(news);
  EXPECT_EQ(at(2).state, UBuilding::Broken);
}

TEST_F(BuildingEdit, AShortTouchBesideItLiftsNothing) {
  goTo(at(fences[0]));
  const Vec2 beside = onScreen(cellOf(at(fences[0]))) - Vec2{0, 38};
  finger(TouchPhase::Began, beside);
  finger(TouchPhase::Ended, beside, 2);
  EXPECT_FALSE(Manager::isEditMode);
  finger(TouchPhase::Began, beside, 1);
  EXPECT_TRUE(Manager::isEditMode) << "a long one does";
}

TEST_F(BuildingEdit, DesignersLockIt) {
  Input::key("F11", true);
  frames();
  click("建筑");
  hold(mill);
  picture("building_designers");
  click("锁定");
  EXPECT_TRUE(at(mill).locked);
  EXPECT_FALSE(Manager::isEditMode || seen("Btn_lockBuilding"));
}

TEST_F(BuildingEdit, ASlowFrameMakesNoTapLonger) {
  goTo(at(mill));
  const Vec2 middle = onScreen(cellOf(at(mill)) + Cell{1, 1});
  for (const auto& [down, up] : {std::pair{step, 0.4f}, {0.8f, step}}) {
    Input::touch(0, TouchPhase::Began, middle);
    Loop::frame(down);
    Input::touch(0, TouchPhase::Ended, middle);
    Loop::frame(up);
    frames(1.5f);
    EXPECT_TRUE(MainButtonUi::opened<BaseWindow>(WindowType::Factory)) << down;
    MainButtonUi::_instance->CloseAllWnd();
    frames(1);
  }
}

TEST_F(BuildingEdit, ATapOpensWhatABuildingIsFor) {
  const std::pair<int, int> windows[] = {
      {Type::siliaochang, WindowType::Factory},     {Type::danjichang, WindowType::Breed},
      {Type::cangku, WindowType::Inventory},        {Type::shangdian, WindowType::Shop},
      {Type::rencaishichang, WindowType::HeroShop},
  };
  for (const auto& [type, window] : windows) {
    const Ref<UBuilding> one = Manager::buildingforTypeDic.at(type);
    goTo(one);
    tap(*one);
    frames(1);
    EXPECT_TRUE(MainButtonUi::Window[window] && MainButtonUi::Window[window]->object().active())
        << one->object().name;
    MainButtonUi::_instance->CloseAllWnd();
  }
}

TEST_F(BuildingEdit, ATapTellsWhatIsMissing) {
  const int levels[] = {UnlockJsonData::getItemData(22), MainMenuManager::GetHeroShopUnlockLevel(),
                        MainMenuManager::GetFishingUnlockLevel()};
  Tarn::UserData::level = 1;
  const std::pair<int, std::string> toasts[] = {
      {Type::shangdian, str("商店", levels[0], "级解锁")},
      {Type::rencaishichang, str("人才市场", levels[1], "级解锁")},
      {Type::fishing, str("渔场", levels[2], "级解锁")},
  };
  for (const auto& [type, text] : toasts) {
    const Ref<UBuilding> one = Manager::buildingforTypeDic.at(type);
    goTo(one);
    tap(*one);
    EXPECT_TRUE(seen(text)) << text;
  }
  EXPECT_TRUE(MainButtonUi::_instance->checkNoneWindow());
}

TEST_F(BuildingEdit, FieldsFollowEachOther) {
  const auto fields = [] { return Manager::gengdiList.size(); };
  const size_t had = fields();
  for (const char* button : {"btnBuild", "种养", "耕地"}) click(button);
  frames(2);
  picture("building_field");
  for (const size_t more : {1, 2}) {
    const Ref<UBuilding> field = inHand();
    ASSERT_TRUE(field);
    click("confirm");
    frames(2);
    EXPECT_EQ(fields(), had + more);
    EXPECT_NE(inHand(), field);
  }
  click("cancel");
  EXPECT_EQ(fields(), had + 2);
  EXPECT_FALSE(inHand());
}

// The next one is in the hand before it can be seen.
TEST_F(BuildingEdit, WhoTapsOnLaysOneField) {
  for (const char* button : {"btnBuild", "种养", "耕地"}) click(button);
  frames(2);
  const size_t had = Manager::gengdiList.size();
  tapOn(middleOf(*seen("confirm")), 3, 0.4f);
  frames(2);
  EXPECT_EQ(Manager::gengdiList.size(), had + 1);
}

// Fields in a row, others beside a factory or farm when the middle of the screen is full.
TEST_F(BuildingEdit, ANewOneIsPutBesideItsLike) {
  constexpr Cell sea{2, 2};
  const int field = stand(Type::gengdi, 66, 70);
  protocol::BuildingInitRes world;
  describe(field, player.of<Standing>().buildings.at(field), 0, *world.mutable_infos()->add_datas());
  push(world);
  manager().SwitchType(Type::gengdi);
  EXPECT_EQ(manager().ChooseGengDiPos(at(field)), (Cell{65, 70}));
  EXPECT_FALSE(manager().dontHavNull);
  manager().SwitchType(Type::minxiu);
  const Cell place = manager().CheckBuildDic(false);
  EXPECT_FALSE(manager().dontHavNull);
  EXPECT_TRUE(UBuilding::BuildRegulation(place.x, place.y, 2, 2, {1, 2, 3, 5}));
  manager().findPoint(sea, Type::minxiu, 3);
  EXPECT_TRUE(manager().dontHavNull);
  manager().SwitchType(4711);
  manager().CheckBuildDic(false);
  EXPECT_TRUE(manager().dontHavNull);
}

INSTANTIATE_TEST_SUITE_P(BuildingEdit, SpendsOnce,
                         testing::Values(SpendingButton{"Place", MSG::BuildingCreateReq,
                                                        [](SpendsOnce& town) {
                                                          constexpr int tree = 8102;
                                                          Manager::Instance()->SwitchType(tree);
                                                          Manager::Instance()->createNewBuilding(0);
                                                          town.frames(2);
                                                        },
                                                        "confirm"}),
                         SpendsOnce::name);
