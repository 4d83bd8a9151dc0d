#pragma once

#include <gmock/gmock.h>

#include "core/CommonVariable.h"
#include "core/DataManager.h"
#include "core/LoadExcelData.h"
#include "engine/assets.h"
#include "engine/camera.h"
#include "engine/capture.h"
#include "engine/catalogue.h"
#include "engine/loop.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/texture.h"
#include "engine/time.h"
#include "game/BuildingMsg.pb.h"
#include "map/CameraManager.h"
#include "map/LoadingData.h"
#include "map/UPavementManager.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"

// The ground of the town as the content brings it, without the rest of the game.
class GroundTest : public testing::Test {
 protected:
  void SetUp() override {
    Clock::drive(1'700'000'000'000);
    Screen::resize({1920, 1080});
    Catalogue::openPackage();
    ASSERT_TRUE(Catalogue::open(programFolder() / "content")) << "pack it first: client --pack BUILD/content";
    Scene::root().addChild("LoadGD").add<DataManager>();
    LoadExcelData::LoadGameData();
    frames(60);
    ASSERT_TRUE(LoadExcelData::finished);
    copy(*Assets::prefab("Prefab/Map/Ground.prefab"));
    frames(1);
  }
  void TearDown() override { Scene::reset(); }

  static void frames(int count, float seconds = 0.02f) {
    for (int i = 0; i < count; ++i) Loop::frame(seconds);
  }
  void build() {
    terrain().startInit();
    frames(150);
    Tarn::CommonVariable::initleft = 0;  // the rest of the game is ready, too
    ASSERT_TRUE(terrain().initover && roads().initover);
  }
  static Tarn::UTerrainManager& terrain() { return *Tarn::UTerrainManager::instance; }
  static Tarn::UPavementManager& pavement() { return *Tarn::UPavementManager::Instance(); }
  static Tarn::URoadManager& roads() { return *Tarn::URoadManager::Instance(); }
  static CameraManager& camera() { return *CameraManager::instance; }
  static Camera& view() { return *camera().MainCamera; }

  // Where the road or pavement tile of a cell is seen.
  static Vec2 onScreen(Cell cell) { return view().toScreen(terrain().calMapPos(cell.x, cell.y)); }
  static void finger(TouchPhase phase, Vec2 at, int id = 0) {
    Input::touch(id, phase, at);
    frames(1);
  }
  static void tap(Vec2 at) {
    finger(TouchPhase::Began, at);
    finger(TouchPhase::Ended, at);
  }
};
