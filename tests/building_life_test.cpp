// What moves in the town without the player: figures of buildings, animals, farmers; and the effects around
// a building.
#include "building/UBuildingAnimalTrace.h"
#include "building/UBuildingFarmer.h"
#include "building/UbuildingSpineManager.h"
#include "core/AssetsManager.h"
#include "engine/loop.h"
#include "engine/particles.h"
#include "game/BuildingMsg.pb.h"
#include "tests/support/town.h"

using Manager = UBuildingManager;
using Type = BuildingType;
using testing::Each;
using testing::ElementsAre;

class BuildingLife : public InTown {
 protected:
  // A building on free land, as the server tells it.
  Ref<UBuilding> put(int type, int level = 1, Cell cell = {60, 62}) {
    protocol::BuildingInitRes world;
    protocol::BuildingInfo& info = *world.mutable_infos()->add_datas();
    info.set_id(++last);
    info.mutable_pro()->set_modelid(type);
    info.mutable_pro()->set_modellevel(level);
    info.mutable_pro()->mutable_location()->set_x(cell.x);
    info.mutable_pro()->mutable_location()->set_y(cell.y);
    push(world);
    return Manager::building(last);
  }

  struct Job {
    int slot, age, left;  // seconds
  };
  void produce(const Ref<UBuilding>& farm, const std::vector<Job>& jobs, int recipe = 3001) {
    protocol::BuildingHusbandryRes news;
    news.set_buildingid(farm->id);
    for (const Job& job : jobs) {
      protocol::SynthesisData& data = *news.add_synthesisdata();
      data.set_index(job.slot);
      data.set_synthesisid(recipe);
      data.set_starttime(server.millis() - job.age * 1000);
      data.set_endtime(server.millis() + job.left * 1000);
    }
    push(news);
  }
  // What the animals do once they have finished what they did; "" for one that isn't there.
  std::vector<std::string> animals(const Ref<UBuilding>& farm) {
    frames(4);
    std::vector<std::string> doing;
    for (const auto& animal : farm->spineObj->get<UbuildingSpineManager>()->animals)
      doing.push_back(animal->object().active() ? animal->playing().substr(strlen("animation/")) : "");
    return doing;
  }
  void show(const Ref<UBuilding>& building, const std::string& name) {
    goTo(building);
    CameraManager::instance->MainCamera->halfHeight = 5;
    frames();
    picture(name);
  }
  static bool seenEffect(const UBuilding& building, EffectState state) {
    const SceneObject* effects = building.object().find("effects");
    return effects && effects->child(int(state) - 1).active();
  }

  int last = 900000;
};

TEST_F(BuildingLife, EveryFigureAndEffectIsThere) {
  for (const auto& [id, row] : BuildingBaseData::dataDic) {
    const std::string size = str(row->F_size_x, "X", row->F_size_y),
                      small = str(row->F_size_x, "x", row->F_size_y);
    EXPECT_TRUE(AssetsManager::LoadBuildingDownEffect("building_fx_" + size + "_Down")) << row->F_name;
    EXPECT_TRUE(AssetsManager::LoadBuildingDownEffect("dikuai_weizhi_" + small)) << row->F_name;
    if (row->F_spine_animation.empty()) continue;
    const SceneObject* figure = AssetsManager::LoadBuildingSpinePrefab(id, 0);
    ASSERT_TRUE(figure) << row->F_name;
    if (id == Type::gengdi) continue;
    for (const auto& action : row->Actions())
      if (!action.empty())
        EXPECT_TRUE(figure->get<UbuildingSpineManager>()->skeletonAnimation->has(std::string(action)))
            << row->F_name << " " << action;
  }
}

