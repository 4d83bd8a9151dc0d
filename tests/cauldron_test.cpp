// The cauldron game: chains of food on the board cook dishes until the guest is full.
#include <algorithm>
#include <set>

#include "core/AssetsManager.h"
#include "core/tables/activity.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Task.pb.h"
#include "minigame/cauldron/dbdg_cell.h"
#include "minigame/cauldron/dbdg_cellmanager.h"
#include "minigame/cauldron/dbdg_main.h"
#include "minigame/hub/MiniGameFront.h"
#include "net/ClientSocket.h"
#include "server/tasks.h"
#include "tests/support/town.h"

using State = DBDG::GAME_STATE;
using Places = std::vector<int>;

class Cauldron : public InTown {
 protected:
  using Table = SmallGameNortheastCauldronJsonData;
  static constexpr int wheat = 1001, daily = 81;  // the list of the season's tasks

  void SetUp() override {
    InTown::SetUp();
    MainButtonUi::_instance->OpenMiniGamesEntry();
    ASSERT_TRUE(until([] { return MiniGameFront::instance && front().initover; }, 5));
    frames(0.5f);
  }
  void start() {
    click("开始");
    for (int page = 0; page < 4; ++page) {
      frames(0.3f);
      click("shade");
    }
    ASSERT_TRUE(until([] { return ready(); }, 5));
  }
  static MiniGameFront& front() { return *MiniGameFront::instance; }
  static dbdg_main& game() {
    static Ref<dbdg_main> known;
    if (!known) known = seen("kitchen")->inParents<dbdg_main>();
    return *known;
  }
  static dbdg_cellmanager& board() {
    static Ref<dbdg_cellmanager> known;
    if (!known) known = game().object().find("stage/tray/board")->get<dbdg_cellmanager>();
    return *known;
  }
  static bool ready() { return board().ctrlState == DBDG::CTRL_STATE::IDLE; }
  static int typeAt(int place) { return board().celllist[size_t(place)]->type; }

  // In place of the game's own table: dishes that take so much wheat, or something that can't be read.
  static void cook(const std::vector<const char*>& dishes, int steps = 5) {
    Table::dataDic.clear();
    for (const char* cost : dishes) {
      const auto row = std::make_shared<Table>();
      row->id = int(Table::dataDic.size()) + 1;
      row->f_group = 1;
      row->f_synthesis_id = 3201;
      row->F_cost = std::string(cost);
      row->f_generate_weight = 1;
      row->f_steps = steps;
      row->f_satiety = 10;
      row->init();
    }
  }

  // The finger goes from cell to cell, and stays on the last one.
  void draw(const Places& places) {
    const auto at = [](int place) {
      const Canvas& canvas = *board().object().inParents<Canvas>();
      return canvas.toScreen(board().object().toWorld()(board().getTargetPos(place)));
    };
    Input::touch(0, TouchPhase::Began, at(places[0]));
    frames();
    for (const int place : places) {
      Input::touch(0, TouchPhase::Moved, at(place));
      frames();
    }
    finger = at(places.back());
  }
  void letGo() {
    Input::touch(0, TouchPhase::Ended, finger);
    frames();
  }
  void link(const Places& places) {
    draw(places);
    letGo();
    ASSERT_TRUE(until([] { return ready() || game().state != State::NORMAL; }, 10));
  }

