// Sounds, which play by the clock here.
#include <SDL_mixer.h>
#include <gmock/gmock.h>

#include "engine/assets.h"
#include "engine/audio.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/time.h"

// The bytes of a wav file that holds silence.
static std::string silence(float seconds) {
  const auto number = [](uint32_t value, int size) {
    return std::string(reinterpret_cast<char*>(&value), size);
  };
  const uint32_t size = uint32_t(8000 * seconds);
  return "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
         number(8000, 4) + number(8000, 4) + number(1, 2) + number(8, 2) + "data" + number(size, 4) +
         std::string(size, '\x80');
}

class EngineAudio : public testing::Test {
 protected:
  AudioSource& source = Scene::root().addChild("radio").add<AudioSource>();

  void SetUp() override {
    Assets::provide("audio/se/click.wav", std::make_shared<const std::string>(silence(1)));
    source.clip = Assets::load<AudioClip>("audio/se/click.wav");
  }
  static void pass(float seconds) {
    for (int i = 0; i < 10; ++i) Loop::frame(seconds / 10);
  }
};

TEST_F(EngineAudio, PlaysAsLongAsTheClip) {
  EXPECT_EQ(source.clip->name, "click");
  EXPECT_NEAR(source.clip->length, 1, 0.01);
  source.play();
  pass(0.7f);
  EXPECT_TRUE(source.playing());
  source.pause();
  EXPECT_FALSE(source.playing());
  pass(5);
  source.play();  // goes on where it was
  pass(0.2f);
  EXPECT_TRUE(source.playing());
  pass(0.2f);
  EXPECT_FALSE(source.playing());

  source.loop = true;
  source.play();
  pass(30);
  EXPECT_TRUE(source.playing());
  source.object().setActive(false);
  EXPECT_FALSE(source.playing());
  source.play();
  EXPECT_FALSE(source.playing());
}

TEST_F(EngineAudio, RefusesWhatIsNoSound) {
  Assets::provide("audio/se/noise.mp3", std::make_shared<const std::string>("no sound at all"));
  EXPECT_EQ(Assets::load<AudioClip>("audio/se/noise.mp3"), nullptr);
  source.clip = nullptr;
  source.play();
  EXPECT_FALSE(source.playing());
}

// It is opened with the first sound, on a loading thread.
TEST(EngineSound, LeavesTheEnvironmentToTheOtherThreads) {
  unsetenv("SDL_AUDIODRIVER");
  Assets::provide("audio/se/click.wav", std::make_shared<const std::string>(silence(1)));
  EXPECT_TRUE(Assets::load<AudioClip>("audio/se/click.wav"));
  EXPECT_EQ(std::getenv("SDL_AUDIODRIVER"), nullptr);
}

// With a mixer, whose sounds nobody hears.
class EngineMixer : public EngineAudio {
 protected:
  AudioSource& other = Scene::root().addChild("radio").add<AudioSource>();

  void SetUp() override {
    Clock::drive(0);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    setenv("HEADLESS", "0", 1);
    EngineAudio::SetUp();
    setenv("HEADLESS", "1", 1);
    other.clip = source.clip;
  }
};

TEST_F(EngineMixer, MixesASoundOnceForEachMoment) {
  const struct {
    const char* what;
    float volume;  // of the first
    float pause;
    bool loop;
    int mixed;
  } cases[] = {{"at once", 1, 0, false, 1},
               {"the first is softer", 0.5f, 0, false, 2},
               {"one after the other", 1, 0.05f, false, 2},
               {"one that goes on for ever", 1, 0, true, 2}};
  for (const auto& [what, volume, pause, loop, mixed] : cases) {
    SCOPED_TRACE(what);
    source.volume = volume;
    other.loop = loop;
    source.play();
    Clock::advance(pause);
    other.play();
    EXPECT_EQ(Mix_Playing(-1), mixed);
    EXPECT_TRUE(other.playing());
    source.stop();
    other.stop();
  }
  for (const int time : {1, 2}) {
    source.play();
    EXPECT_EQ(Mix_Playing(-1), 1) << "it isn't in its own way, the " << time << ". time";
  }
}
