// The ranking of the port's festival.
#include "activity/RankManager.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "server/activities.h"
#include "server/items.h"
#include "server/mail.h"
#include "server/ranks.h"
#include "tests/support/town.h"

class Rank : public InTown {
 protected:
  static constexpr int festival = 2;

  void openFromThePort() {
    const Ref<UBuilding> port = UBuildingManager::buildingforTypeDic.at(BuildingType::gangkou);
    goTo(port);
    tap(*port);
    frames(2);
    click("btnRank");
    frames(1);
  }
  static std::vector<Ref<SceneObject>> rows() { return seen("content")->children(); }
  static std::string text(SceneObject& row, const char* part) {
    SceneObject* found = row.findDeep(part);
    return found && found->active() ? found->get<Text>()->text() : "";
  }
  static SceneObject& own() { return *seen("ownNode"); }
  void tellRanks(std::initializer_list<std::array<int, 3>> players) {  // id, rank, points
    protocol::ScoreRankRes res;
    res.set_rankneedminscore(20);
    res.set_ownscore(5);
    for (const auto& [id, rank, points] : players) {
      protocol::ScoreRankInfo& info = *res.add_infos();
      info.mutable_player()->set_playerid(id);
      info.mutable_player()->set_name(str("小镇", id));
      info.set_rank(rank);
      info.set_num(points);
    }
    push(res);
  }
};

TEST_F(Rank, ShowsWhoIsAheadAndWhatThatBrings) {
  openFromThePort();
  EXPECT_GT(rows().size(), 10);
  EXPECT_EQ(text(own(), "place"), "暂无排名");
  EXPECT_EQ(text(own(), "score"), "0");
  EXPECT_TRUE(seen("积分需要达到20以上才能参加排行活动"));
  picture("rank_none");

  addToRanking(player, festival, 300, server);
  const Ref<ScrollView> list = seen("content")->inParents<ScrollView>();
  list->toEnd();
  click("奖励");
  frames(0.5f);
  EXPECT_EQ(list->position().y, 1) << "the best rewards come first";
  EXPECT_FALSE(seen("ownNode"));
  EXPECT_TRUE(seen("4~10"));
  picture("rank_rewards");
  click("排名");
  frames(0.5f);
  EXPECT_EQ(text(own(), "town"), "云上小镇");
  EXPECT_EQ(text(own(), "score"), "x300");
  EXPECT_FALSE(seen("积分需要达到20以上才能参加排行活动"));
  picture("rank_list");
}

TEST_F(Rank, TheRewardsAreAskedForOnce) {
  openFromThePort();
  const auto asked = [this] { return std::ranges::count(log, "发送消息：ScoreRankRewardReq"); };
  for (const char* page : {"奖励", "排名", "奖励"}) {
    click(page);
    frames(0.5f);
  }
  EXPECT_TRUE(seen("4~10"));
  EXPECT_EQ(asked(), 1);
  RankManager::instance->askAgain();  // another festival may have begun
  frames(0.5f);
  EXPECT_EQ(asked(), 2);
}

TEST_F(Rank, GivesMedalsToThree) {
  MainButtonUi::_instance->showRank(festival);
  frames(1);
  const int me = account.id;
  tellRanks({{1, 1, 50}, {2, 2, 40}, {me, 3, 30}, {4, 4, 20}, {5, 5, 0}});
  ASSERT_EQ(rows().size(), 4) << "who has nothing is not shown";
  const auto medal = [](SceneObject& row) { return row.findDeep("medal")->active(); };
  EXPECT_TRUE(medal(*rows()[2]));
  EXPECT_FALSE(medal(*rows()[3]));
  EXPECT_EQ(text(*rows()[3], "place"), "4");
  EXPECT_TRUE(medal(own()));
  EXPECT_EQ(own().get<Image>()->sprite, rows()[2]->get<Image>()->sprite);
  tellRanks({{1, 1, 50}, {me, 4, 30}});
  EXPECT_FALSE(medal(own()));
  EXPECT_EQ(own().get<Image>()->sprite, rows()[1]->get<Image>()->sprite) << "nothing of the medal stays";
  EXPECT_EQ(text(own(), "place"), "4");
  tellRanks({{1, 1, 50}});
  EXPECT_EQ(text(own(), "place"), "暂无排名");
  EXPECT_EQ(text(own(), "score"), "5");
}

TEST_F(Rank, ThePlaceIsPaidWhenTheFestivalIsOver) {
  addToRanking(player, festival, 100000, server);
  const Opening now = openingOf(server.millis());
  server.setAhead(double(now.to - server.millis()) / 1000 + 10);
  frames(4);
  const auto& letters = player.of<MailBag>().letters;
  ASSERT_EQ(letters.back().title, "港口排行");
  EXPECT_FALSE(letters.back().rewards.empty());
  const size_t count = letters.size();
  frames(7);
  EXPECT_EQ(letters.size(), count) << "once";
}
