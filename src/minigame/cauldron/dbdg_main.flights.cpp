// Food flies from the board to the dishes that need it, and cooked dishes to the bear.
#include "minigame/cauldron/dbdg_main.h"

#include <algorithm>
#include <cmath>

#include "core/chance.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"

namespace {

enum Bear { Waits, Eats, IsPleased };

constexpr float rises = 32;

}  // namespace

// A copy of the picture in its place, still without a size. Who has landed flies again.
SceneObject& dbdg_main::flying(Objects& landed, Image& picture) {
  // The copies become children of flynode, which is how clearFlights gets rid of those still in
  // the air.
  if (landed.empty()) landed.push_back(copy(picture.object(), &*flynode));
  SceneObject& flying = *landed.back();
  landed.pop_back();
  // flystack3 serves every food, so a copy that flies again may still show another one.
  flying.get<Image>()->sprite = picture.sprite;
  flying.get<Image>()->color = Color{};
  flying.setActive(true);
  flying.setWorldPosition(picture.object().worldPosition());
  flying.setScale(0);
  return flying;
}

void dbdg_main::clearFlights() {
  // The flights are stopped before their objects go, since their callbacks would use them. The
  // stacks hold children of flynode and must be emptied with it, and foodnum starts again because
  // stopped flights no longer count it down.
  Tween::stopBy(*this);
  flynode->destroyChildren();
  for (Objects* landed : {&flystack1, &flystack2, &flystack3}) landed->clear();
  foodIcon->object().setActive(false);
  foodnum = 0;
  testAnimation(Waits);
}

// --- Dishes ---

void dbdg_main::showGetFood(int id) {
  HOTFIX(this, id);
  // This names a member, not a local, so the callback below can still use it after the method has
  // returned.
  Objects& landed = id == 0 ? flystack1 : flystack2;
  SceneObject& dish = flying(landed, *food[size_t(id)]->child(0).get<Image>());
  // foodnum counts a dish from here until its share of the gauge has run in served(), so the bear
  // starts to eat with the first dish only.
  if (++foodnum == 1) testAnimation(Eats);
  Tween::moveY(dish, dish.position().y + rises, 0.1f).by(*this);
  Sequence(*this)
      .append(Tween::scale(dish, 1.2f, 0.2f).ease(Ease::Linear))
      .append(Tween::moveWorldX(dish, foodIcon->object().worldPosition().x, 1).ease(Ease::Linear))
      .join(Tween::moveWorldY(dish, foodIcon->object().worldPosition().y, 0.3f).ease(Ease::Linear))
      .call(mine([this, &landed, dish = Ref<SceneObject>(dish)] {
        foodIcon->object().setActive(true);
        foodIcon->sprite = dish->get<Image>()->sprite;
        dish->setActive(false);
        landed.push_back(dish);
        served();
      }));
}

void dbdg_main::served() {
  const float from = fullratedisplay;
  // nowFull is read anew at each step, so a dish cooked meanwhile moves the goal of a run that is
  // under way.
  Tween::run(*this, 2, [this, from](float part) { showFull(std::lerp(from, float(nowFull), part)); })
      .by(*this)
      .then(mine([this] {
        // With two dishes on their way the first to end leaves 1 and stops here; the second
        // reaches 0, and only then can the finish menu open.
        if (--foodnum > 0) return;
        foodIcon->object().setActive(false);
        testAnimation(IsPleased);
        if (state == DBDG::GAME_STATE::SUCCESS) showFinish();
      }));
}

void dbdg_main::showFull(float full) {
  fullratedisplay = full;
  // The gauge stops at full but the text does not: 110 of 100 fills it and reads 110/100.
  foodProc->fillAmount = totalFull > 0 ? std::clamp(full / float(totalFull), 0.f, 1.f) : 0;
  tfoodrate->setText(str(int(full), "/", totalFull));
}

// --- Food ---

void dbdg_main::showGetItem(int type, Ref<Image> icon) {
  HOTFIX(this, type, icon);
  // A food that no dish takes has no entry and does not fly; one that both dishes take sends a
  // piece to each.
  const Objects* targets = flyTargets.get(type);
  if (!targets || !icon) return;
  for (const auto& target : *targets) {
    SceneObject& piece = flying(flystack3, *icon);
    const float y = piece.position().y;
    const Vec3 to = target->worldPosition();
    Sequence(*this)
        .append(Tween::moveY(piece, y + rises, 0.2f + chance(0.f, 0.2f)))
        .join(Tween::scale(piece, 1.2f, 0.2f))
        .append(Tween::moveY(piece, y + rises - 8, 0.3f).ease(Ease::Linear))
        .join(Tween::scale(piece, 1, 0.2f))
        .append(Tween::moveWorldX(piece, to.x, 0.8f).ease(Ease::Linear))
        .join(Tween::moveWorldY(piece, to.y, 0.8f).ease(Ease::OutQuad))
        .join(Tween::scale(piece, 0.7f, 0.8f))
        .call(mine([this, piece = Ref<SceneObject>(piece)] {
          piece->setActive(false);
          flystack3.push_back(piece);
        }));
  }
}
