// A newcomer's express office, railway station and harbour lie in ruins. Whichever way leads there, they are
// repaired before anybody can use them.
#include "engine/button.h"
#include "main/MainMenuManager.h"
#include "server/guide.h"
#include "server/items.h"
#include "server/player.h"
#include "task/TaskJump.h"
#include "tests/support/town.h"
#include "ui/BaseWindow.h"
#include "ui/WindowManager.h"

using Manager = UBuildingManager;
using Type = BuildingType;
using Menu = MainMenuManager;

class Ruins : public InTown {
 protected:
  void SetUp() override {
    beginAnew(player.of<Standing>());
    player.of<Profile>().level = 40;  // shows all buttons
    InTown::SetUp();
  }

  static bool isOpen(int window) { return bool(MainButtonUi::opened<BaseWindow>(window)); }
  static bool isInUse() {
    return isOpen(WindowType::Express) || isOpen(WindowType::Train) || isOpen(WindowType::Port);
  }
  static UBuilding& station(int type) { return *Manager::buildingforTypeDic.at(type); }
  void closeAll() {
    MainButtonUi::_instance->CloseAllWnd();
    frames(1);
  }
};

TEST_F(Ruins, NoButtonLeadsIntoThem) {
  const std::pair<Bound<SceneObject> Menu::*, int> stations[] = {{&Menu::btnExpress, Type::kuaidizhan},
                                                                 {&Menu::btnTrain, Type::gaotie},
                                                                 {&Menu::btnPort, Type::gangkou}};
  for (const auto& [button, type] : stations) {
    EXPECT_TRUE(station(type).inRuins());
    click((Menu::instance.get()->*button)->child(0));
    frames(1);
    EXPECT_TRUE(isOpen(WindowType::UnlockWindow)) << station(type).object().name;
    EXPECT_FALSE(isInUse()) << station(type).object().name;
    closeAll();
  }
  std::vector<Ref<SceneObject>> buttons;
  for (const Button* one : MainButtonUi::_instance->mainpanel->inChildren<Button>())
    if (one->usable()) buttons.push_back(one->object());
  ASSERT_GT(buttons.size(), 15u);
  for (const Ref<SceneObject>& button : buttons) {
    if (!button || !button->activeInScene()) continue;
    click(button);
    frames(1);
    EXPECT_FALSE(isInUse()) << button->name;
    closeAll();
  }
}

TEST_F(Ruins, TasksLeadToTheirRepair) {
  int tasks = 0;
  for (const auto& [id, task] : TaskCompJsonData::dataDic) {
    const Ref<UBuilding>* wanted = Manager::buildingforTypeDic.get(task->f_Jump_comparisonvalue);
    if (task->f_comp_jump != 11 || !wanted || (*wanted)->isPlot()) continue;
    ++tasks;
    TaskJump::OnClickSkip(task);
    frames(1.5f);
    EXPECT_TRUE(isOpen(WindowType::UnlockWindow)) << id;
    closeAll();
  }
  EXPECT_GT(tasks, 1);
}

TEST_F(Ruins, ARepairedStationLooksLikeNewAndOpens) {
  UBuilding& office = station(Type::kuaidizhan);
  const auto show = [&](const char* name) {
    goTo(office);
    CameraManager::instance->MainCamera->halfHeight = 6;
    frames();
    picture(name);
    return office.picture().sprite;
  };
  const Sprite ruin = show("ruin_express");
  tap(office);
  frames(1);
  picture("ruin_unlock");
  click("btnUnlock");
  frames(4);
  EXPECT_FALSE(office.isShut());
  EXPECT_NE(show("ruin_repaired"), ruin);
  closeAll();
  server.setDelay(3);
  click(Menu::instance->btnExpress->child(0));
  frames(1.5f);
  EXPECT_TRUE(isOpen(WindowType::Express));
  EXPECT_FALSE(seen("该订单已取消")) << "its first orders are on their way";
}
