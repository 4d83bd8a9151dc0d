// The minesweeper: who opens every safe cell has won; who steps on a mine may go on for a point of vitality.
#include "engine/text.h"
#include "minigame/gamePace.h"
#include "minigame/hub/MiniGameFront.h"
#include "minigame/hub/MiniGameTaskClient.h"
#include "minigame/minesweeper/xdtx_cell.h"
#include "minigame/minesweeper/xdtx_game.h"
#include "minigame/minesweeper/xdtx_main.h"
#include "tests/support/town.h"

using testing::Contains;

class Minesweeper : public InTown {
 protected:
  void SetUp() override {
    InTown::SetUp();
    MainButtonUi::_instance->OpenMiniGamesEntry();
    ASSERT_TRUE(until([] { return MiniGameFront::instance && front().initover; }, 5));
    frames(0.5f);
    click("小心地雷");
    ASSERT_TRUE(until([] { return front().initover && front().gameId == 4; }, 5));
    frames(0.5f);
    click("开始");
    frames(0.5f);
  }
  static MiniGameFront& front() { return *MiniGameFront::instance; }
  static xdtx_game& board() { return *xdtx_game::instance; }
  static xdtx_main& game() { return *xdtx_main::instance; }

  void touch(const xdtx_cell& cell) { tapOn(middleOf(cell.object()), 1, 0.2f); }
  void open(bool mine, int count = 1000) {
    for (const Ref<xdtx_cell>& cell : std::vector(board().Objects))
      if (count > 0 && cell && cell->isMine() == mine && !cell->isSelected && game().CheckCellsCanSelect())
        touch(*cell), --count;
  }
  static auto shown(bool mine) {
    return std::ranges::count_if(board().Objects,
                                 [&](auto& cell) { return cell->isMine() == mine && cell->isSelected; });
  }
};

TEST_F(Minesweeper, IsWonWithTheLastSafeCell) {
  EXPECT_EQ(board().Objects.size(), 60u);
  EXPECT_EQ(front().vitnum, 4);
  picture("mines");
  open(false, 3);
  EXPECT_THAT(sounds(), Contains("field_click"));
  picture("mines_open");
  open(false);
  pass(0.5f);
  EXPECT_THAT(sounds(), Contains("task_done"));
  picture("mines_won");
  EXPECT_EQ(board().levelScore, 51);
  EXPECT_TRUE(seen("51"));
  EXPECT_EQ(shown(false), 51);
  ASSERT_TRUE(until([] { return bool(seen("收下")); }, 2));
  click("收下");
  frames(1);
  click("下一关");
  frames(0.5f);
  EXPECT_EQ(board().levelScore, 0);
  EXPECT_EQ(board().totalCount, 60);
  EXPECT_EQ(front().vitnum, 3);
  EXPECT_EQ(front().stage, 2);
}

// He goes on to another cell before he sees that it was the last one.
TEST_F(Minesweeper, WhoPlaysOnBuysNoOtherBoard) {
  xdtx_cell& last = **std::ranges::find_if(board().Objects, [](auto& cell) { return !cell->isMine(); });
  last.isSigned = true;  // nothing opens it before
  open(false);
  last.isSigned = false;
  frames(4);
  server.setDelay(1);  // the day's reward would lie over the result
  touch(last);
  tapOn(middleOf(*seen("下一关")), 1);
  EXPECT_EQ(front().vitnum, 4);
}

TEST_F(Minesweeper, AFlagProtectsFromAPressAndAMineFromNothing) {
  xdtx_cell& mine = *board().bombs[0];
  click("插旗");
  touch(mine);
  picture("mines_flag");
  click("翻开");
  touch(mine);
  EXPECT_FALSE(mine.isSelected);
  EXPECT_TRUE(mine.isSigned);

  open(true, 2);
  EXPECT_THAT(sounds(), Contains("explosion"));
  frames(0.5f);
  EXPECT_EQ(shown(true), 1) << "the board is locked while the menu is up";
  picture("mines_boom");
  click("复活");
  frames(0.5f);
  click("确定");
  frames(0.5f);
  EXPECT_EQ(front().vitnum, 3);
  EXPECT_TRUE(game().CheckCellsCanSelect());
  for (const int found : {4, 7, 7}) {
    click("探雷");
    EXPECT_EQ(shown(true), found);
  }
  EXPECT_EQ(board().mNums, 2);
}

TEST_F(Minesweeper, TimeCanBeBoughtOnceItIsUp) {
  EXPECT_TRUE(until([] { return !game().CheckCellsCanSelect(); }, 182));
  EXPECT_TRUE(seen("000"));
  click("复活");
  frames(0.5f);
  click("确定");
  EXPECT_TRUE(until([] { return board().second == 30; }, 4)) << "it runs backwards, ten times as fast";
  frames(2);
  EXPECT_EQ(gamePace, 1);
  EXPECT_LT(board().second, 30);

  open(true, 1);
  frames(0.5f);
  click("离开");
  click("确定");
  pass(0.5f);
  EXPECT_THAT(sounds(), Contains("stage_lost"));
  picture("mines_lost");
  click("离开");
  frames(0.5f);
  EXPECT_FALSE(xdtx_game::instance);
  EXPECT_TRUE(seen("开始"));
}

TEST_F(Minesweeper, ADoubleTapUsesOneGlass) {
  const Vec2 glass = middleOf(*seen("探雷"));
  tapOn(glass, 2);
  EXPECT_EQ(shown(true), 3);
  frames(0.7f);
  tapOn(glass, 1);
  EXPECT_EQ(shown(true), 6);
}

// Who has bought time and pauses meanwhile comes back to the board, and not to another offer.
TEST_F(Minesweeper, TheClockUnlocksNothing) {
  board().second = 0;
  frames(0.2f);
  click("复活");
  frames(0.5f);
  click("确定");
  frames(0.5f);
  click("暂停");
  frames(40);
  EXPECT_FALSE(game().CheckCellsCanSelect());
  EXPECT_FALSE(seen("复活"));
}

TEST_F(Minesweeper, NobodyPaysForABoardThatCannotBe) {
  game().quitGame();
  frames(0.5f);
  const int before = front().vitnum;
  const struct {
    const char* what;
    std::vector<int> numbers;
  } cases[] = {{"nothing is known yet", {}},
               {"more mines than cells", {3, 3, 10, 60, 6}},
               {"no time", {10, 6, 9, 0, 6}},
               {"no cells", {0, 6, 9, 60, 6}}};
  for (const auto& [what, numbers] : cases) {
    SCOPED_TRACE(what);
    front().gameDateDic = {};
    for (const int number : numbers)
      front().gameDateDic[str("n", front().gameDateDic.size())] = toValue(number);
    click("开始");
    EXPECT_FALSE(xdtx_game::instance);
    frames(1);
    EXPECT_EQ(front().vitnum, before);
  }
}

// His last point is on its way to the server, and the board is lost at once.
TEST_F(Minesweeper, NobodyPlaysForAPointThatIsNotThere) {
  for (int spent = 0; spent < 3; ++spent) MiniGameTaskClient::sendCost(4), frames(0.5f);
  ASSERT_EQ(front().vitnum, 1);
  server.setDelay(3);
  for (const char* name : {"暂停", "重新挑战", "确定"}) click(name), frames(0.5f);
  open(true, 1);
  frames(0.4f);
  for (const char* name : {"离开", "确定", "重新挑战"}) click(name), frames(0.5f);
  EXPECT_FALSE(game().CheckCellsCanSelect());
  EXPECT_TRUE(seen("体力不足"));
}
