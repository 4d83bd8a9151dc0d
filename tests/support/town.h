#pragma once

#include <functional>

#include "building/UBuildingManager.h"
#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "engine/assets.h"
#include "engine/camera.h"
#include "engine/catalogue.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "game/General.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "map/CameraManager.h"
#include "net/ClientSocket.h"
#include "net/NetManager.h"
#include "net/send.h"
#include "server/accounts.h"
#include "server/town.h"
#include "startup/EventManager.h"
#include "startup/FrameEntry.h"
#include "startup/LoginSession.h"
#include "tests/support/play.h"

// The game from the moment in which a player stands in the own town. The login window is left out.
class InTown : public Play {
 protected:
  Account& account = server.of<Accounts>().addReady("xiaomai", "secret");
  Player& player = server.player(account.id);
  std::string townName = "云上小镇";

  void SetUp() override {
    comeIn();
    ASSERT_TRUE(until([this] { return !covered() && !waits(); }, 60));
  }
  // Up to the cover, behind which the town is built.
  void comeIn() {
    ASSERT_TRUE(Catalogue::open(programFolder() / "content"));
    Assets::setRoot("Assets/Velmora/Res/");
    FrameEntry::Entry().LoadData();
    frames(3);
    LoginSession::token = account.gameToken = "token";
    LoginSession::initListener();
    player.name = townName;
    Net::NetManager::instance->onLogout(&EventManager::backToLogin);
    ASSERT_TRUE(Net::NetManager::instance->connect("127.0.0.1", server.game().port()));
    ASSERT_TRUE(until([] { return Tarn::UserData::userId != 0; }));
    Scene::load("MapScene");
    frames();
  }

  // Out through the settings, and in again, as whoever it may be.
  void logInAgain(Account& account) {
    click("headImg");
    ASSERT_TRUE(until([] { return bool(seen("返回登录")); }));
    click("返回登录");
    ASSERT_TRUE(until([] { return bool(seen("btnConfirm")); }));
    click("btnConfirm");
    comeBack(account);
  }
  // The line is down for so long that the game gives up. The player has gone on before he notices.
  void loseLogin(const std::function<void()>& goesOn) {
    server.game().setAway(true);
    server.game().drop();
    ASSERT_TRUE(until([] { return !Net::Connection::socket()->isConnected(); }));
    goesOn();
    ASSERT_TRUE(until([] { return Scene::current() == "LaunchScene"; }, 90));
    server.game().setAway(false);
  }
  void comeBack(Account& account) {
    server.of<Route>().notices.clear();
    Settings::setInt("agreementVersion", 1);
    ASSERT_TRUE(until([] { return bool(seen("进入小镇")); }));
    EXPECT_TRUE(UBuildingManager::buildingDic.empty());
    LoginSession::token = account.gameToken = str("token of ", account.id);
    ASSERT_TRUE(Net::NetManager::instance->connect("127.0.0.1", server.game().port()));
    ASSERT_TRUE(until([&] { return Tarn::UserData::userId == account.id && !covered(); }, 60));
  }

  static bool covered() { return !MainButtonUi::_instance || MainButtonUi::_instance->covers(); }

  // A command of the GM panel.
  void command(const std::string& text) {
    protocol::UseGmTokenReq request;
    request.set_token(text);
    Net::send(request);
    frames(0.3f);
  }
  // Something that the server says by itself.
  void push(const google::protobuf::Message& message) {
    server.game().push(player, message);
    pass(0.3f);
  }

  // Brings a building to the middle of the screen.
  void goTo(Ref<UBuilding> building) {
    bool there = false;
    CameraManager::instance->moveMainCameraToPosition(building, [&] { there = true; }, 0.2f);
    until([&] { return there; }, 5);
  }
  // Within the picture, by parts of its footprint's box.
  void tap(const UBuilding& building) {
    const Vec3 middle = building.object().worldPosition() +
                        Vec3{float(building.width + building.height) / 2, float(building.height + 1) / 2};
    press(CameraManager::instance->MainCamera->toScreen(middle));
  }
  void press(Vec2 at) {
    Input::touch(0, TouchPhase::Began, at);
    frames();
    Input::touch(0, TouchPhase::Ended, at);
    frames(0.5f);
  }
  void drag(Vec2 from, Vec2 way) {
    Input::touch(0, TouchPhase::Began, from);
    frames();
    for (int i = 1; i <= 10; ++i) {
      Input::touch(0, TouchPhase::Moved, from + way * (float(i) / 10));
      frames();
    }
    Input::touch(0, TouchPhase::Ended, from + way);
    frames(1);
  }
  // To and fro.
  void moveMap(int turn) { drag(Screen::size() * Vec2{0.5f, 0.3f}, {turn % 2 ? 60.f : -60.f, 0}); }

  // As with the level that brings them.
  static void findMiniGames() {
    MainMenuManager::instance->btnMiniGames->setActive(false);
    MainMenuManager::instance->UpdateButton();
  }
};
