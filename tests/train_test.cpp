// The railway station: trains are loaded, travel, bring materials back, and drive through the town.
#include "logistics/Train.h"

#include "badges/RedDotDataMgr.h"
#include "core/tables/building.h"
#include "core/tables/item.h"
#include "engine/desktopPhone.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/spriteRenderer.h"
#include "engine/text.h"
#include "game/Exchange.pb.h"
#include "logistics/TrainBody.h"
#include "logistics/TrainMap.h"
#include "logistics/TrainPort.h"
#include "logistics/mapTrainCell.h"
#include "map/URoadManager.h"
#include "net/msg.h"
#include "server/items.h"
#include "server/player.h"
#include "server/videos.h"
#include "startup/AdManager.h"
#include "tests/support/spending.h"

using testing::ElementsAre;
using testing::StartsWith;

class RailwayStation : public InTown {
 protected:
  static constexpr int jewel = 1, coin = 2, standIn = 8011;
  Bag& bag = player.of<Bag>();

  void visit() {
    const Ref<UBuilding> building = UBuildingManager::buildingforTypeDic.at(BuildingType::gaotie);
    goTo(building);
    tap(*building);
    frames(2);
  }
  static SceneObject& window() { return Train::instance->object(); }
  static SceneObject& part(int line, const char* name) {
    return *window().findDeep("portContent")->child(line - 1).findDeep(name);
  }
  static std::string text(int line, const char* name) { return part(line, name).get<Text>()->text(); }
  static std::vector<TrainBody*> train(int line) { return part(line, "train").inChildren<TrainBody>(); }
  static SceneObject& goods(TrainBody& wagon) { return *wagon.object().findDeep("btn_item"); }

  // As much as the carriage asks for, and not one more.
  void stock(TrainBody& wagon) {
    const auto item = wagon.getItem();
    command(str("item ", item->itemid(), " ", item->num() - int(bag.count(item->itemid()))));
  }
  void load(TrainBody& wagon) {
    stock(wagon);
    click(goods(wagon));
    click("btnFill");
    frames(0.5f);
  }
  void loadAll() {
    for (TrainBody* wagon : train(1)) load(*wagon);
    ASSERT_TRUE(until([] { return text(1, "timetip") == "预计返回用时"; }));
  }
  // A finger comes down on the first carriage and goes over all others.
  void sweep(int line) {
    const auto place = [](TrainBody& wagon) {
      return goods(wagon).inParents<Canvas>()->toScreen(goods(wagon).worldPosition().xy());
    };
    const auto wagons = train(line);
    Input::touch(0, TouchPhase::Began, place(*wagons.front()));
    pass(0.1f);
    for (TrainBody* wagon : wagons) {
      Input::touch(0, TouchPhase::Moved, place(*wagon));
      pass(0.15f);
    }
    Input::touch(0, TouchPhase::Ended, place(*wagons.back()));
    frames(0.1f);
  }
};

