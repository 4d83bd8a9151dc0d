/*
 * Gathers small, independent parts that a level can carry: a trial score, a list of levels, drawn
 * digits, a sound switch, a changing picture and movement by keys. Most prepare themselves in
 * created() and then react to a frame, a click or a call. They share no fields; what outlasts a
 * scene goes through Settings, and the loudness comes from UserData.
 */
#include "minigame/grab/levelExtras.h"

#include <algorithm>

#include "core/UserData.h"
#include "engine/audio.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "engine/spriteRenderer.h"
#include "engine/text.h"
#include "minigame/grab/DamagePopup.h"

MEMBERS(Sssave, Component, score, scoreText, LoadScore, UpdateScoreText, AddScore, SaveScore)
MEMBERS(ButtonGenerator, Component, scrollView, buttonPrefab, GenerateButtons, LoadLevel)
MEMBERS(NumberToImage, Component, expressionToDisplay, numberSprites, plusSprite, imageSlots, imageSpacing)
MEMBERS(AudioSwitcher, Component, sound1, sound2, audioSource, PlaySoundBasedOnCondition)
MEMBERS(JiQiImage, Component, newSprite, oldSprite, IsLaunched, spriteRenderer, RS)
MEMBERS(Move, Component, moveSpeed)
MEMBERS(ClickIsOverUI, void, IsPointerOverUIObject)
MEMBERS(HookController, Component)
MEMBERS(UIClickDetector, Component)
MEMBERS(IncreaseScore, Component)
MEMBERS(JQ, Component)

// --- A score to try things out with ---

void Sssave::created() {
  // The stored score has to be there before it is shown, or the text would start with 0.
  LoadScore();
  UpdateScoreText();
}

void Sssave::frame(float) {
  if (Input::keyDown("Space")) AddScore(10);
}

void Sssave::LoadScore() {
  HOTFIX(this);
  // Save in levelPanels.cpp uses the same key, so points added here also show up in the total
  // score it loads.
  score = int(Settings::getInt("PlayerScore"));
}

void Sssave::UpdateScoreText() {
  HOTFIX(this);
  if (scoreText) scoreText->setText(str("Score: ", score));
}

void Sssave::AddScore(int points) {
  HOTFIX(this, points);
  score += points;
  // Stored at once with every addition, so no separate save is needed when the level closes.
  SaveScore();
  UpdateScoreText();
}

void Sssave::SaveScore() {
  HOTFIX(this);
  Settings::setInt("PlayerScore", score);
  Settings::save();
}

// --- The list of levels ---

void ButtonGenerator::created() {
  scrollView = object().find("Panel/Scroll View");
  // The space at the end belongs to the name; without it the template isn't found.
  buttonPrefab = scrollView->find("Viewport/Content/LevelButton ");
  GenerateButtons(50);
}

void ButtonGenerator::GenerateButtons(int count) {
  HOTFIX(this, count);
  for (int i = 1; i <= count; ++i) {
    // Each copy goes beside the template, which itself stays in the list unchanged.
    SceneObject& button = copy(*buttonPrefab, buttonPrefab->parent());
    button.name = str("Button ", i);
    button.inChildren<Text>(true).at(0)->setText(str("第 ", i, "关"));
    // The number is captured by value, so button 7 keeps opening level 7 after the loop has moved
    // on.
    button.get<Button>()->click.add(mine([this, i] { LoadLevel(i); }));
  }
}

void ButtonGenerator::LoadLevel(int levelIndex) {
  HOTFIX(this, levelIndex);
  // The scene's name is the bare number, as in Manager::SG.
  Scene::load(str(levelIndex));
}

// --- Pictures and sounds ---

void NumberToImage::created() {
  layOutDigits(expressionToDisplay, -126, imageSlots, numberSprites, plusSprite, imageSpacing);
}

void AudioSwitcher::created() {
  audioSource = get<AudioSource>();
}

void AudioSwitcher::PlaySoundBasedOnCondition(bool condition) {
  HOTFIX(this, condition);
  // Looks at the volume of the music, not at BGMSwitch: at volume 0 nothing starts, and a sound
  // already playing goes on.
  if (Tarn::UserData::BGMVulome <= 0) return;
  audioSource->clip = condition ? sound1 : sound2;
  audioSource->play();
}

void JiQiImage::created() {
  spriteRenderer = get<SpriteRenderer>();
}

void JiQiImage::frame(float) {
  // Chosen anew in each frame, so whoever launches the machine only has to set IsLaunched.
  RS();
}

void JiQiImage::RS() {
  HOTFIX(this);
  spriteRenderer->sprite = IsLaunched ? newSprite : oldSprite;
}

// --- Keys and touches ---

void Move::frame(float seconds) {
  constexpr float edge = 8;
  // Gives 1, -1 or 0; both keys held together cancel out.
  const int way = int(Input::keyHeld("Right")) - int(Input::keyHeld("Left"));
  Vec3 place = object().position();
  // Time-based, and held between -8 and 8: from 7.95 at speed 5, a frame of 0.02 seconds would
  // lead to 8.05 and ends at 8.
  place.x = std::clamp(place.x + float(way) * moveSpeed * seconds, -edge, edge);
  object().setPosition(place);
}

ClickIsOverUI ClickIsOverUI::Instance;

bool ClickIsOverUI::IsPointerOverUIObject(Vec2 position) {
  HOTFIX_VALUE(this, position);
  return !Input::interfaceUnder(position).empty();
}
