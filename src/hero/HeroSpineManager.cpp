/*
 * Plays the entrance, rest and blinking of a hero's portrait, and puts such a portrait into a
 * window. showBorn starts the entrance, queues the rest behind it and lets the blink loop begin a
 * second later, on a track of its own. HeroPortrait takes a figure from the pool, starts it
 * through showBorn and gives it back before it takes another.
 */
#include "hero/HeroSpineManager.h"

#include "core/AssetsManager.h"
#include "core/chance.h"
#include "core/tables/hero.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "ui/PoolMgr.h"

MEMBERS(HeroSpineManager, Component, baseBlankTime, blankTime, needActive, actions, setActions, testAction,
        showBorn, showBlink, toBlink, CancelBlink)

namespace {

enum { appear, closeEyes, rest };  // in the list of a hero's animations

constexpr int above = 1;  // the track of the blink, over all that the figure does

}  // namespace

void HeroSpineManager::setActions(Actions value) {
  HOTFIX(this, value);
  // Makes the list exactly three long, so that the indices above are valid for a shorter one too.
  value.resize(rest + 1);
  actions = std::move(value);
}

void HeroSpineManager::testAction() {
  HOTFIX(this);
  setActions({"animation/born", "animation/closetheeyes", "animation/idle"});
}

void HeroSpineManager::started() {
  if (needActive) showBlink();
}

// The entrance plays again each time the window opens.
void HeroSpineManager::shown() {
  if (!actions.empty()) showBorn(actions, true);
}

void HeroSpineManager::showBorn(Actions actions, bool activeSelf) {
  HOTFIX(this, actions, activeSelf);
  setActions(std::move(actions));
  // No blink left from the last entrance may fall into this one.
  CancelBlink();
  Figure& figure = *get<Figure>();
  figure.clear(above);
  // The parameter has been moved from, so the names come from the member.
  figure.play(this->actions[appear]);
  figure.queue(this->actions[rest], true);
  if (activeSelf) later(1, &HeroSpineManager::showBlink);
}

void HeroSpineManager::showBlink() {
  HOTFIX(this);
  if (object().activeInScene()) blink = toBlink();
}

Routine HeroSpineManager::toBlink() {
  HOTFIX_ROUTINE(this);
  Figure& figure = *get<Figure>();
  for (;;) {
    // With a base of 2 the pause lies between 2.5 and 9 seconds.
    blankTime = baseBlankTime + chance(0.5f, 7.0f);
    co_await seconds(blankTime);
    figure.play(actions.at(closeEyes), false, above);
    co_await seconds(figure.length(actions.at(closeEyes)));
    figure.clear(above);  // or its last key would hold him
  }
}

void HeroSpineManager::CancelBlink() {
  HOTFIX(this);
  // The start may still be waiting or the loop may already run, so both are ended.
  cancel(&HeroSpineManager::showBlink);
  blink.stop();
}

void HeroPortrait::show(int model, SceneObject& place, float scale) {
  // The old figure goes back first, even for the same model. If there is no template, the place
  // stays empty and model() gives 0.
  putAway();
  const SceneObject* portrait = AssetsManager::LoadHeadLHSpinePrefab(model);
  if (!portrait) return;
  shown = model;
  name = portrait->name;
  figure = PoolMgr::GetInstance().GetObj(*portrait);
  figure->setParent(place, Keep::Local);
  figure->setPosition({});
  figure->setScale(scale);
  if (Figure* drawn = figure->get<Figure>()) drawn->touchable = false;  // it reaches over buttons
  const auto hero = HeroStarJsonData::star(model, 1);
  if (HeroSpineManager* life = figure->get<HeroSpineManager>(); life && hero)
    life->showBorn(hero->Actions(), true);
}

void HeroPortrait::putAway() {
  // The pool takes figures back under the name of their template, which is why show keeps it.
  if (figure) PoolMgr::GetInstance().PushObj(name, figure);
  figure = nullptr;
}

void HeroPortrait::rest() {
  if (HeroSpineManager* life = figure ? figure->get<HeroSpineManager>() : nullptr) life->CancelBlink();
}