TEST_F(RailwayStation, LoadsATrainThatBringsMaterialsBack) {
  visit();
  ASSERT_EQ(train(1).size(), 3u);
  EXPECT_EQ(text(1, "timetip"), "等待装货");
  picture("train");
  TrainBody& first = *train(1).front();
  const int item = first.getItem()->itemid();
  const double before = bag.count(Bag::Experience);
  stock(first);
  click(goods(first));
  frames(0.5f);
  picture("train_fill");
  click("btnFill");
  frames(0.4f);
  picture("train_loads");
  EXPECT_EQ(bag.count(item), 0);
  EXPECT_GT(bag.count(Bag::Experience), before);
  ASSERT_TRUE(until([&] { return first.object().findDeep("door")->child(0).active(); })) << "its door closes";
  EXPECT_FALSE(seen("fillBlank")) << "the next touch must reach the window";

  for (TrainBody* wagon : train(1))
    if (!wagon->isFull()) load(*wagon);
  frames(3);
  picture("train_leaves");
  ASSERT_TRUE(until([] { return text(1, "timetip") == "预计返回用时"; }));
  EXPECT_THAT(text(1, "time"), StartsWith("1分"));
  EXPECT_TRUE(train(1).empty());
  picture("train_away");

  const double jewels = bag.count(jewel);
  click(&part(1, "btnSpeedUp"));
  frames(1);
  EXPECT_EQ(bag.count(jewel), jewels - 1);
  picture("train_arrives");
  frames(2.5f);
  EXPECT_EQ(text(1, "timetip"), "等待卸货");
  picture("train_back");
  std::map<int, double> expected;
  for (TrainBody* wagon : train(1)) {
    const auto goods = wagon->getItem();
    expected.try_emplace(goods->itemid(), bag.count(goods->itemid())).first->second += goods->num();
  }
  sweep(1);
  picture("train_unloads");
  for (const auto& [id, count] : expected) EXPECT_GE(bag.count(id), count) << id;
  EXPECT_TRUE(until([] { return text(1, "timetip") == "等待装货"; })) << "the next train comes";
  frames(4);
  EXPECT_TRUE(train(1).front()->pressable());
  picture("train_next");
}

TEST_F(RailwayStation, SeesTrainsComeBackByThemselves) {
  visit();
  loadAll();
  EXPECT_TRUE(until([] { return text(1, "timetip") == "等待卸货"; }, 130));
  frames(4);
  EXPECT_TRUE(train(1).front()->pressable());
  EXPECT_EQ(part(1, "train").position().x, 0);
}

// The line is down at its end, for so long that the player has to log in again.
TEST_F(RailwayStation, AWatchedVideoBringsATrainBackAfterTheLogin) {
  visit();
  loadAll();
  DesktopPhone::chooseBy(nullptr);
  Train::instance->requestVideoSpeedUp(1);
  frames(1);
  loseLogin([&] { click("看完了"); });
  comeBack(account);
  visit();
  EXPECT_EQ(text(1, "timetip"), "等待卸货");
}

TEST_F(RailwayStation, WhoPaysBeforeHisVideoCountsKeepsTheVideo) {
  visit();
  loadAll();
  DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });  // to the end
  server.setDelay(1.5);
  click(&part(1, "btnVideo"));
  frames(2);
  click(&part(1, "btnSpeedUp"));
  frames(8);
  EXPECT_EQ(player.of<Videos>().left[AdManager::AdModule::TrainSpeedUp], 5);
}

TEST_F(RailwayStation, TakesATicketForMissingGoods) {
  visit();
  TrainBody& wagon = *train(1).front();
  const int item = wagon.getItem()->itemid();
  command(str("item ", item, " ", -int(bag.count(item))));
  const double tickets = bag.count(standIn);
  click(goods(wagon));
  click("btnFill");
  frames(0.5f);
  EXPECT_TRUE(seen("材料不足")) << "what is missing can be bought";
  click("Buy");
  frames(0.5f);
  EXPECT_EQ(bag.count(item), wagon.getItem()->num());
  click("repayBtn");
  frames(0.5f);
  EXPECT_EQ(bag.count(standIn), tickets - 1);
  EXPECT_EQ(bag.count(item), wagon.getItem()->num());
  EXPECT_TRUE(until([&] { return wagon.isFull(); }));
}

TEST_F(RailwayStation, KeepsGoodsThatTheServerDoesNotHandOver) {
  visit();
  loadAll();
  click(&part(1, "btnSpeedUp"));
  frames(4);
  server.game().silent = true;
  sweep(1);
  TrainBody& first = *train(1).front();
  EXPECT_FALSE(first.object().findDeep("itemNum")->active());
  EXPECT_TRUE(until([&] { return first.object().findDeep("itemNum")->active(); }, 20));
  server.game().silent = false;
  frames(10);  // until the line is back
  const int item = first.getItem()->itemid();
  const double held = bag.count(item);
  sweep(1);
  frames(0.5f);
  EXPECT_GT(bag.count(item), held);
}