  // --- A player who looks for a while ---
  static Places find() {
    Places best;
    int most = 0;
    std::set<int> lacking;
    for (const int food : game().celltype)
      if (wanted(food)) lacking.insert(food);
    for (int place = 0; place < 49; ++place)
      for (int attempt = 0; attempt < 4; ++attempt) {
        const Places way = walk(place, attempt);
        const int worth = int(way.size()) * (lacking.contains(typeAt(place)) ? 3 : 1);
        if (way.size() < 2 || worth <= most) continue;
        most = worth;
        best = way;
      }
    return best;
  }
  static Places walk(int place, int turn) {
    Places way{place};
    const auto next = [&] {
      const int column = way.back() % 7, row = way.back() / 7;
      for (int i = 0; i < 9; ++i) {
        const int step = (i * 2 + turn * 3) % 9, x = column + step % 3 - 1, y = row + step / 3 - 1;
        const bool fits = x >= 0 && x < 7 && y >= 0 && y < 7 && typeAt(x + 7 * y) == typeAt(place);
        if (fits && !std::ranges::count(way, x + 7 * y) && !joins(way, x + 7 * row, column + 7 * y))
          return x + 7 * y;
      }
      return -1;
    };
    for (int to = next(); to >= 0; to = next()) way.push_back(to);
    return way;
  }
  static bool joins(const Places& way, int one, int other) {
    for (size_t i = 1; i < way.size(); ++i)
      if (std::minmax({way[i - 1], way[i]}) == std::minmax({one, other})) return true;
    return false;
  }
  static bool wanted(int food) {
    const Sprite icon = AssetsManager::LoadItemIcon(food);
    for (const char* dish : {"first", "second"})
      for (const auto& need : game().object().find(str("stage/", dish, "/needs"))->children()) {
        const std::string count = need->child(1).get<Text>()->text();
        if (need->active() && need->child(0).get<Image>()->sprite == icon &&
            std::stoi(count) < std::stoi(count.substr(count.find('/') + 1)))
          return true;
      }
    return false;
  }
  void playStage(const std::string& name) {
    bool ate = false;
    for (int chains = 0; game().state == State::NORMAL; ++chains) {
      if (game().step < 3) game().step += 5;  // whatever food chance brings
      draw(find());
      if (chains == 1) picture(name + "_chain");
      letGo();
      if (game().nowFull > 0 && !std::exchange(ate, true)) {
        frames(0.5f);
        picture(name + "_cooked");
        frames(1.4f);
        picture(name + "_eats");
      }
      until([] { return ready() || game().state != State::NORMAL; }, 10);
    }
  }

  // How many the season's task knows of.
  int linked() {
    Reply reply(server);
    protocol::TaskListRes tasks;
    listTasks(player, daily, tasks, reply);
    for (const auto& task : tasks.tasks())
      if (task.counts_size() && task.counts(0).countid() == 810061) return int(task.counts(0).count());
    return -1;
  }

  Vec2 finger;
};

TEST_F(Cauldron, TheHelpLeadsBackFromAllPagesButTheFirst) {
  click("开始");
  frames(0.3f);
  EXPECT_FALSE(seen("back"));
  click("shade");
  frames(0.3f);
  ASSERT_TRUE(seen("back"));
  click("back");
  frames(0.3f);
  EXPECT_FALSE(seen("back"));
}

TEST_F(Cauldron, FiveStagesArePlayedInARow) {
  click("开始");
  for (int page = 1; page <= 4; ++page) {
    frames(0.3f);
    picture(str("cauldron_help", page));
    click("shade");
  }
  ASSERT_TRUE(until([] { return ready(); }, 5));
  EXPECT_EQ(front().vitnum, 4);
  picture("cauldron");
  for (int stage = 1; stage <= 5; ++stage) {
    SCOPED_TRACE(stage);
    EXPECT_TRUE(seen(str("第 ", stage, " 关")));
    const int wanted = game().totalFull;
    playStage(str("cauldron", stage));
    ASSERT_EQ(game().state, State::SUCCESS);
    ASSERT_TRUE(until([] { return bool(seen("下一关")); }, 8));
    frames(0.3f);
    EXPECT_TRUE(seen(str(wanted)));
    picture(str("cauldron", stage, "_won"));
    EXPECT_EQ(front().stage, stage + 1);
    for (; seen("收下"); frames(1)) click("收下");
    if (stage == 5) break;
    click("下一关");
    ASSERT_TRUE(until([] { return ready(); }, 5));
  }
  click("离开");
  frames(0.5f);
  EXPECT_TRUE(seen("开始"));
  EXPECT_FALSE(seen("kitchen"));
}