TEST_F(BuildingLife, AFactoryShowsWhatItDoes) {
  const Ref<UBuilding> factory = put(Type::guantouchang);
  const Ref<Figure> figure = factory->spineObj->get<UbuildingSpineManager>()->skeletonAnimation;
  EXPECT_FALSE(factory->picture().enabled()) << "the figure stands in its place";
  EXPECT_EQ(figure->playing(), "animation/idle");
  const auto tells = [&](bool works, int finished) {
    protocol::BuildingFactoryRes news;
    news.set_buildingid(factory->id);
    if (works) news.mutable_synthesisdata()->set_endtime(server.millis() + 60000);
    for (int i = 0; i < finished; ++i) news.add_finishlist()->set_itemid(4001);
    push(news);
    return figure->playing();
  };
  EXPECT_EQ(tells(true, 1), "animation/making");
  factory->updateModel(2, 0, true);
  EXPECT_EQ(figure->playing(), "animation/making") << "an improved or moved one goes on";
  show(factory, "life_factory");
  EXPECT_EQ(tells(false, 1), "animation/end");
  EXPECT_EQ(tells(false, 0), "animation/idle");
}

TEST_F(BuildingLife, AnimalsEatWhileTheyProduceAndSleepWithoutWork) {
  const Ref<UBuilding> cows = put(Type::nainiuchang), pigs = put(Type::yangzhuchang, 4, {63, 62});
  EXPECT_THAT(animals(cows), ElementsAre("idle", "idle", "")) << "three places at level 1";
  produce(cows, {{2, 10, 90}, {3, 100, 0}});
  EXPECT_THAT(animals(cows), ElementsAre("making", "end", ""));
  produce(pigs, {{1, 10, 90}, {4, 60, 40}, {5, 10, 90}, {6, 100, 0}, {7, 10, 90}});
  EXPECT_THAT(animals(pigs), ElementsAre("making_a", "making_b", "end"));
  show(pigs, "life_farms");
  frames(45);
  EXPECT_THAT(animals(pigs), ElementsAre("making_b", "end", "end")) << "by itself, as time goes by";
  pigs->updateModel(4, 0, true);
  EXPECT_THAT(animals(pigs), ElementsAre("making_b", "end", "end")) << "an improved farm goes on";
  for (int told = 0; told < 4; ++told) produce(pigs, {{2, 100, 0}, {4, 100, 0}, {6, 100, 0}});
  produce(pigs, {});
  EXPECT_THAT(animals(pigs), Each("idle")) << "all places have been emptied in one go";
}

TEST_F(BuildingLife, SomebodyLooksAfterEmptyFields) {
  const auto farmers = [] {
    return std::ranges::count_if(Manager::gengdiList, [](int id) {
      return Manager::building(id)->spineObj->find("worker")->active();
    });
  };
  EXPECT_GT(farmers(), 0);
  for (int id : Manager::gengdiList) produce(Manager::building(id), {{1, 1, 5000}}, 1020);
  EXPECT_EQ(farmers(), 0);
  show(Manager::building(Manager::gengdiList[5]), "life_rice");
  const Ref<UBuilding> field = Manager::building(Manager::gengdiList[0]);
  EXPECT_TRUE(field->spineObj->get<UbuildingSpineManager>()->IsSpineShowing()) << "rice is a figure";
  produce(field, {});
  EXPECT_EQ(farmers(), 1) << "the first one comes for sure";
}

TEST_F(BuildingLife, AnimalsRoamPlotsThatNobodyCanOpenYet) {
  const auto& plots = Manager::weijiesuoList;
  const auto roams = [&](bool open) {
    const auto plot =
        std::ranges::find_if(plots, [&](const auto& one) { return one->GetCheckCanUnlock() == open; });
    const Ref<UBuildingAnimalTrace> trace = (*plot)->animalTrace;
    do trace->show(trace->CurryBuilding->MaterialIndex, trace->CurryBuilding);
    while (!trace->traceContent);
    EXPECT_TRUE(!trace->spine);
    frames(10);
    return bool(trace->spine);
  };
  EXPECT_TRUE(roams(false));
  EXPECT_FALSE(roams(true));
}

