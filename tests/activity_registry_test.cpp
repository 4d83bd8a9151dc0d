// What the game knows of the server's activities.
#include "activity/ActivityManager.h"
#include "core/PlayerPrefsOverride.h"
#include "game/ActivityMsg.pb.h"
#include "tests/support/town.h"

class ActivityRegistry : public InTown {
 protected:
  struct Told {
    int id;
    std::string page;
    int64_t from = 0, to = 0;  // seconds
  };
  void list(const std::vector<Told>& activities) {
    protocol::ActivityInfosRes reply;
    for (const Told& told : activities) {
      protocol::ActivityInfo& info = *reply.add_infos();
      info.set_activityid(told.id);
      info.set_uiid(told.page);
      info.set_opentime(told.from * 1000);
      info.set_endtime(told.to * 1000);
    }
    push(reply);
  }
};

TEST_F(ActivityRegistry, KnowsWhatIsOpen) {
  EXPECT_TRUE(ActivityManager::getActivity(201)) << "known before the town appears";
  const int64_t now = Net::Connection::now();
  const struct {
    int64_t from, to;
    bool open;
  } cases[] = {{-5, 60, true}, {5, 60, false}, {-60, 1, false}, {-60, -1, false}, {-60, 5, true}};
  for (const auto& [from, to, open] : cases) {
    list({{50, "snow season", now + from, now + to}});
    EXPECT_EQ(ActivityManager::isActivityOpen(" snowseason"), open) << from << " " << to;
  }
  EXPECT_FALSE(ActivityManager::isActivityOpen(""));
}

TEST_F(ActivityRegistry, KeepsARecordForEachActivityOfAPage) {
  list({{50, "page", 1, 2}, {51, "page", 3, 4}});
  EXPECT_EQ(ActivityManager::getActivity("page")->activityId, 51);
  EXPECT_EQ(ActivityManager::getActivity(50)->endTime, 2000);
}

TEST_F(ActivityRegistry, CallsEverybodyWhoWaitsForTheList) {
  std::string called;
  ActivityManager::requestActivities("", [&] {
    called += "1";
    throw std::runtime_error("the first one fails");
  });
  ActivityManager::requestActivities("", [&] { called += "2"; });
  frames(0.5f);
  EXPECT_EQ(called, "12");
}

TEST_F(ActivityRegistry, TellsMiniGamesThatThePlayerHasNotSeen) {
  constexpr int64_t opened = 1'790'000'000;  // its stamp is negative, and stored in players' settings
  const int stamp = int(uint32_t(opened * 1000)) / 1000;
  list({{4, "", opened, opened + 60}});
  EXPECT_EQ(ActivityManager::miniGamesDic.at("xdtx"), stamp);
  EXPECT_EQ(ActivityManager::miniGamesDic.at("zcc"), 0);
  EXPECT_TRUE(ActivityManager::activityopen);
  PlayerPrefsOverride::SetInt("xdtx", stamp);
  ActivityManager::requestActivity(5, "port");
  frames(0.5f);
  EXPECT_TRUE(ActivityManager::activityopen) << "who asks for one hears nothing of the others";
  list({{5, "", opened, opened + 60}});
  EXPECT_TRUE(ActivityManager::miniGamesDic.empty());
  list({{4, "", opened, opened + 60}});
  EXPECT_FALSE(ActivityManager::miniGamesDic.contains("xdtx")) << "seen";
}
