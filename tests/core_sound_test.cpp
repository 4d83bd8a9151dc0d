// Sounds as the game plays them, with the content's own files.
#include "core/MusicManager.h"
#include "engine/camera.h"
#include "engine/catalogue.h"
#include "engine/scene.h"
#include "spare/TextMusic.h"
#include "tests/support/play.h"

class CoreSound : public Play {
 protected:
  MusicManager& music = MusicManager::GetInstance();
  Ref<AudioSource> last;
  int started = 0;

  void SetUp() override { ASSERT_TRUE(Catalogue::open(programFolder() / "content")); }
  // The callback runs only for a sound that starts, so a refused one changes neither last nor
  // started.
  void effect(const std::string& name, bool loop = false) {
    music.PlayerSound(name, loop, [this](Ref<AudioSource> source) {
      last = source;
      ++started;
    });
    frames();
  }
  AudioSource* track() { return music.object().find("BkMusic")->get<AudioSource>(); }
};

// Looped sounds keep their places. Six requests for level_up start 4, and of the five other names
// three still fit, which makes 7. Stopping one makes room for toast.
TEST_F(CoreSound, PlaysOneSoundAtMostFourTimesAndSevenInAll) {
  for (int i = 0; i < 6; ++i) effect("level_up", true);
  EXPECT_EQ(started, 4);
  for (const char* name : {"reward", "star_up", "harvest", "coin", "buy"}) effect(name, true);
  EXPECT_EQ(started, 7);
  music.StopSound(last);
  frames();
  effect("toast");
  EXPECT_EQ(started, 8);
}

TEST_F(CoreSound, AWholeHarvestLeavesRoomForItsExperience) {
  effect("harvest");
  frames(1);
  // These run into the limit of four for one sound, which leaves places among the seven for exp.
  for (int field = 0; field < 16; ++field) music.PlayerSound("harvest", false, nullptr);
  effect("exp");
  EXPECT_EQ(last->clip->name, "exp");
}

TEST_F(CoreSound, TheNewestMusicWinsHoweverLateTheOthersCome) {
  // Both are asked for before a frame passes; only the later may end up on the track.
  music.PlayBkMusic("bgm_mine");
  music.PlayBkMusic("bgm_login");
  frames(1);
  EXPECT_EQ(track()->clip->name, "bgm_login");
  EXPECT_TRUE(track()->playing());
  music.StopBkMusic();
  music.PlayBkMusic("bgm_login");  // it is set already
  frames(1);
  EXPECT_FALSE(track()->playing());
  // Music that cannot be found leaves the clip as it was.
  music.PlayBkMusic("missing");
  frames(1);
  EXPECT_EQ(track()->clip->name, "bgm_login");
}

TEST_F(CoreSound, VolumesReachWhatPlaysAndTheTownsOwnSounds) {
  SceneObject& emitter = MusicBKSoundManager::Instance().object().addChild("cow");
  AudioSource& cow = emitter.add<AudioSource>();
  effect("level_up", true);
  music.PlayBkMusic("bgm_login");
  frames(1);
  // Reaches the effect that is playing and sources below MusicBKSoundManager, but not the music,
  // which stays at 1.
  music.ChangeSoundValue(0);
  EXPECT_EQ(last->volume, 0);
  EXPECT_EQ(cow.volume, 0);
  EXPECT_EQ(track()->volume, 1);
}

TEST_F(CoreSound, TestersHearThemByHand) {
  SceneObject& canvas = Scene::root().addChild("canvas");
  canvas.add<Canvas>();
  canvas.add<TextMusic>();
  frames();
  picture("sounds");
  click("播放音乐2");
  frames(1);
  EXPECT_EQ(track()->clip->name, "Pig_squeal");
  click("停止音乐");
  EXPECT_FALSE(track()->playing());
}
