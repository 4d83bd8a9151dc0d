// What goes on between the game and the phone: videos, photos, codes; and the flights of the interface.
#include <cstdio>

#include "engine/desktopPhone.h"
#include "engine/files.h"
#include "engine/texture.h"
#include "server/videos.h"
#include "startup/AdManager.h"
#include "startup/EventManager.h"
#include "startup/QRCode.h"
#include "startup/ScreenCapture.h"
#include "tests/support/connected.h"
#include "ui/PBTween.h"

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

class PhoneCalls : public Connected {
 protected:
  std::vector<int64_t> rewarded;

  void SetUp() override {
    Connected::SetUp();
    net.object().add<EventManager>();
    AdManager::initListener();
    enter();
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
  DesktopPhone::chooseBy(nullptr);  // by touch
  watch(AdManager::AdModule::SpeedUp, -42);
  picture("phone_video");
  click("关闭");
  frames(1);
  EXPECT_TRUE(rewarded.empty());
  choose(0);
  watch(AdManager::AdModule::SpeedUp, -42);
  EXPECT_EQ(rewarded, std::vector<int64_t>{-42});
  EXPECT_EQ(AdManager::adNum[AdManager::AdModule::SpeedUp], 4);
  for (int i = 0; i < 5; ++i) watch(AdManager::AdModule::SpeedUp, 7);
  EXPECT_EQ(rewarded.size(), 5) << "more than there are in a day";
  EXPECT_THAT(log, Contains("提示:305"));
}

TEST_F(PhoneCalls, TheNextVideoWaitsUntilTheLastOneIsRewarded) {
  choose(0);
  server.setDelay(2);
  std::vector<std::pair<int, int64_t>> told;
  for (const int asker : {1, 2}) {
    AdManager::requestRewardAD(AdManager::AdModule::SpeedUp, asker, {},
                               [&told, asker](int64_t code) { told.emplace_back(asker, code); });
    frames(2.5f);
  }
  frames(10);
  EXPECT_THAT(told, testing::ElementsAre(std::pair(1, 1)));
}

TEST_F(PhoneCalls, APhotoIsSavedOnlyWhenThePlayerAllowsIt) {
  const Path album = dataFolder() / "DCIM", photo = album / "雾岭传说_.._奖励_码_1.png";
  const std::string name = "../奖励/码\n1";
  int hidden = 0, shown = 0;
  auto capture = [&] {
    ScreenCapture::instance().Capture({0, 0, 30, 20.5f}, name, [&] { ++hidden; }, [&] { ++shown; });
    frames(0.5f);
  };
  choose(1);
  capture();
  EXPECT_FALSE(std::filesystem::exists(album));
  choose(0);
  capture();
  ASSERT_TRUE(readFile(photo));
  EXPECT_EQ(Texture::fromPng(*readFile(photo))->size(), (Vec2{30, 20}));

  // The album can't be written to.
  std::filesystem::remove_all(album);
  writeFile(album, "no folder");
  log.clear();
  capture();
  EXPECT_EQ(ScreenCapture::Save(name, Texture::blank(4, 4), [&] { ++shown; }, true), photo);
  EXPECT_THAT(log, Not(Contains(HasSubstr("已保存图片"))));
  EXPECT_EQ(hidden, 3);
  EXPECT_EQ(shown, 4);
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
  EXPECT_THROW(QRCode::ShowQRCode(text, 20, 20), std::length_error);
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
