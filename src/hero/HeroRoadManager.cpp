/*
 * Keeps up to maxNum heroes walking in the town, each picked from the models not yet out. gather
 * releases walkers whose model no longer belongs and starts a timer for each free place; a timer
 * ends in initHero, which draws a model and a road tile and makes the walker. beginCheck must have
 * been called by then, or nobody comes. Walkers leave the list through remove when they are
 * released.
 */
#include "hero/HeroRoadManager.h"

#include <algorithm>
#include <set>

#include "core/UserData.h"
#include "core/chance.h"
#include "core/tables/hero.h"
#include "engine/hotfix.h"
#include "engine/scene.h"
#include "hero/HeroManagerPlus.h"
#include "hero/HeroMovingManager.h"
#include "main/MainButtonUi.h"
#include "map/URoadManager.h"

MEMBERS(HeroRoadManager, Component, instance, baseInitTime, blankInitTime, maxNum, cancheck, pb, heros,
        roadTils, beginCheck, gather, init, initHero, remove, clear, toCheckNewInit)

using Tarn::URoadManager;
using Tarn::UTileRoad;

Ref<HeroRoadManager> HeroRoadManager::instance;

namespace {

// Heroes of one model look the same, so one of them is enough.
std::set<int> townsfolk() {
  std::set<int> models;
  for (const auto& [model, owned] : HeroManagerPlus::heroModels)
    if (HeroStarJsonData::star(model, 1)) models.insert(model);
  return models;
}

}  // namespace

void HeroRoadManager::created() {
  instance = this;
}

void HeroRoadManager::beginCheck() {
  HOTFIX(this);
  cancheck = true;
}

void HeroRoadManager::gather() {
  HOTFIX(this);
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (Tarn::UserData::IsVisitor || !main || main->covers()) return;
  const std::set<int> models = townsfolk();
  // release calls remove, which erases from heros, so the loop runs over a copy.
  for (const Ref<HeroMovingManager>& walker : std::vector(heros))
    if (!models.contains(walker->model)) walker->release();
  // init only starts a timer and heros doesn't grow here, so count goes up by itself: with maxNum
  // 12, five models and two walkers, three timers start.
  for (int count = int(heros.size()); count < std::min(maxNum, int(models.size())); ++count) init();
}

void HeroRoadManager::init() {
  HOTFIX(this);
  toCheckNewInit();
}

Routine HeroRoadManager::toCheckNewInit() {
  HOTFIX_ROUTINE(this);
  co_await seconds(baseInitTime + chance(0.f, blankInitTime));
  initHero();
}

// --- One hero more ---

int HeroRoadManager::nextHero() const {
  // Checked again when a timer ends, since several can run at once. The result 0 stands for
  // nobody.
  if (int(heros.size()) >= maxNum) return 0;
  std::set<int> models = townsfolk();
  for (const Ref<HeroMovingManager>& walker : heros) models.erase(walker->model);
  // A set has no access by index, so an iterator walks there: with models 3, 5 and 8, a draw of 1
  // gives 5.
  return models.empty() ? 0 : *std::next(models.begin(), chance(0, int(models.size()) - 1));
}

// Roads that the player has taken away since are left out.
Ref<UTileRoad> HeroRoadManager::anyRoad() {
  std::erase(roadTils, nullptr);
  if (roadTils.empty())
    std::ranges::copy_if(URoadManager::Instance()->RoadTileMatrix(), std::back_inserter(roadTils),
                         [](const Ref<UTileRoad>& tile) { return bool(tile); });
  return roadTils.empty() ? nullptr : roadTils[chance<size_t>(0, roadTils.size() - 1)];
}

void HeroRoadManager::initHero() {
  HOTFIX(this);
  if (!cancheck) return;
  const int hero = nextHero();
  const Ref<UTileRoad> start = hero ? anyRoad() : nullptr;
  if (!start) return;
  if (!road) road = Scene::find("Road");
  SceneObject& made = copy(*pb, &*road);
  made.name = "hero";
  HeroMovingManager& walker = *made.get<HeroMovingManager>();
  // Listed before init, which may release the walker at once if its tile is no road; remove has to
  // find it then.
  heros.push_back(walker);
  walker.show(hero);
  walker.init(start);
}

void HeroRoadManager::remove(Ref<HeroMovingManager> walker) {
  HOTFIX(this, walker);
  std::erase(heros, walker);
}

void HeroRoadManager::clear() {
  HOTFIX(this);
  cancheck = false;
  // Timers end before the walkers go, so that none brings a hero into the emptied town.
  stopRoutines();
  roadTils.clear();
  for (const Ref<HeroMovingManager>& walker : std::vector(heros)) walker->release();
}