TEST_F(RailwayStation, LeavesGoodsOnTheTrainWhenTheWarehouseIsFull) {
  visit();
  loadAll();
  click(&part(1, "btnSpeedUp"));
  frames(4);
  command("item 1001 5000");
  const auto goods = train(1).front()->getItem();
  const double held = bag.count(goods->itemid());
  sweep(1);
  EXPECT_EQ(bag.count(goods->itemid()), held);
  TrainBody& first = *train(1).front();
  EXPECT_TRUE(first.isFull());
  for (frames(1); seen("太棒了"); frames(1)) click("太棒了");
  const SceneObject& place = this->goods(first);
  Input::touch(0, TouchPhase::Began, place.inParents<Canvas>()->toScreen(place.worldPosition().xy()));
  frames(1);
  picture("train_held");
  EXPECT_TRUE(seen(std::string(ItemJsonData::getItemData(goods->itemid())->F_name))) << "what it has brought";
}

TEST_F(RailwayStation, OpensFurtherLinesOneByOne) {
  visit();
  EXPECT_EQ(text(2, "unlockTip"), "可解锁");
  EXPECT_EQ(text(3, "unlockTip"), "第三条线路将于16级解锁");
  const double coins = bag.count(coin);
  click(&part(2, "btnboard"));
  frames(1.7f);
  picture("train_opens");
  EXPECT_EQ(bag.count(coin), coins - 1350);
  frames(3);
  EXPECT_EQ(train(2).size(), 4u);
  Train::instance->requestUnlockTrain(part(3, "train").inParents<TrainPort>());
  frames(2);
  EXPECT_EQ(text(3, "unlockTip"), "第三条线路将于16级解锁") << "the server knows the level";
}

TEST_F(RailwayStation, WhatIsLoadedWhileALineOpensStaysLoaded) {
  visit();
  TrainBody& first = *train(1).front();
  stock(first);
  server.setDelay(0.8);
  click(&part(2, "btnboard"));
  click(goods(first));
  frames(0.8f);  // the list of lines is on its way
  click("btnFill");
  frames(6);
  EXPECT_EQ(train(2).size(), 4u);
  EXPECT_TRUE(train(1).front()->isFull());
}

class GrownStation : public RailwayStation {
  void SetUp() override {
    player.of<Profile>().level = 16;
    RailwayStation::SetUp();
  }
};

TEST_F(GrownStation, HasThreeLines) {
  visit();
  EXPECT_EQ(text(3, "unlockTip"), "需要解锁上一列高铁");
  click(&part(2, "btnboard"));
  frames(5);
  EXPECT_EQ(text(3, "unlockTip"), "可解锁");
  command(str("item ", coin, " ", -int(bag.count(coin))));
  click(&part(3, "btnboard"));
  frames(1);
  EXPECT_TRUE(part(3, "coverBase").active()) << "it can't be paid";
  const auto line = BuildingLevelJsonData::getItemData(tableKey(BuildingType::gaotie * 100 + 1, 2));
  command(str("item ", coin, " ", costOf(line->F_upgrade_cost).at(coin)));
  click(&part(3, "btnboard"));
  frames(5);
  EXPECT_EQ(train(3).size(), 5u);
  picture("train_lines");
  click("close");
  frames(1);
  picture("train_town_lines");
}

TEST_F(RailwayStation, LetsThePlayerChooseWhatABuffBrings) {
  visit();
  const auto lock = [] { return Ref<SceneObject>(window().findDeep("privilegeContent")->child(0)); };
  ASSERT_TRUE(seen("剩余3次"));
  click("剩余3次");
  frames(0.5f);
  const Ref<SceneObject> choice = window().findDeep("itemChoose")->findDeep("content")->child(2);
  click(choice);
  frames(0.2f);
  picture("train_choice");
  click("确定");
  frames(0.5f);
  EXPECT_TRUE(lock()->findDeep("item")->active());

  constexpr int third = 5003;
  loadAll();
  click(&part(1, "btnSpeedUp"));
  frames(4);
  double expected = bag.count(third) + 1;
  for (TrainBody* wagon : train(1))
    if (wagon->getItem()->itemid() == third) expected += wagon->getItem()->num();
  sweep(1);
  frames(0.5f);
  EXPECT_EQ(bag.count(third), expected);
  EXPECT_TRUE(seen("剩余2次"));
}

