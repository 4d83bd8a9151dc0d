// The thief in the player's fields.
#include "badges/RedDotDataMgr.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "game/Farm.pb.h"
#include "main/MainMenuManager.h"
#include "server/items.h"
#include "social/StealManager.h"
#include "social/StealMap.h"
#include "tests/support/town.h"

class Steal : public InTown {
 protected:
  static constexpr int wheat = 1001;
  std::vector<int> fields;

  void sow(int count) {
    for (int i = 0; i < count; ++i) {
      fields.push_back(UBuildingManager::gengdiList.at(i));
      protocol::BuildingSynthesisReq request;
      request.set_buildingid(fields.back());
      request.set_synthesisid(wheat);
      request.set_index(1);
      Net::send(request);
    }
    frames(0.5f);
  }
  // The server's clock goes on, and the client hears of it.
  void pass(float seconds) {
    ahead += seconds;
    server.setAhead(ahead);
    frames(7);
  }
  void letHimCome(int ripe = 3) {
    sow(ripe);
    pass(150);
    ASSERT_TRUE(until([] { return bool(thief()); }, 10));
  }
  static Ref<SceneObject> thief() {
    const Ref<StealMap> map = StealMap::GetInstance();
    const Ref<SceneObject> node = map ? map->CurryNode : nullptr;
    return node && node->childCount() && node->child(0).active() ? Ref(node->child(0)) : nullptr;
  }
  void look() {
    bool there = false;
    CameraManager::instance->moveMainCameraToPosition(
        UBuildingManager::building(fields[0]), [&] { there = true; }, 0.2f);
    until([&] { return there; }, 5);
  }
  static std::string timeLeft() {
    const Ref<SceneObject> time = seen("RemainingTime");
    return time ? time->get<Text>()->text() : "";
  }

  float ahead = 0;
};

TEST_F(Steal, TakesALittleOfWhatIsRipe) {
  EXPECT_EQ(timeLeft(), "");
  letHimCome();
  EXPECT_FALSE(RedDotDataMgr::Main_Steal_isRead);
  EXPECT_TRUE(timeLeft().ends_with("分钟")) << timeLeft();
  look();
  picture("steal_thief");
  click("btnSteal");
  frames(1);
  EXPECT_TRUE(seen("现在没有作物被摘走"));
  picture("steal_nothing");
  click("close");
  frames(1);

  ASSERT_TRUE(until([] { return !StealManager::beStealItem.empty(); }, 40));
  EXPECT_EQ(UBuildingManager::canBeSteal.size(), 2) << "one field has too little left";
  click("btnSteal");
  frames(1);
  EXPECT_EQ(seen("count")->get<Text>()->text(), "1");
  picture("steal_window");
  click("close");
  frames(1);

  ASSERT_TRUE(until([] { return UBuildingManager::canBeSteal.empty(); }, 90));
  frames(35);
  EXPECT_EQ(StealManager::beStealItem.size(), 1);
  EXPECT_EQ(StealManager::beStealItem[0]->num(), 3) << "one from each field, and no more";
  const double before = player.of<Bag>().count(wheat);
  for (const int field : fields) {
    protocol::BuildingSynthesisCollectReq request;
    request.set_buildingid(field);
    request.set_index(1);
    Net::send(request);
  }
  frames(1);
  EXPECT_EQ(player.of<Bag>().count(wheat), before + 3);
}

TEST_F(Steal, IsDrivenAwayByATap) {
  letHimCome(int(UBuildingManager::gengdiList.size()));  // also the one behind him
  look();
  const double coins = player.of<Bag>().count(Bag::Coin);
  const SceneObject& bubble = *thief()->findDeep("place");
  press(CameraManager::instance->MainCamera->toScreen(bubble.worldPosition()));
  EXPECT_GT(player.of<Bag>().count(Bag::Coin), coins);
  EXPECT_FALSE(seen("Plant")) << "he stands before ripe fields";
  picture("steal_driven");
  EXPECT_TRUE(RedDotDataMgr::Main_Steal_isRead);
  frames(3);
  EXPECT_FALSE(thief());
  EXPECT_EQ(timeLeft(), "");
  const double after = player.of<Bag>().count(Bag::Coin);
  frames(0.5f);
  Net::send(protocol::FarmRandomStealDriveReq());
  frames(0.5f);
  EXPECT_EQ(player.of<Bag>().count(Bag::Coin), after) << "nobody is there any more";
}

TEST_F(Steal, GoesWhenHisTimeIsOver) {
  letHimCome();
  pass(240);
  frames(3);
  EXPECT_TRUE(RedDotDataMgr::Main_Steal_isRead);
  EXPECT_FALSE(thief());
}

TEST_F(Steal, StaysAtHomeWhenThePlayerVisitsSomebody) {
  letHimCome();
  command("visit");
  ASSERT_TRUE(until([] { return covered(); }, 3));
  ASSERT_TRUE(until([] { return !covered(); }, 60));
  EXPECT_FALSE(thief());
  command("home");
  ASSERT_TRUE(until([] { return covered(); }, 3));
  ASSERT_TRUE(until([] { return !covered(); }, 60));
  EXPECT_TRUE(thief());
}

TEST_F(Steal, TakesFromOwnRipeFieldsOnly) {
  letHimCome();
  frames(16);
  const auto take = [&](int building) {
    protocol::FarmRandomStealDoReq request;
    request.set_buildingid(building);
    Net::send(request);
    frames(0.5f);
    int sum = 0;
    for (const auto& item : StealManager::beStealItem) sum += item->num();
    return sum;
  };
  const int before = take(UBuildingManager::gengdiList.back());
  EXPECT_EQ(take(404), before);
  EXPECT_EQ(take(Tarn::CommonVariable::ShopBuildingId), before);
}
