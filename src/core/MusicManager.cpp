#include "core/MusicManager.h"

#include <algorithm>

#include "core/AssetsConf.h"
#include "core/chance.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "engine/assets.h"
#include "engine/camera.h"
#include "engine/hotfix.h"
#include "engine/scene.h"

MEMBERS(MusicManager, Component, GetInstance, play, PlayBkMusic, PauseBkMusic, ResumeBkMusic, StopBkMusic,
        ChangeBKValue, PlayerSound, LoadSound, ChangeSoundValue, StopSound, clear)
MEMBERS(MusicBKSoundManager, Component, _instance, Instance)
MEMBERS(undateDistance, Component)

Ref<MusicBKSoundManager> MusicBKSoundManager::_instance;

namespace {

float townVolume = 1;  // of the town's own sounds
constexpr size_t mostEffects = 7;
constexpr int mostOfOneClip = 4;
constexpr float shortClip = 0.3f;  // seconds; shorter ones may play as often as they like

std::string address(const char* folder, const std::string& name) {
  return AssetsConf::resPath + folder + name + ".mp3";
}

}  // namespace

MusicManager& MusicManager::GetInstance() {
  static Ref<MusicManager> only;
  if (!only) only = Scene::keptRoot().addChild("Sound").add<MusicManager>();
  return *only;
}

void MusicManager::play(int sound) {
  HOTFIX(sound);
  if (const auto row = SoundEffectJsonData::getItemData(sound))
    GetInstance().PlayerSound(row->f_effect, false, nullptr);
}

// --- Music ---

void MusicManager::PlayBkMusic(std::string name) {
  HOTFIX(this, name);
  const auto row = SoundEffectJsonData::getItemData(Sound::bgmLogin);
  if (name.empty() && row) name = row->f_effect;
  if (!bkMusic) bkMusic = object().addChild("BkMusic").add<AudioSource>();
  const int request = ++musicRequest;
  if (!bkMusic->clip || bkMusic->clip->name != name) loadMusic(name, request);
}

Routine MusicManager::loadMusic(std::string name, int request) {
  const auto clip = co_await Assets::loadLater<AudioClip>(address("audio/bgm/", name));
  if (!clip || request != musicRequest) co_return;
  bkMusic->stop();
  bkMusic->clip = clip;
  bkMusic->loop = true;
  bkMusic->volume = bkValue;
  bkMusic->play();
}

void MusicManager::PauseBkMusic() {
  HOTFIX(this);
  if (bkMusic) bkMusic->pause();
}

void MusicManager::ResumeBkMusic() {
  HOTFIX(this);
  if (bkMusic) bkMusic->play();
}

void MusicManager::StopBkMusic() {
  HOTFIX(this);
  if (bkMusic) bkMusic->stop();
}

void MusicManager::ChangeBKValue(float v) {
  HOTFIX(this, v);
  bkValue = v;
  if (bkMusic) bkMusic->volume = v;
}

// --- Effects ---

void MusicManager::PlayerSound(std::string name, bool isLoop,
                               std::function<void(Ref<AudioSource>)> callBack) {
  HOTFIX(this, name, isLoop, callBack);
  if (soundList.size() >= mostEffects) return;
  const auto known =
      std::find_if(ClipList.begin(), ClipList.end(), [&](const auto& clip) { return clip->name == name; });
  if (known != ClipList.end())
    start(*known, isLoop, callBack);
  else
    loadSound(name, isLoop, callBack);
}

Routine MusicManager::loadSound(std::string name, bool isLoop,
                                std::function<void(Ref<AudioSource>)> callBack) {
  const auto clip = co_await Assets::loadLater<AudioClip>(address("audio/se/", name));
  if (!clip) co_return;
  addClip(clip);
  start(clip, isLoop, callBack);
}

void MusicManager::addClip(const std::shared_ptr<const AudioClip>& clip) {
  if (std::find(ClipList.begin(), ClipList.end(), clip) == ClipList.end()) ClipList.push_back(clip);
}

void MusicManager::start(const std::shared_ptr<const AudioClip>& clip, bool isLoop,
                         const std::function<void(Ref<AudioSource>)>& callBack) {
  const auto same = std::count_if(soundList.begin(), soundList.end(),
                                  [&](const auto& source) { return source && source->clip == clip; });
  if (clip->length >= shortClip && same >= mostOfOneClip) return;
  AudioSource& source = object().add<AudioSource>();
  source.clip = clip;
  source.loop = isLoop;
  source.volume = soundValue;
  source.play();
  soundList.push_back(source);
  if (callBack) callBack(source);
}

void MusicManager::StopSound(Ref<AudioSource> source) {
  HOTFIX(this, source);
  if (std::find(soundList.begin(), soundList.end(), source) != soundList.end()) source->stop();
}

void MusicManager::frame(float) {
  std::erase_if(soundList, [](const Ref<AudioSource>& source) {
    if (source && source->playing()) return false;
    if (source) source->destroy();
    return true;
  });
}

void MusicManager::ChangeSoundValue(float value) {
  HOTFIX(this, value);
  soundValue = townVolume = value;
  for (const auto& source : soundList)
    if (source) source->volume = value;
  if (BKSounds.empty())
    for (const auto& emitter : MusicBKSoundManager::Instance().object().children())
      if (AudioSource* source = emitter->get<AudioSource>()) BKSounds.push_back(source);
  for (const auto& source : BKSounds)
    if (source) source->volume = value;
}

void MusicManager::clear() {
  HOTFIX();
  BKSounds.clear();
}

// --- The town's own sounds ---

MusicBKSoundManager& MusicBKSoundManager::Instance() {
  if (!_instance) _instance = Scene::findComponent<MusicBKSoundManager>();
  if (!_instance) _instance = Scene::root().addChild("MusicBKSoundManager").add<MusicBKSoundManager>();
  return *_instance;
}

void undateDistance::created() {
  mySource = get<AudioSource>();
  if (mySource) mySource->volume = townVolume;
  spacingTime = chance(0.f, 60.f);
}

void undateDistance::frame(float seconds) {
  if (!mySource) return;
  if (const Ref<Camera> camera = Camera::main()) mySource->maxDistance = 210 - camera->halfHeight;
  if (mySource->playing()) return;
  spacingTime -= seconds;
  if (spacingTime > 0) return;
  mySource->play();
  spacingTime = chance(40.f, 60.f);
}
