#include "hero/HeroSpineManager.h"

#include "core/AssetsManager.h"
#include "core/chance.h"
#include "core/tables/hero.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "ui/PoolMgr.h"

MEMBERS(HeroSpineManager, Component, baseBlankTime, showBorn, CancelBlink)

void HeroSpineManager::showBorn(std::vector<BaseFormData::Text> actions, bool activeSelf) {
  HOTFIX(this, actions, activeSelf);
  enum { appear, closeEyes, rest };
  Figure* figure = get<Figure>();
  CancelBlink();
  if (!figure || actions.size() <= rest) return;
  figure->play(actions[appear]);
  figure->queue(actions[rest], true);
  if (activeSelf && object().activeInScene()) blink = toBlink(actions[closeEyes]);
}

Routine HeroSpineManager::toBlink(std::string action) {
  co_await seconds(1);
  for (;;) {
    co_await seconds(baseBlankTime + chance(0.5f, 7.0f));
    get<Figure>()->play(action, false, 1);
  }
}

void HeroSpineManager::CancelBlink() {
  HOTFIX(this);
  blink.stop();
}

void HeroPortrait::show(int model, SceneObject& place, float scale) {
  putAway();
  const SceneObject* portrait = AssetsManager::LoadHeadLHSpinePrefab(model);
  if (!portrait) return;
  shown = model;
  name = portrait->name;
  figure = PoolMgr::GetInstance().GetObj(*portrait);
  figure->setParent(place, Keep::Local);
  figure->setPosition({});
  figure->setScale(scale);
  const auto hero = HeroStarJsonData::star(model, 1);
  if (HeroSpineManager* life = figure->get<HeroSpineManager>(); life && hero)
    life->showBorn(hero->Actions(), true);
}

void HeroPortrait::putAway() {
  if (figure) PoolMgr::GetInstance().PushObj(name, figure);
  figure = nullptr;
}

void HeroPortrait::rest() {
  if (HeroSpineManager* life = figure ? figure->get<HeroSpineManager>() : nullptr) life->CancelBlink();
}
