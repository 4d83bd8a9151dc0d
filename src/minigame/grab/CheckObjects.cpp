/*
 * Turns the claw's contact with a thing into a catch: the thing hangs on the claw, GameManage is
 * told to wind the rope in, and the catch is heard and shown. PlayerData carries the rest: its
 * score is the combo, from which GameManage and DamagePopup take the bonus, and its isMovingToA
 * makes DamagePopup fly the points. A catch fills the claw until GameManage::arrive has read
 * held() and calls open().
 */
#include "minigame/grab/CheckObjects.h"

#include <random>

#include "core/AssetsConf.h"
#include "engine/audio.h"
#include "engine/collider.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "minigame/gamePace.h"
#include "minigame/grab/GameManage.h"
#include "minigame/grab/PlayerData.h"
#include "startup/AALoader.h"

MEMBERS(CheckObjects, Component, shakeDuration, shakeMagnitude, originalPosition, effectPrefab,
        textGameObject, image, audioSource, comboSource, LJ, Points, ZSPoints, Hit, Bob, textObject, duration,
        maxConsecutiveBonus, HideAllChildren, NotGetGoods, Shake, SpawnEffect, GetImageByScore,
        ShowEffectForSeconds, MoveAndFadeOut, ShakeCoroutine)

namespace {

void setColliders(const SceneObject& object, bool on) {
  for (Collider* collider : object.inChildren<Collider>(true)) collider->setEnabled(on);
}

}  // namespace

void CheckObjects::created() {
  textGameObject = level().find("Panel/KBDtext");
  image = level().find("Panel/Critical hits ")->get<Image>();
  originalPosition = level().position();
  audioSource = get<AudioSource>();
  const auto texts = textGameObject->inChildren<Text>(true);
  textObject = texts.empty() ? nullptr : texts[0];
}

// Rope, controller, level.
SceneObject& CheckObjects::level() const {
  return *object().parent()->parent()->parent();
}

GameManage& CheckObjects::game() const {
  return *object().inParents<GameManage>();
}

// Tells a catch by its place: with three children, child 2 is the thing. Another fixed part on the
// claw needs a higher count here, or it would pass for a catch.
SceneObject* CheckObjects::held() const {
  constexpr int own = 2;  // its link and its grip
  return object().childCount() > own ? &object().child(own) : nullptr;
}

void CheckObjects::open() {
  full = false;
  get<Collider>()->setEnabled(true);
}

// Only once the caught thing has heard of it, too.
void CheckObjects::close() {
  // This call comes late, so the claw may be open again by now; its colliders then have to stay
  // on.
  if (full) setColliders(object(), false);
}

// --- A catch ---

void CheckObjects::OnTriggerEnter(SceneObject& other) {
  // The colliders go off only later, so a second contact can still come in; full keeps it from
  // becoming a second catch.
  if (full || game().isGameEnded) return;
  full = true;
  later(0, &CheckObjects::close);
  // Kept for GameManage::Shorten, which sets the thing's y scale from it on the way back.
  PlayerData::instance.bValue = other.scale().y;
  other.setParent(object(), Keep::Local);
  other.setPosition({0, -0.58f, 0});
  other.setRotation({});
  game().state = GameManage::State::Shorten;
  GameManage::IsNotGetTrue();

  PlayerData::instance.isMovingToA = 1;
  HideAllChildren(textGameObject, true);
  showing.stop();
  showing = ShowEffectForSeconds(1);

  const std::string& tag = other.tag();
  if (tag == "Gold" || tag == "SmallGold" || tag == "BigGold") return caughtValuable(false);
  if (tag == "Diamond" || tag == "Mouse") return caughtValuable(true);
  if (tag == "Rock") GameManage::sound(audioSource, Hit);
  if (tag == "bomb") caughtBomb();
  NotGetGoods();
}

void CheckObjects::caughtValuable(bool precious) {
  int& combo = PlayerData::instance.score;
  GameManage::sound(audioSource, precious ? ZSPoints : Points);
  // After a miss the combo stands at -1, so the first valuable thing brings it to 0 and shows no
  // picture, the second to 1 with picture 2.
  if (combo < maxConsecutiveBonus) ++combo;
  if (combo <= 0) return;
  const auto sprite = AALoader::Loader().LoadAsset<Sprite>(
      str(AssetsConf::resPath, "MiniGames/zhuacaicai/Images/", GetImageByScore(combo), ".png"));
  image->sprite = sprite ? *sprite : Sprite();
  GameManage::sound(comboSource, LJ);
  fading.stop();
  fading = MoveAndFadeOut();
}

// Takes back, within the same call, the flight that OnTriggerEnter has just begun, so that no
// points fly for a bomb.
void CheckObjects::caughtBomb() {
  Shake();
  showing.stop();
  hidePoints();
  SpawnEffect();
  GameManage::sound(audioSource, Bob);
}

void CheckObjects::NotGetGoods() {
  HOTFIX(this);
  PlayerData::instance.score = -1;
}

std::string CheckObjects::GetImageByScore(int score) {
  HOTFIX_VALUE(this, score);
  return score >= 1 && score <= 4 ? str(score + 1) : "default";
}

// --- What is seen of it ---

void CheckObjects::HideAllChildren(Ref<SceneObject> parent, bool isVisible) {
  // Reaches every depth below parent but leaves parent itself alone; true shows, in spite of the
  // name.
  HOTFIX(this, parent, isVisible);
  for (const Ref<SceneObject>& child : parent->children()) {
    child->setActive(isVisible);
    HideAllChildren(child, isVisible);
  }
}

Routine CheckObjects::ShowEffectForSeconds(float duration) {
  HOTFIX_ROUTINE(this, duration);
  for (float time = 0; time < duration; time += secondsPlayed()) co_await nextFrame();
  hidePoints();
}

void CheckObjects::hidePoints() {
  if (textObject) textObject->setText("");
  PlayerData::instance.isMovingToA = 0;
  HideAllChildren(textGameObject, false);
}

Routine CheckObjects::MoveAndFadeOut() {
  HOTFIX_ROUTINE(this);
  image->object().setActive(true);
  for (float time = 0; time < duration; time += secondsPlayed()) {
    // The picture starts at 1.25 and shrinks to 1 within an eighth of a second: at 0.0625 it is 1
    // + 0.25 * 0.5 = 1.125. Then it stands still until duration is over.
    image->object().setScale(1 + 0.25f * std::max(0.f, 1 - time * 8));
    co_await nextFrame();
  }
  image->object().setActive(false);
  image->object().setScale(1);
}

void CheckObjects::SpawnEffect() {
  HOTFIX(this);
  SceneObject& effect = copy(*effectPrefab, &level());
  effect.setWorldPosition(object().worldPosition());
  effect.destroyAfter(3);
}

void CheckObjects::Shake() {
  HOTFIX(this);
  ShakeCoroutine();
}

// The level lies on the screen and not in front of the camera, so it is shaken itself.
Routine CheckObjects::ShakeCoroutine() {
  HOTFIX_ROUTINE(this);
  static std::mt19937 chance(std::random_device{}());
  std::uniform_real_distribution<float> way(-1, 1);
  for (float time = 0; time < shakeDuration; time += secondsPlayed()) {
    const float most = shakeMagnitude * GameManage::unit;
    // Each offset starts from the place noted in created(), so shakes don't add up, even when two
    // overlap. A magnitude of 0.5 means up to 50 pixels either way.
    level().setPosition(originalPosition + Vec3{way(chance) * most, way(chance) * most});
    co_await nextFrame();
  }
  level().setPosition(originalPosition);
}
