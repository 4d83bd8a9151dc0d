#pragma once

#include <limits>
#include <memory>
#include <string>

#include "engine/component.h"

struct Mix_Chunk;

// A sound, out of a wav, ogg or mp3 file.
class AudioClip {
 public:
  const std::string name;  // the file's, without its ending
  const float length;      // seconds

  // Throws when the bytes are no sound.
  AudioClip(const std::string& address, const std::string& bytes);
  ~AudioClip();

 private:
  friend class AudioSource;
  AudioClip(const std::string& address, Mix_Chunk* chunk);

  Mix_Chunk* const chunk;
};

// Plays a clip. It ends when its object is hidden, and isn't heard while the player is elsewhere. Without a
// sound device, and in tests, it plays by the clock alone.
class AudioSource : public Component {
 public:
  std::shared_ptr<const AudioClip> clip;
  bool loop = false;
  float volume = 1;  // 0..1
  // How far it is heard from the main camera, in world units; it fades on the way.
  float maxDistance = std::numeric_limits<float>::infinity();

  void play();  // goes on after a pause, else from the start
  void pause();
  void stop();
  bool playing() const { return state == State::Playing; }

  void frame(float) override;
  void hidden() override { stop(); }

  static void members(Class&);

 private:
  enum class State { Stopped, Playing, Paused };

  float loudness() const;
  bool sounds() const;  // on a channel of the mixer

  State state = State::Stopped;
  std::shared_ptr<const AudioClip> current;  // since `clip` may be set anew while it plays
  float at = 0;                              // seconds
  int channel = -1;
};
