/*
 * Keeps the combo picture and the points at the claw and lets the points fly to the score after a
 * catch. CheckObjects starts and ends that flight through PlayerData's isMovingToA, which
 * lateFrame polls, and the digits are laid out anew as long as something hangs on the claw. The
 * routines count their seconds by gamePace, so a pause holds both the flight and the fade.
 */
#include "minigame/grab/DamagePopup.h"

#include <algorithm>

#include "engine/group.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "minigame/gamePace.h"
#include "minigame/grab/CheckObjects.h"
#include "minigame/grab/GameManage.h"
#include "minigame/grab/PlayerData.h"

MEMBERS(DamagePopup, Component, uiElement, textElement, offset, textOffset, numberSprites, plusSprite,
        imageSlots, imageSpacing, targetObject, textGameObject, x, canvasGroup, Move, Move2, NumberToImage,
        GetGrade, MoveToPosition, FadeImageToTransparent)

void DamagePopup::created() {
  targetObject = object().find("GameManage/Rope/RopeCode");
  textGameObject = textElement = object().find("Panel/KBDtext");
  uiElement = object().find("Panel/Critical hits ");
  x = object().find("Panel/score");
  canvasGroup = textElement->get<Group>();
  imageSlots.clear();
  for (Image* slot : textElement->inChildren<Image>(true)) imageSlots.push_back(slot);
}

void DamagePopup::lateFrame() {
  if (!targetObject) return;
  placeOver(*uiElement, offset * 3);
  const bool moves = PlayerData::instance.isMovingToA == 1;
  // Only the change to 1 starts a flight; without flying it would begin anew in each frame. Until
  // the flag falls, Move keeps off, as it would pull the points back to the claw.
  if (moves && !flying) Move2();
  flying = moves;
  if (!moves) Move(textElement);

  const SceneObject* held = targetObject->get<CheckObjects>()->held();
  if (!held) return;
  const int points = GetGrade(held->tag()), combo = PlayerData::instance.score;
  // The base points stand before the plus and the combo's share after it: Gold at combo 2 gives
  // "30+6", the same 6 that GameManage reckons as 3 * 2.
  NumberToImage(combo > 0 ? str(points, "+", points * combo / 10) : str(points));
}

void DamagePopup::placeOver(SceneObject& popup, float above) {
  const Vec3 claw = targetObject->worldPosition();
  // GameManage's toImage has set this size in units of the field, so it can be added to above
  // before both become pixels.
  const float height = targetObject->size().y;
  popup.setWorldPosition({claw.x, claw.y + (height + above) * GameManage::unit});
}

void DamagePopup::Move(Ref<SceneObject> a) {
  HOTFIX(this, a);
  placeOver(*a, textOffset * -2 / 3);
}

void DamagePopup::Move2() {
  HOTFIX(this);
  moving.stop();
  fading.stop();
  moving = MoveToPosition(x->worldPosition(), 1);
  fading = FadeImageToTransparent(1);
}

Routine DamagePopup::MoveToPosition(Vec3 targetPosition, float duration) {
  HOTFIX_ROUTINE(this, targetPosition, duration);
  const Vec3 from = textElement->worldPosition();
  for (float time = 0; time < duration; time += secondsPlayed()) {
    textElement->setWorldPosition(lerp(from, targetPosition, time / duration));
    co_await nextFrame();
  }
  textElement->setWorldPosition(targetPosition);
}

Routine DamagePopup::FadeImageToTransparent(float duration) {
  HOTFIX_ROUTINE(this, duration);
  for (float time = 0; time < duration; time += secondsPlayed()) {
    canvasGroup->opacity = 1 - time / duration;
    co_await nextFrame();
  }
  canvasGroup->opacity = 0;
}

int DamagePopup::GetGrade(std::string tag) {
  HOTFIX_VALUE(this, tag);
  return object().find("GameManage")->get<GameManage>()->GetGradeJC(tag);
}

void DamagePopup::NumberToImage(std::string expressionToDisplay) {
  HOTFIX(this, expressionToDisplay);
  layOutDigits(expressionToDisplay, -35, imageSlots, numberSprites, plusSprite, imageSpacing);
}

void layOutDigits(const std::string& text, float from, const std::vector<Ref<Image>>& slots,
                  const std::vector<Sprite>& digits, const Sprite& plus, float spacing) {
  // Goes by the slots, not by the text: spare slots turn transparent, and characters beyond the
  // last slot are dropped. With slots 20 wide and a spacing of 10, "30+6" from -35 stands at -35,
  // -5, 25 and 55.
  for (size_t i = 0; i < slots.size(); ++i) {
    Image& slot = *slots[i];
    const char sign = i < text.size() ? text[i] : '\0';
    const bool digit = sign >= '0' && sign <= '9';
    const size_t number = size_t(sign - '0');
    // A digit without a sprite is hidden too and takes no room, which keeps the index into digits
    // in range.
    slot.color.a = sign && (!digit || number < digits.size()) ? 1 : 0;
    if (!slot.color.a || (!digit && sign != '+')) continue;
    slot.sprite = digit ? digits[number] : plus;
    slot.object().setAnchored({from, 0});
    from += slot.object().size().x + spacing;
  }
}