TEST_F(RailwayStation, ShowsABadgeWhileATrainCanBeLoaded) {
  visit();
  for (TrainBody* wagon : train(1)) {
    const int item = wagon->getItem()->itemid();
    command(str("item ", item, " ", wagon->getItem()->num() - 1 - int(bag.count(item))));
  }
  EXPECT_TRUE(RedDotDataMgr::Main_Train_isRead);
  const Color red = train(1).front()->object().findDeep("itemNum")->get<Text>()->color;
  stock(*train(1).front());
  EXPECT_FALSE(RedDotDataMgr::Main_Train_isRead);
  EXPECT_NE(train(1).front()->object().findDeep("itemNum")->get<Text>()->color, red);
}

class TrainsInTown : public RailwayStation {
 protected:
  static SceneObject& row(int line) {
    return *TrainMap::instance->object().find(line == 1 ? "first" : "second");
  }
  static std::vector<std::string> looks(int line) {
    std::vector<std::string> shown;
    for (mapTrainCell* cell : row(line).inChildren<mapTrainCell>())
      shown.push_back(cell->get<SpriteRenderer>()->sprite->name);
    return shown;
  }
  static size_t visible(int line) {
    return size_t(std::ranges::count_if(row(line).inChildren<mapTrainCell>(), [](mapTrainCell* cell) {
      return cell->get<SpriteRenderer>()->color.a == 1;
    }));
  }
  static std::shared_ptr<protocol::TrainInfo> line(int state, std::vector<bool> full) {
    auto info = std::make_shared<protocol::TrainInfo>();
    info->set_id(2);
    info->set_state(state);
    for (const bool one : full) info->add_items()->set_isfull(one);
    return info;
  }
};

TEST_F(TrainsInTown, ShowWhichCarriagesAreDone) {
  ASSERT_TRUE(until([] { return TrainMap::instance && row(1).childCount(); }));
  const struct {
    int state;
    std::vector<bool> full;
    std::vector<std::string> looks;
  } cases[] = {
      {TrainState::Loading, {false, true, false}, {"farEnd", "waiting", "done", "waiting", "nearEnd"}},
      {TrainState::Unloading, {false, true, true}, {"farEnd", "done", "waiting", "waiting", "nearEnd"}},
      {TrainState::Unloading, {true, true}, {"farEnd", "waiting", "waiting", "nearEnd"}},
      {TrainState::Back, {true, true}, {"farEnd", "waiting", "waiting", "nearEnd"}},
      {TrainState::Away, {true, true}, {}}};
  for (const auto& one : cases) {
    TrainMap::instance->UpdateTrainBody(line(one.state, one.full));
    EXPECT_EQ(looks(2), one.looks) << one.state;
  }
}

