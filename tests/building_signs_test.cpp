// What floats over buildings beside their labels, and what heritage sites tell.
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "main/UserInfo.h"
#include "tests/support/town.h"

using Manager = UBuildingManager;
using Type = BuildingType;

class Signs : public InTown {
 protected:
  static Vec2 distance(const std::string& sign, const UBuilding& building) {
    const SceneObject& object = *seen(sign);
    return object.inParents<Canvas>()->toScreen(object.worldPosition().xy()) -
           CameraManager::instance->MainCamera->toScreen(building.object().worldPosition());
  }
};

TEST_F(Signs, TheTownsNameStandsOverItsSign) {
  const Ref<UBuilding> sign = Manager::buildingforTypeDic.at(Type::mingpai);
  goTo(sign);
  frames();
  picture("sign_town");
  const Vec2 before = distance("TownTip", *sign);
  drag({900, 200}, {200, 90});
  EXPECT_LT(Vec2::distance(distance("TownTip", *sign), before), 0.5f);
  UserInfo::instance->townName->setText("山下小镇");
  frames();
  EXPECT_EQ(seen("nameText")->get<Text>()->text(), "山下小镇");

  command("visit");
  ASSERT_TRUE(until([] { return Tarn::UserData::IsVisitor && !covered(); }, 60));
  EXPECT_FALSE(sign);
  ASSERT_TRUE(seen("TownTip"));
  EXPECT_EQ(seen("nameText")->get<Text>()->text(), "隔壁的小镇");
}

TEST_F(Signs, AHintPointsAtWhoHasNothingToDo) {
  const Ref<UBuilding> idle = Manager::building(Manager::gengdiList.front());
  Manager::GengDiRedDotIdle = {{idle->id, idle}};
  Manager::Instance()->UpdateRedDotSynthesisDataTips();
  pass(60);
  EXPECT_FALSE(seen("RedDotTip"));
  pass(2);
  ASSERT_TRUE(seen("RedDotTip"));
  goTo(idle);
  frames(0.5f);
  picture("sign_idle");
  click(seen("RedDotTip")->child(0));
  frames();
  EXPECT_FALSE(seen("RedDotTip"));

  // The next one is another's.
  const Ref<UBuilding> factory = Manager::buildingforTypeDic.at(Type::siliaochang);
  Manager::GengDiRedDotIdle = {{factory->id, factory}};
  ASSERT_TRUE(until([] { return bool(seen("RedDotTip")); }, 65));
  goTo(factory);
  frames();
  const Vec2 there = distance("RedDotTip", *factory);
  EXPECT_LT(there.length(), 300);
}

// They have all finished while the phone slept.
TEST_F(Signs, ProductsAreOfferedTogetherOnASlowLine) {
  std::vector<Ref<UBuilding>> factories;
  for (const auto& [type, recipe] : {std::pair{Type::shipinjiagongchang, 4001}, {Type::siliaochang, 2002}}) {
    factories.push_back(Manager::buildingforTypeDic.at(type));
    protocol::BuildingSynthesisReq request;
    request.set_buildingid(factories.back()->id);
    request.set_synthesisid(recipe);
    Net::send(request);
    frames(0.5f);
    ASSERT_TRUE(factories.back()->making);
  }
  server.setDelay(2);
  Clock::advance(100);
  const auto offers = [](const Ref<UBuilding>& one) { return one->producttip->active(); };
  EXPECT_TRUE(until([&] { return std::ranges::all_of(factories, offers); }, 5));
}

TEST_F(Signs, HeritageSitesTellTheirStory) {
  const Ref<UBuilding> museum = Manager::buildingforTypeDic.at(Type::jinianguan01);
  goTo(museum);
  tap(*museum);
  frames(1.5f);
  picture("heritage");
  EXPECT_TRUE(seen("村史纪念馆"));
  EXPECT_TRUE(CameraManager::instance->IsUsingUI);
  MainButtonUi::_instance->CloseAllWnd();
  EXPECT_FALSE(CameraManager::instance->IsUsingUI) << "the map can't be moved any more";
}