TEST_F(BuildingLife, EffectsFollowTheState) {
  const Ref<UBuilding> market = put(Type::nongmaoshichang);
  market->ShowEffects(EffectState::Down, true);
  EXPECT_TRUE(seenEffect(*market, EffectState::Down));
  show(market, "life_dust");
  frames(3.2f);
  EXPECT_FALSE(seenEffect(*market, EffectState::Down)) << "dust settles";
  market->ShowEffects(EffectState::Ready, true);
  market->ShowEffects(EffectState::Ready, true);
  EXPECT_EQ(market->object().find("effects/Ready")->childCount(), 1);
  market->ShowEffects(EffectState::End, true);
  EXPECT_FALSE(seenEffect(*market, EffectState::Ready));
  show(market, "life_burst");
  EXPECT_EQ(market->object().find("effects/End")->position(), Vec3(3, 1));
  market->ShowEffects(EffectState::None, true);
  EXPECT_FALSE(seenEffect(*market, EffectState::End));
}

TEST_F(BuildingLife, AnOpenedPlotGoesWithABurst) {
  SceneObject& town = *Scene::find("Building");
  const auto leaves = [&](bool opened) {
    const Ref<UBuilding> plot = Manager::weijiesuoList.front();
    const int before = town.childCount();
    plot->isUnlock = opened;
    plot->setState(UBuilding::Removed, nullptr, false);
    return town.childCount() - (before - 1);
  };
  EXPECT_EQ(leaves(false), 0);
  EXPECT_EQ(leaves(true), 2) << "the burst, and the picture that fades";
  frames(3.2f);
  EXPECT_EQ(Scene::find("Building/End"), nullptr);
}

TEST_F(BuildingLife, APictureRestsWhereItStoodAfterItWasPutDown) {
  constexpr int fence = 8001;
  const Ref<UBuilding> inn = put(Type::minxiu, 1, {63, 62}), mirrored = put(fence);
  put(fence, 1, {59, 62});  // beside it
  ASSERT_EQ(mirrored->picture().object().scale().x, -1);
  for (const auto& one : {inn, mirrored}) {
    const SceneObject& picture = one->picture().object();
    const Vec3 place = picture.position(), scale = picture.scale();
    one->animate(AnimationType::Up);
    frames(0.5f);
    one->ShowEffects(EffectState::Down, true);
    frames(1);
    EXPECT_EQ(picture.position(), place);
    EXPECT_EQ(picture.scale(), scale);
  }
}

// --- Walking ---

class Farmer : public testing::Test {
 protected:
  void SetUp() override {
    Clock::drive(1'700'000'000'000);
    float x = 0;
    for (const char* mark : {"idle", "path", "work"}) {
      x += 1;
      points.addChild(mark).setPosition({x, x * x});
    }
    farmer.spine = walker.add<Figure>();
    farmer.mvtrans = points;
  }
  // The seconds until he stands on a point.
  float reaches(int point) {
    const Vec3 place = points.child(point).position();
    for (float time = 0; time < 60; time += step, Loop::frame(step))
      if (Vec3::distance(walker.position(), place) < 0.001f) return time;
    return 60;
  }

  static constexpr float step = 0.02f;
  SceneObject& points = Scene::root().addChild("points");
  SceneObject& walker = Scene::root().addChild("worker");
  UBuildingFarmer& farmer = walker.add<UBuildingFarmer>();
};

TEST_F(Farmer, WalksToAndFroAndStopsWhereThereIsSomethingToDo) {
  farmer.Show();
  EXPECT_EQ(reaches(0), 0);
  const float first = std::hypot(1.f, 3.f) * 4, second = std::hypot(1.f, 5.f) * 4;
  const float idles = reaches(1) - first;
  EXPECT_GT(idles, 0.2f);
  EXPECT_LT(idles, 2.6f);
  EXPECT_NEAR(reaches(2), second, 0.1f) << "without a rest";
  EXPECT_GT(reaches(1), second + 0.9f) << "he works, and turns round";

  farmer.Hide();
  farmer.Show();
  EXPECT_EQ(reaches(0), 0) << "he begins anew";
  points.child(2).destroy();
  points.child(1).destroy();
  farmer.Show();
  EXPECT_FALSE(walker.active()) << "there is nowhere to go";
}