TEST_F(TrainsInTown, DriveThroughTheTunnel) {
  ASSERT_TRUE(until([] { return TrainMap::instance && row(1).childCount(); }));
  goTo(UBuildingManager::buildingforTypeDic.at(BuildingType::gaotie));
  picture("train_town_comes");
  EXPECT_TRUE(until([] { return row(1).position().x == 0; }));
  frames(1);
  picture("train_town");
  const size_t whole = visible(1);
  EXPECT_EQ(whole, 5u);

  // A tap on a carriage opens the station, but not beside a window or with a brush in hand, nor does a finger
  // that moves the map.
  const Camera& camera = *CameraManager::instance->MainCamera;
  const Vec3 carriage = row(1).child(2).worldPosition() + Vec3{1, 0.7f, 0};
  const Vec2 place{960, 100};
  const auto comeToIt = [&] {
    camera.object().setPosition(camera.object().position() + carriage - camera.toWorld(place));
  };
  comeToIt();
  click("特权");
  frames(2);
  ASSERT_TRUE(Input::topmost(place)->get<mapTrainCell>());
  press(place);
  frames(2);
  EXPECT_FALSE(Train::instance->showing);
  click("close");
  frames(1);
  Tarn::URoadManager::Instance()->StartRoadEdit(true);
  press(place);
  frames(2);
  EXPECT_FALSE(Train::instance->showing);
  Tarn::URoadManager::Instance()->CancelRoadOperation();
  drag(place - Vec2{0, 40}, {0, 100});
  frames(1);
  EXPECT_FALSE(Train::instance->showing);
  comeToIt();
  press(place);
  frames(2);
  ASSERT_TRUE(Train::instance->showing);
  loadAll();
  click("close");
  EXPECT_TRUE(until([] { return looks(1).empty(); }));
  EXPECT_TRUE(until([] { return visible(1) > 0; }, 130)) << "it comes back while the window is closed";
  frames(0.3f);
  EXPECT_LT(visible(1), whole) << "its end is still in the tunnel";
  picture("train_town_returns");
  frames(2);
  EXPECT_EQ(visible(1), whole);
}

TEST_F(TrainsInTown, StayAtHomeWhenThePlayerVisitsSomebody) {
  ASSERT_TRUE(until([] { return TrainMap::instance && row(1).childCount(); }));
  command("visit");
  ASSERT_TRUE(until([] { return Tarn::UserData::IsVisitor && !covered(); }));
  EXPECT_FALSE(row(1).activeInScene());
  command("home");
  ASSERT_TRUE(until([] { return !Tarn::UserData::IsVisitor && !covered(); }));
  EXPECT_TRUE(row(1).activeInScene());
  EXPECT_EQ(row(1).position().x, 0);
}

namespace {

void visitStation(SpendsOnce& town) {
  town.visit(BuildingType::gaotie);
}
SceneObject& onLine(int line, const char* name) {
  return *Train::instance->object().findDeep("portContent")->child(line - 1).findDeep(name);
}
void loadFirst(SpendsOnce& town, TrainBody& wagon) {
  town.click(*wagon.object().findDeep("btn_item"));
  if (town.seen("btnFill")) town.click("btnFill");
}
void sendAway(SpendsOnce& town) {
  visitStation(town);
  for (TrainBody* wagon : onLine(1, "train").inChildren<TrainBody>()) {
    loadFirst(town, *wagon);
    town.frames(0.5f);
  }
  ASSERT_TRUE(town.until([] { return onLine(1, "speedUpNode").active(); }));
}
TrainBody& firstWagon() {
  return *onLine(1, "train").inChildren<TrainBody>().at(0);
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(
    Railway, SpendsOnce,
    testing::Values(SpendingButton{"Load", MSG::TrainGetReq, visitStation, "高铁站",
                                   [](SpendsOnce& town) { loadFirst(town, firstWagon()); }},
                    SpendingButton{
                        "Unload", MSG::TrainGetReq,
                        [](SpendsOnce& town) {
                          sendAway(town);
                          town.click(onLine(1, "btnSpeedUp"));
                          town.frames(4);
                        },
                        "高铁站",
                        [](SpendsOnce& town) { town.click(*firstWagon().object().findDeep("btn_item")); }},
                    SpendingButton{"HaveItBack", MSG::BuildingAccelerateReq, sendAway, "高铁站",
                                   [](SpendsOnce& town) { town.click(onLine(1, "btnSpeedUp")); }},
                    SpendingButton{"OpenALine", MSG::BuildingUpgradeReq,
                                   [](SpendsOnce& town) {
                                     town.player.of<Profile>().level = 20;  // enough for the next one, too
                                     visitStation(town);
                                   },
                                   "高铁站", [](SpendsOnce& town) { town.click(onLine(2, "btnboard")); }}),
    SpendsOnce::name);
