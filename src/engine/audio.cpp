#include "engine/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <stdexcept>

#include "engine/assets.h"
#include "engine/camera.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/time.h"

namespace {

constexpr int rate = 44100, channels = 2, bytesPerSecond = rate * channels * 2;
constexpr int places = 32;  // for sounds that are heard together
double begun[places] = {};  // when the last one began there

bool openDevice(bool real) {
  // No environment variable: other threads read those meanwhile.
  if (!real) SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
  if (Mix_OpenAudioDevice(rate, AUDIO_S16SYS, channels, 1024, nullptr, 0) != 0) return false;
  Mix_AllocateChannels(places);
  return true;
}

// Opens the mixer, which also decodes; false when nothing can be heard.
bool audible() {
  static const bool heard = [] {
    const char* headless = std::getenv("HEADLESS");
    const bool wanted = !headless || std::string_view(headless) != "1";
    if (wanted && openDevice(true)) return true;
    if (wanted) Log::warning("there is no sound: ", SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    if (!openDevice(false)) throw std::runtime_error(SDL_GetError());
    return false;
  }();
  return heard;
}

// Where nothing is heard, a sound is only as long as its file.
Mix_Chunk* measure(SDL_RWops* source) {
  Mix_Music* const music = Mix_LoadMUS_RW(source, 0);
  if (!music) return nullptr;
  const double seconds = Mix_MusicDuration(music);
  Mix_FreeMusic(music);
  return Mix_QuickLoad_RAW(nullptr, Uint32(std::max(seconds, 0.0) * bytesPerSecond));
}

Mix_Chunk* decode(const std::string& address, const std::string& bytes) {
  const bool heard = audible();
  SDL_RWops* const source = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));  // none for an empty file
  Mix_Chunk* const chunk = heard ? Mix_LoadWAV_RW(source, 0) : measure(source);
  if (source) SDL_RWclose(source);
  if (!chunk) throw std::runtime_error(str(address, ": this is no sound: ", SDL_GetError()));
  return chunk;
}

// The same sound twice in one moment is heard as one, only louder, until it crackles.
bool beginsNow(const Mix_Chunk* chunk, int volume) {
  constexpr double moment = 0.03;
  for (int place = 0; place < places; ++place)
    if (Mix_Playing(place) && Mix_GetChunk(place) == chunk && Mix_Volume(place, -1) >= volume &&
        Clock::seconds() - begun[place] < moment)
      return true;
  return false;
}

// Answers its place, or -1 when all are taken.
int begin(Mix_Chunk* chunk, bool loop, int volume) {
  const int place = Mix_GroupAvailable(-1);
  if (place < 0) return place;
  begun[place] = Clock::seconds();
  Mix_Volume(place, volume);  // before its first moment
  return Mix_PlayChannel(place, chunk, loop ? -1 : 0);
}

std::string plainName(const std::string& address) {
  return Path(address).stem().string();
}

const bool filed =
    Assets::filed<AudioClip>([](const std::string& address) -> std::shared_ptr<const AudioClip> {
      const auto bytes = Assets::bytes(address);
      return bytes ? std::make_shared<AudioClip>(address, *bytes) : nullptr;
    });

const bool muting = [] {
  Device::focusChanged.add([](bool focused) { Mix_MasterVolume(focused ? MIX_MAX_VOLUME : 0); });
  return true;
}();

}  // namespace

AudioClip::AudioClip(const std::string& address, const std::string& bytes)
    : AudioClip(address, decode(address, bytes)) {}

AudioClip::AudioClip(const std::string& address, Mix_Chunk* chunk)
    : name(plainName(address)), length(float(chunk->alen) / bytesPerSecond), chunk(chunk) {}

AudioClip::~AudioClip() {
  Mix_FreeChunk(chunk);
}

void AudioSource::play() {
  if (!active()) return Log::warning("no sound on the hidden object ", object().name);
  if (state == State::Paused) {
    if (sounds()) Mix_Resume(channel);
  } else {
    stop();
    if (!clip) return;
    current = clip;
    const int volume = int(loudness() * MIX_MAX_VOLUME);
    if (audible() && (loop || !beginsNow(current->chunk, volume)))
      channel = begin(current->chunk, loop, volume);
  }
  state = State::Playing;
}

void AudioSource::pause() {
  if (state != State::Playing) return;
  state = State::Paused;
  if (sounds()) Mix_Pause(channel);
}

void AudioSource::stop() {
  if (sounds()) Mix_HaltChannel(channel);
  state = State::Stopped;
  channel = -1;
  at = 0;
}

void AudioSource::frame(float) {
  if (state != State::Playing) return;
  at += Time::delta;
  if (loop) {
    at = std::fmod(at, std::max(current->length, 0.001f));
  } else if (at >= current->length) {
    channel = -1;  // the mixer may still be a moment behind
    return stop();
  }
  if (sounds()) Mix_Volume(channel, int(loudness() * MIX_MAX_VOLUME));
}

float AudioSource::loudness() const {
  const float heard = std::clamp(volume, 0.0f, 1.0f);
  const Ref<Camera> ear = Camera::main();
  if (std::isinf(maxDistance) || !ear) return heard;
  const float distance = Vec3::distance(object().worldPosition(), ear->object().worldPosition());
  return distance < maxDistance ? heard * (1 - distance / maxDistance) : 0;
}

// The mixer gives a channel to another source once its sound has ended.
bool AudioSource::sounds() const {
  return channel >= 0 && current && Mix_GetChunk(channel) == current->chunk;
}

MEMBERS(AudioSource, Component, clip, loop, volume, maxDistance, play, pause, stop, playing)
