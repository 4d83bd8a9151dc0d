// What festivals owe when they are over: a letter brings what was earned or paid for, and nobody has fetched.
#include "engine/time.h"
#include "server/activities.h"
#include "server/items.h"
#include "server/mail.h"
#include "server/passes.h"
#include "server/scores.h"
#include "server/tasks.h"
#include "tests/support/served.h"

class Festival : public Served {
 protected:
  int64_t turn = openingOf(1'790'000'000'000).to;
  Visitor punctual{"punctual"}, late{"late"};

  void SetUp() override {
    Clock::drive(turn - 600'000);
    restart();
  }
  void restart() {
    start();
    for (Visitor* one : {&punctual, &late}) logIn(*one);
  }
  // What somebody has got from doing something.
  template <class F>
  std::map<int, double> gain(Visitor& one, F deed) {
    const auto before = bag(one);
    deed();
    auto gained = bag(one);
    for (const auto& [id, count] : before) gained[id] -= count;
    std::erase_if(gained, [](const auto& item) { return item.second == 0; });
    return gained;
  }
  // Letters with this mark in their text.
  std::vector<int> letters(const Visitor& one) {
    std::lock_guard hold(server->lock());
    std::vector<int> ids;
    for (const auto& letter : player(one).of<MailBag>().letters)
      if (letter.text.find("还有奖励没有领取") != letter.text.npos) ids.push_back(letter.id);
    return ids;
  }
};

TEST_F(Festival, ALetterBringsWhatNobodyHasFetched) {
  constexpr int pass = 10101, levels = 10102, port = 1;
  const int number = int(openingOf(turn - 1).from / 86'400'000);
  const auto claimLevel = [&](Visitor& one, int level, int kind) {
    ask(one, str("ActiveGetRewardReq acitiveId: ", number, " rewardLevel: ", level, " rewardType: ", kind));
  };
  for (Visitor* one : {&punctual, &late}) {
    server->serve([&] {
      Reply reply(*server);
      bringPass(player(*one), pass, reply);
      bringPass(player(*one), levels, reply);
      addScore(player(*one), port, 30, reply);
      progress(player(*one), Counted::Delivered, 0, 30, reply);  // of the season's, too
      progress(player(*one), Counted::Sold, 1001, 150, reply);
    });
    for (const int kind : {0, 1}) claimLevel(*one, 3, kind);
    ask(*one, "ScoreRewardReq activityId: 1 score: 10");
    ask(*one, "TaskGetRewardReq taskId: 84002");
  }
  const auto owed = gain(punctual, [&] {
    for (int level = 0; level <= 25; ++level)
      for (const int kind : {0, 1}) claimLevel(punctual, level, kind);
    for (const int score : {10, 30, 60}) ask(punctual, str("ScoreRewardReq activityId: 1 score: ", score));
    for (const int task : {84001, 84002}) ask(punctual, str("TaskGetRewardReq taskId: ", task));
  });
  EXPECT_GT(owed.size(), 5);

  Clock::advance(365 * 86400);
  ask(late, "ActivityInfosReq");  // all that a game does first
  ask(late, "TaskListReq moduleId: 16");
  restart();  // and the server ends
  EXPECT_THAT(letters(late), testing::IsEmpty());
  for (int i = 0; i < 3; ++i)
    for (Visitor* one : {&punctual, &late}) ask(*one, "KeepAliveClientReq");
  restart();
  ask(late, "KeepAliveClientReq");
  EXPECT_EQ(letters(late).size(), 3) << "of the pass, the port and the season";
  EXPECT_THAT(letters(punctual), testing::IsEmpty());
  const auto brought = gain(late, [&] {
    for (int twice = 0; twice < 2; ++twice)
      for (const int letter : letters(late)) ask(late, str("MailHandleReq mailId: ", letter, " state: 3"));
  });
  EXPECT_EQ(brought, owed);
}

TEST_F(Festival, NobodyIsWrittenToWhoHasNotTakenPart) {
  for (int month = 0; month < 3; ++month) {
    for (const char* request : {"ActivityInfosReq", "TaskListReq moduleId: 16", "KeepAliveClientReq"})
      ask(late, request);
    Clock::advance(30 * 86400);
  }
  EXPECT_THAT(letters(late), testing::IsEmpty());
}
