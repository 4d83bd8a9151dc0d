// The picture that others know the player by.
#include "core/tables/general.h"
#include "game/Player.pb.h"
#include "main/HeadEdit.h"
#include "server/player.h"
#include "tests/support/town.h"
#include "ui/WindowManager.h"

class UiHead : public InTown {
 protected:
  HeadEdit& open() {
    MainButtonUi::_instance->showHeadEdit();
    frames(1);
    return *MainButtonUi::Window.at(WindowType::HeadEdit)->get<HeadEdit>();
  }
  static Ref<HeadCell> cell(int head) {
    for (HeadCell* one : MainButtonUi::Window.at(WindowType::HeadEdit)->object().inChildren<HeadCell>())
      if (one->HeadId() == head) return one;
    return nullptr;
  }
};

TEST_F(UiHead, IsChosenInTheSettings) {
  click("headImg");
  frames(1);
  click("headImg");
  frames(1);
  ASSERT_TRUE(cell(1) && cell(5));
  click(cell(5)->object());
  picture("heads");
  log.clear();
  click("确定");
  frames(0.5f);
  EXPECT_EQ(Tarn::UserData::headId, 5);
  EXPECT_EQ(player.of<Profile>().head, 5);
  EXPECT_EQ(std::ranges::count(log, "发送消息：HeadChangeReq"), 1);
  EXPECT_FALSE(seen("更换头像"));
  open();
  picture("headsAgain");
  EXPECT_EQ(MainButtonUi::Window.at(WindowType::HeadEdit)->get<HeadEdit>()->currentCell, cell(5));
}

TEST_F(UiHead, WithoutAPictureLeavesNoGap) {
  const auto row = std::make_shared<DefaultHeadJsonData>();
  row->F_url = "TX_nobody";
  DefaultHeadJsonData::dataDic[3] = row;
  Tarn::UserData::headId = 99;
  HeadEdit& window = open();
  EXPECT_FALSE(cell(3));
  EXPECT_EQ(window.object().inChildren<HeadCell>().size(), DefaultHeadJsonData::dataDic.size() - 1);
  EXPECT_FALSE(window.currentCell);
  click("确定");  // nothing is chosen
  EXPECT_TRUE(seen("更换头像"));
  DefaultHeadJsonData::dataDic.erase(3);
}
