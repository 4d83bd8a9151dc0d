// Photos of the town: the player frames them, keeps them in the album, and shares them.
#include <filesystem>

#include "engine/desktopPhone.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/image.h"
#include "engine/texture.h"
#include "game/Task.pb.h"
#include "server/items.h"
#include "social/ShareManager.h"
#include "tests/support/line.h"
#include "tests/support/town.h"

class Photo : public InTown {
 protected:
  std::vector<std::string> asked;  // by the phone

  void SetUp() override {
    InTown::SetUp();
    DesktopPhone::chooseBy([this](const std::string& question, const Phone::Texts&) {
      asked.push_back(question);
      return 0;
    });
    MainButtonUi::_instance->openShare();
    frames(1);
    ASSERT_TRUE(window().Shareing);
  }
  static ShareManager& window() { return *ShareManager::instance; }
  static float seenTown() { return CameraManager::instance->MainCamera->halfHeight; }
  static std::vector<std::string> files(const char* folder) {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(dataFolder() / folder))
      names.push_back(file.path().filename().string());
    return names;
  }
  int shared() const {
    return int(std::ranges::count_if(
        log, [](const std::string& line) { return line.find("分享成功") != line.npos; }));
  }
};

TEST_F(Photo, IsFramedWithFingersSliderAndButtons) {
  picture("share");
  EXPECT_FALSE(seen("更多")) << "nothing lies over the town";
  const Vec3 before = CameraManager::instance->MainCamera->object().position();
  drag({640, 400}, {200, 0});
  EXPECT_LT(CameraManager::instance->MainCamera->object().position().x, before.x);

  const Ref<SceneObject> slider = seen("cameraSlider");
  const Canvas& canvas = *slider->inParents<Canvas>();
  const Rect bar = slider->worldRect();
  press(canvas.toScreen(bar.center() - Vec2{bar.w / 2 - 3, 0}));
  EXPECT_NEAR(seenTown(), 11, 0.05f);
  EXPECT_FALSE(window().moveFromSlider) << "fingers move the town again";
  press(canvas.toScreen(bar.center() + Vec2{bar.w / 2 - 3, 0}));
  EXPECT_NEAR(seenTown(), 4, 0.05f);
  click("dec");
  EXPECT_NEAR(seenTown(), 4, 0.05f) << "no nearer";
  click("add");
  EXPECT_NEAR(seenTown(), 4.2f, 0.05f);
  EXPECT_NEAR(window().cameraSlider->value(), 0.2f / 7, 0.01f);
  Input::movePointer({640, 400});
  Input::turnWheel(-1);
  frames(2);
  EXPECT_GT(seenTown(), 4.5f);
  EXPECT_NEAR(window().cameraSlider->value(), (seenTown() - 4) / 7, 0.01f) << "it follows the wheel";
  const float framed = seenTown();

  click("close");
  frames(1);
  EXPECT_TRUE(seen("更多"));
  EXPECT_NEAR(seenTown(), framed, 0.05f) << "the town stays as it was framed";
}

TEST_F(Photo, IsNoSuccessWithoutAConnection) {
  auto line = std::make_unique<Line>(server.game().port());
  ASSERT_TRUE(Net::NetManager::instance->connect("127.0.0.1", line->port));
  click("btnPhoto");
  frames(0.5f);
  line.reset();
  click("分享给好友");
  frames(24);
  EXPECT_EQ(shared(), 0);
}

TEST_F(Photo, LetsNoOtherWindowOpen) {
  MainButtonUi::_instance->openSetting();
  frames(1);
  EXPECT_FALSE(seen("设置"));
  click("close");
  frames(1);
  MainButtonUi::_instance->openSetting();
  frames(1);
  EXPECT_TRUE(seen("设置"));
}

TEST_F(Photo, GoesToTheAlbumAndToFriends) {
  click("btnPhoto");
  frames(0.5f);
  picture("share_photo");
  const auto photo = window().object().findDeep("shareIcon")->get<Image>()->sprite->texture;
  EXPECT_EQ(photo->size(), Screen::size());

  click("保存到相册");
  frames(0.5f);
  ASSERT_EQ(files("DCIM").size(), 1u);
  EXPECT_THAT(files("DCIM")[0], testing::MatchesRegex("雾岭传说_Share[^:.]*[.]png"));
  EXPECT_TRUE(seen("已保存图片到 相册"));

  for (int times = 1; times <= 2; ++times) {
    click("分享给好友");
    frames(1);
    EXPECT_EQ(shared(), times);
    ASSERT_EQ(files("Pictures").size(), 1u) << "the same photo has one file";
    EXPECT_EQ(asked.back(), "把照片发送给好友");
  }
  const double coins = player.of<Bag>().count(Bag::Coin);
  protocol::TaskGetRewardReq reward;
  reward.set_taskid(11011);
  Net::send(reward);
  frames(0.5f);
  EXPECT_EQ(player.of<Bag>().count(Bag::Coin), coins + 150) << "a task of the day is done";
  EXPECT_EQ(Texture::fromPng(*readFile(dataFolder() / "Pictures" / files("Pictures")[0]))->size(),
            photo->size());
  click("重拍");
  frames(0.5f);
  EXPECT_TRUE(seen("btnPhoto"));
}
