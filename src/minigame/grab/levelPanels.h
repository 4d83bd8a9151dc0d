#pragma once

#include "engine/object.h"

class AudioClip;
class AudioSource;
class Slider;
class Text;

// Tells the level's target, and holds the time until the player is ready.
class ImageStop : public Component {
 public:
  Ref<Text> textA, textB;  // the tip; the target

  void created() override;
  void frame(float) override;
  static void members(Class&);
};

// The level's number, and its music at the player's own volume, which the slider changes.
class SetUp : public Component {
 public:
  Ref<Text> Level;
  std::shared_ptr<const AudioClip> music;
  Ref<AudioSource> back;
  Ref<Slider> slider;

  void started() override;
  void frame(float) override;
  static void members(Class&);

 private:
  float volume() const;
};

// Remembers on this device how far the player has come.
class Save : public Component {
 public:
  int score = 0, level = 0;

  void LoadScore();
  void AddScore();
  void SaveScore();
  void UpdateScoreText();

  void created() override;
  void frame(float) override;
  static void members(Class&);
};