// It may turn to all sides, goes back over its last cell, and never crosses itself.
TEST_F(Cauldron, AChainGoesWhereItMay) {
  start();
  const std::string rows =
      "bcbcbcb"
      "cbcbcbc"
      "bcbcbcb"
      "cbcbcbc"
      "bcbcbcb"
      "aaacbcb"
      "aaabcbc";
  for (int place = 0; place < 49; ++place)
    board().celllist[size_t(place)]->type = wheat + rows[size_t((6 - place / 7) * 7 + place % 7)] - 'a';
  const struct {
    const char* what;
    Places touched, chain;
  } cases[] = {{"to all sides", {0, 8, 7, 14, 15, 9, 2, 1}, {0, 8, 7}},
               {"back over the one before", {0, 1, 2, 1}, {0, 1}},
               {"over an earlier one", {0, 1, 9, 0}, {0, 1, 9}},
               {"across itself", {0, 8, 1, 7, 2}, {0, 8, 1, 2}},
               {"over a gap", {0, 2, 9, 1}, {0, 1}}};
  for (const auto& [what, touched, chain] : cases) {
    SCOPED_TRACE(what);
    board().onStartSelect(board().getTargetPos(touched[0]));
    for (const int place : touched) board().onSelectMove(board().getTargetPos(place));
    Places drawn;
    for (const auto& cell : board().tempSecList) drawn.push_back(cell->index);
    EXPECT_EQ(drawn, chain);
    board().cancelSelect();
  }
  // What lay above falls.
  const Places before{typeAt(14), typeAt(21), typeAt(28), typeAt(35), typeAt(42)};
  link({0, 7});
  EXPECT_EQ((Places{typeAt(0), typeAt(7), typeAt(14), typeAt(21), typeAt(28)}), before);
}

TEST_F(Cauldron, TwoDishesTakeFromTheSameFood) {
  cook({"1001=3", "1001=3"});
  start();
  EXPECT_EQ(game().step, 10);
  link({0, 1, 2, 3, 4});
  EXPECT_EQ(game().nowFull, 10);
  EXPECT_EQ(*game().itemNumDic.get(wheat), 2);
  EXPECT_EQ(game().step, 9);

  // A stage that begins anew forgets what was on its way.
  click("pause");
  click("重新挑战");
  frames(0.5f);
  click("确定");
  frames(5);
  EXPECT_TRUE(seen("0/20"));
  EXPECT_EQ(game().nowFull, 0);
  EXPECT_EQ(front().vitnum, 3);

  EXPECT_EQ(linked(), 5);
}

TEST_F(Cauldron, WhatIsLinkedCountsOnceOnAnyLine) {
  const auto line = [] { return Net::Connection::socket()->isConnected(); };
  cook({"1001=40"}, 20);
  start();
  link({0, 1});
  server.setDelay(1);
  link({0, 1, 2});
  frames(0.2f);  // the server has it
  server.game().setAway(true);
  server.game().drop();
  ASSERT_TRUE(until(std::not_fn(line)));
  server.setDelay(0);
  log.clear();
  link({0, 1, 2});  // like the last one
  link({0, 1, 2, 3, 4});
  EXPECT_THAT(log, testing::Not(testing::Contains(testing::HasSubstr("网络中断"))));
  server.game().setAway(false);
  ASSERT_TRUE(until(line));
  frames(5);
  EXPECT_EQ(linked(), 2 + 3 + 3 + 5);

  // The line breaks while nothing is under way.
  link({0, 1, 2});
  frames(1);
  server.game().setAway(true);
  server.game().drop();
  ASSERT_TRUE(until(std::not_fn(line)));
  link({0, 1, 2});
  server.game().setAway(false);
  ASSERT_TRUE(until(line));
  frames(5);
  EXPECT_EQ(linked(), 2 + 3 + 3 + 5 + 3 + 3);
}

TEST_F(Cauldron, IsLostWithTheLastStep) {
  cook({"1001=30"}, 1);
  start();
  EXPECT_FALSE(game().object().find("stage/second")->active()) << "there is one dish";
  link({0, 1, 2});
  ASSERT_TRUE(until([] { return bool(seen("重新挑战")); }, 5));
  frames(0.3f);
  picture("cauldron_lost");
  EXPECT_EQ(game().state, State::FAILED);
  click("重新挑战");
  ASSERT_TRUE(until([] { return ready(); }, 5));
  frames(0.1f);
  EXPECT_TRUE(seen("第 1 关"));
  EXPECT_EQ(front().vitnum, 3);
  EXPECT_EQ(front().stage, 1);
}

TEST_F(Cauldron, NobodyPaysForAnEmptyPot) {
  for (const auto& dishes : {std::vector<const char*>{}, {"salt"}}) {
    cook(dishes);
    click("开始");
    frames(0.5f);
    EXPECT_FALSE(seen("kitchen"));
    EXPECT_EQ(front().vitnum, 5);
    frames(3);
  }
}
