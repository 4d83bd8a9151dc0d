#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/audio.h"
#include "engine/object.h"

// The game's sounds: one piece of music that repeats, short effects, and the volume of what can be heard in
// the town by itself. Lives for the whole run.
class MusicManager : public Component {
 public:
  static MusicManager& GetInstance();
  // The effect of a row of the sound table, once.
  static void play(int sound);

  void PlayBkMusic(std::string name);  // an empty name stands for the town's music
  void PauseBkMusic();
  void ResumeBkMusic();
  void StopBkMusic();
  void ChangeBKValue(float v);
  void PlayerSound(std::string name, bool isLoop, std::function<void(Ref<AudioSource>)> callBack);
  void LoadSound();  // all effects, so that none comes late
  void ChangeSoundValue(float value);
  void StopSound(Ref<AudioSource> source);
  static void clear();

  void frame(float) override;
  static void members(Class&);

 private:
  Routine loadMusic(std::string name, int request);
  Routine loadSound(std::string name, bool isLoop, std::function<void(Ref<AudioSource>)> callBack);
  void addClip(const std::shared_ptr<const AudioClip>& clip);
  void start(const std::shared_ptr<const AudioClip>& clip, bool isLoop,
             const std::function<void(Ref<AudioSource>)>& callBack);

  Ref<AudioSource> bkMusic;
  float bkValue = 1, soundValue = 1;
  int musicRequest = 0;  // the newest; an older piece that arrives late is not played
  std::vector<Ref<AudioSource>> soundList;
  std::vector<std::shared_ptr<const AudioClip>> ClipList;
  inline static std::vector<Ref<AudioSource>> BKSounds;  // of the scene's emitters
};

// Holds the emitters of a scene as its children.
class MusicBKSoundManager : public Component {
 public:
  static Ref<MusicBKSoundManager> _instance;
  static MusicBKSoundManager& Instance();
  static void members(Class&);
};

// Repeats its sound after pauses of chance, and is heard less far the more of the town is seen.
class undateDistance : public Component {
 public:
  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Ref<AudioSource> mySource;
  float spacingTime = 0;  // until it plays again
};
