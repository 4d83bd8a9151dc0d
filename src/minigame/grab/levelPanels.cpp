/*
 * Runs what surrounds a level: the tip with its target, the music and the stored progress. The
 * parts meet in shared state: ImageStop halts gamePace, SetUp takes the level from the hub and the
 * volume from UserData, and Save watches PlayerData to learn when to write to Settings. Nobody
 * calls Save directly for that; setting a or b to 1 is enough.
 */
#include "minigame/grab/levelPanels.h"

#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "engine/audio.h"
#include "engine/hotfix.h"
#include "engine/settings.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "minigame/gamePace.h"
#include "minigame/grab/PlayerData.h"
#include "minigame/hub/MiniGameFrontNew.h"

MEMBERS(ImageStop, Component, textA, textB)
MEMBERS(SetUp, Component, Level, music, back, slider)
MEMBERS(Save, Component, score, level, LoadScore, AddScore, SaveScore, UpdateScoreText)

using Tarn::UserData;

// --- The target ---

void ImageStop::created() {
  // Nothing here sets the pace back; Manager::Keep does so with halt(false).
  gamePace = 0;
}

void ImageStop::frame(float) {
  // Copied in each frame, so the tip follows the target whenever that is filled in.
  if (textA && textB) textA->setText("<color=#FEF0E9>目标分数：</color>" + textB->text());
}

// --- The music ---

void SetUp::started() {
  // The stage that the hub started wins over the level already in PlayerData; without a hub, that
  // one stays.
  if (MiniGameFrontNew::instance) PlayerData::instance.Level = MiniGameFrontNew::instance->stage;
  if (Level) Level->setText(str("第", PlayerData::instance.Level, "关"));
  back = get<AudioSource>();
  if (!back) return OrlDebug::LogError(object().name + " has no sound source");
  back->loop = true;
  if (!slider) return;
  // Set before the listener is added, so showing the stored volume doesn't count as a change by
  // the player and isn't saved again.
  slider->setValue(volume());
  slider->change.add([](float volume) {
    UserData::BGMVulome = volume;
    // Pulling the slider to 0 also turns the music off, and any higher value turns it on.
    UserData::BGMSwitch = volume > 0;
    UserData::saveSetting();
    MusicManager::GetInstance().ChangeBKValue(volume);
  });
}

void SetUp::frame(float) {
  if (!back) return;
  back->volume = volume();
  // Acts only when sound and volume disagree; calling play() in every frame would be needless and
  // could restart the music.
  if (back->playing() != (back->volume > 0)) back->playing() ? back->stop() : back->play();
}

float SetUp::volume() const {
  return UserData::BGMSwitch ? UserData::BGMVulome : 0;
}

// --- What the device remembers ---

void Save::created() {
  LoadScore();
  level = PlayerData::instance.Level;
  OrlDebug::Log(str("保存的关卡为: ", level, "关"));
  score = PlayerData::instance.totalScore;
}

void Save::frame(float) {
  // True for many frames in a row, so AddScore has to give the same result each time it runs.
  if (PlayerData::instance.a == 1 || PlayerData::instance.b == 1) AddScore();
}

void Save::LoadScore() {
  HOTFIX(this);
  PlayerData::instance.totalScore = int(Settings::getInt("PlayerScore"));
  PlayerData::instance.Level = int(Settings::getInt("PlayerLevel", 1));
  OrlDebug::Log(str("Loaded Score: ", score));
}

void Save::AddScore() {
  HOTFIX(this);
  score = PlayerData::instance.totalScore;
  // Reckoned from PlayerData and not from the own field: at Level 3 it stores 4 however often it
  // is called.
  level = PlayerData::instance.Level + 1;
  SaveScore();
}

void Save::SaveScore() {
  HOTFIX(this);
  Settings::setInt("PlayerLevel", level);
  // A save asked for by a alone stores the level, and leaves the stored score as it was.
  if (PlayerData::instance.b == 1) Settings::setInt("PlayerScore", score);
  Settings::save();
}

void Save::UpdateScoreText() {
  HOTFIX(this);
}
