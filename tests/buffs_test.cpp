// What helps the player for a time: the list, the tip that tells of it, and what comes of it.
#include "building/BuffManager.h"
#include "building/BuffTip.h"
#include "engine/text.h"
#include "game/Buff.pb.h"
#include "game/BuildingMsg.pb.h"
#include "main/UserInfo.h"
#include "tests/support/town.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

using Manager = UBuildingManager;

class Buffs : public InTown {
 protected:
  void tellBuffs(const std::vector<std::pair<int, int64_t>>& buffs) {  // and the seconds that they last
    protocol::GlobalBuffsRes all;
    for (const auto& [id, seconds] : buffs) {
      all.add_buffs()->set_buffid(id);
      all.mutable_buffs(all.buffs_size() - 1)->set_endtime((Net::Connection::now() + seconds) * 1000 + 500);
    }
    push(all);
  }
  static std::vector<int> inForce() {
    std::vector<int> ids;
    for (const auto& buff : BuffManager::buffList) ids.push_back(buff->id);
    return ids;
  }
  static std::vector<std::string> times() {
    std::vector<std::string> texts;
    for (const auto& cell : seen("buffContent")->children())
      if (cell->active()) texts.push_back(cell->findDeep("Time")->get<Text>()->text());
    return texts;
  }
};

using Texts = std::vector<std::string>;

TEST_F(Buffs, EndByThemselves) {
  EXPECT_EQ(inForce(), (std::vector{101, 102, 103, 112})) << "the first login of a day brings something";
  tellBuffs({{104, 5}, {2001, 100}, {4711, 100}, {101, 90}});
  EXPECT_EQ(inForce(), (std::vector{104, 101}));
  pass(4);
  EXPECT_EQ(inForce().size(), 2);
  pass(2);
  EXPECT_EQ(inForce(), std::vector{101});
  tellBuffs({{101, 1}});
  EXPECT_TRUE(seen("buffListBtn"));
  Clock::advance(3);
  BuffManager::updateBuffTime();  // a field has looked first
  frames(1);
  EXPECT_FALSE(seen("buffListBtn"));
}

TEST_F(Buffs, AreListedWithTheTimeThatIsLeft) {
  tellBuffs({{101, 90090}, {102, 7230}, {103, 3590}, {104, 6}});
  const Canvas& canvas = *seen("buffListBtn")->inParents<Canvas>();
  const Vec2 button = canvas.toScreen(seen("buffListBtn")->worldRect().center());
  Input::touch(0, TouchPhase::Began, button);
  frames(1);
  Input::touch(0, TouchPhase::Ended, button);
  frames();
  picture("buffs");
  EXPECT_THAT(times(), testing::ElementsAre("1天", "2小时", "59分钟", testing::AnyOf("4秒", "5秒")));
  frames(7);
  EXPECT_EQ(times().size(), 3);

  // A single one, until it ends.
  click(seen("buffTip")->findDeep("button"));
  tellBuffs({{105, 2}, {106, 600}});
  UserInfo::instance->buffTip->get<BuffTip>()->showSingleBuff(BuffManager::buffList[0]);
  frames();
  EXPECT_EQ(times().size(), 1);
  frames(4);
  EXPECT_EQ(times(), Texts{"9分钟"});
}

// The day's presents, the monthly card and all privileges.
TEST_F(Buffs, AllFitOnTheScreen) {
  std::vector<std::pair<int, int64_t>> all;
  for (const int id : {101, 102, 103, 105, 107, 110, 112, 121, 122, 123}) all.emplace_back(id, 1000);
  tellBuffs(all);
  UserInfo::instance->buffTip->get<BuffTip>()->show();
  frames();
  picture("buffs_all");
  EXPECT_EQ(times().size(), all.size());
  const SceneObject& board = *seen("buffTip");
  EXPECT_GT(board.worldRect().y, board.inParents<Canvas>()->object().worldRect().y);
}

TEST_F(Buffs, AreNoLongerToldOfOnceTheWindowThatAskedCloses) {
  MainButtonUi::_instance->InitWindow(WindowType::Train, Manager::buildingforTypeDic.at(BuildingType::gaotie),
                                      {});
  frames(2);
  click(seen("buffListContent")->child(0));
  frames();
  ASSERT_TRUE(seen("buffTip"));
  click(seen("buffTip")->findDeep("Time"));
  EXPECT_TRUE(seen("buffTip")) << "it was touched itself";
  click("close");
  frames(1);
  EXPECT_FALSE(MainButtonUi::opened<BaseWindow>(WindowType::Train));
  EXPECT_FALSE(seen("buffTip"));
}

TEST_F(Buffs, MakeFactoriesFaster) {
  constexpr int flour = 4001;
  const Ref<UBuilding> mill = Manager::buildingforTypeDic.at(BuildingType::shipinjiagongchang);
  protocol::BuildingSynthesisReq request;
  request.set_buildingid(mill->id);
  request.set_synthesisid(flour);
  Net::send(request);
  frames(0.3f);
  const protocol::SynthesisData& job = mill->factoryData->synthesisdata();
  EXPECT_EQ(job.endtime() - job.starttime(), 28500) << "of 30 seconds";
}
