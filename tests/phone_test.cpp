// What goes on between the game and the phone: videos, photos, codes; and the flights of the interface.
#include <cstdio>

#include "core/DataManager.h"
#include "core/UserData.h"
#include "engine/catalogue.h"
#include "engine/desktopPhone.h"
#include "engine/files.h"
#include "engine/scene.h"
#include "engine/texture.h"
#include "net/NetManager.h"
#include "server/accounts.h"
#include "server/videos.h"
#include "startup/AdManager.h"
#include "startup/EventManager.h"
#include "startup/LoginSession.h"
#include "startup/QRCode.h"
#include "startup/ScreenCapture.h"
#include "tests/support/play.h"
#include "ui/PBTween.h"

class PhoneCalls : public Play {
 protected:
  SceneObject& services = Scene::keptRoot().addChild("LoadGD");
  std::vector<int64_t> rewarded;

  void SetUp() override {
    services.add<EventManager>();
    Account& account = server.of<Accounts>().addReady("xiaomai", "secret");
    LoginSession::token = account.gameToken = "token";
    LoginSession::initListener();
    AdManager::initListener();
    ASSERT_TRUE(services.add<Net::NetManager>().connect("127.0.0.1", server.game().port()));
    ASSERT_TRUE(until([] { return Tarn::UserData::userId != 0; }));
  }
  void choose(size_t choice) {
    DesktopPhone::chooseBy([choice](const std::string&, const Phone::Texts&) { return choice; });
  }
  void watch(int module, int64_t hash) {
    AdManager::requestRewardAD(module, hash, {7}, [this](int64_t code) { rewarded.push_back(code); });
    frames(1);
  }
};

TEST_F(PhoneCalls, AWatchedVideoIsRewardedAndASkippedOneIsNot) {
  choose(1);
  watch(AdManager::AdModule::SpeedUp, -42);
  EXPECT_TRUE(rewarded.empty());
  choose(0);
  watch(AdManager::AdModule::SpeedUp, -42);
  EXPECT_EQ(rewarded, std::vector<int64_t>{-42});
  EXPECT_EQ(AdManager::adNum[AdManager::AdModule::SpeedUp], 4);
}

TEST_F(PhoneCalls, APhotoIsSavedOnlyWhenThePlayerAllowsIt) {
  int called = 0;
  const auto picture = Texture::blank(4, 4);
  choose(1);
  const std::string path = ScreenCapture::Save(
      "../奖励/码\n1", picture, [&] { ++called; }, true);
  frames(0.5f);
  EXPECT_FALSE(readFile(path));
  choose(0);
  ScreenCapture::Save(
      "../奖励/码\n1", picture, [&] { ++called; }, true);
  frames(0.5f);
  EXPECT_TRUE(readFile(path));
  EXPECT_EQ(Path(path).parent_path(), dataFolder() / "DCIM");
  EXPECT_EQ(called, 2);
}

TEST_F(PhoneCalls, OtherPhonesReadItsCodes) {
  const std::string text = "雾岭传说 https://velmora.example/?code=8A7F-33",
                    file = (dataFolder() / "code.png").string();
  ASSERT_TRUE(QRCode::ShowQRCode(text, 256, 256)->save(file));
  FILE* reader = popen(("zbarimg -q --raw '" + file + "'").c_str(), "r");
  char read[256] = {};
  ASSERT_TRUE(fgets(read, sizeof read, reader));
  pclose(reader);
  EXPECT_EQ(read, text + "\n");
}

TEST_F(PhoneCalls, FlightsArriveOnTime) {
  SceneObject& chased = Scene::root().addChild("chased");
  SceneObject& thrown = Scene::root().addChild("thrown");
  bool there = false;
  Tarn::PBTween::traceObj(chased, {}, {100, 0}, 1000, 200, 1000, 200, [&] { there = true; });
  Tarn::PBTween::flyToTarget(thrown, {}, {30, -20}, 0.5f, nullptr);
  frames(0.5f);
  EXPECT_NEAR(chased.worldPosition().x, 25, 5);  // half the time is a quarter of the way
  frames(0.1f);
  EXPECT_NEAR(thrown.worldPosition().x, 30, 0.1);
  EXPECT_NEAR(thrown.worldPosition().y, -20, 0.1);
  frames(0.6f);
  EXPECT_TRUE(there);
}
