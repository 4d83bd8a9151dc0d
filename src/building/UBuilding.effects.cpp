// What is seen of a building beside its picture: effects, the outline of the chosen one, what covers what.
#include "building/UBuilding.h"

#include "building/UBuildingManager.h"
#include "building/UbuildingSpineManager.h"
#include "building/objtext.h"
#include "core/AssetsManager.h"
#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/particles.h"
#include "engine/tween.h"
#include "net/NetManager.h"
#include "production/PlantManager.h"
#include "task/Guide.h"

namespace {

// Shared by the wait in CloseEffects and by the burst and the ghost in fadeAway, so that the two
// of them end together.
constexpr float lasting = 3;  // seconds

// The effects are children in the order of EffectState without None: Down is child 0 and End is
// child 3. None would ask for child -1, so callers must rule it out first.
SceneObject& effectOf(SceneObject& all, EffectState state) {
  return all.child(int(state) - 1);
}

// The height is halved as an integer: a building of 2 by 3 cells gives (2, 1), not (2, 1.5).
Vec3 inFront(const UBuilding& building) {
  return {float(building.width), float(building.height / 2)};
}

// Some are made for the size of the building; they come when they are needed first.
bool fill(SceneObject& effect, const UBuilding& building, const std::string& name) {
  // A child means that an earlier call has filled it, so the asset is loaded and copied once. If
  // it can't be loaded, the answer is false and the caller keeps the effect hidden.
  if (effect.childCount()) return true;
  OrlDebug::Log(str("Down", building.width, "===========", building.height));
  const SceneObject* made = AssetsManager::LoadBuildingDownEffect(name);
  if (made) copy(*made, &effect);
  return made;
}

void setOrder(const SceneObject& object, int order) {
  if (WorldVisual* seen = object.get<WorldVisual>()) seen->sortingOrder = order;
}

// Around the figure, where there is one.
void outline(const UBuilding& building, Tint tint) {
  building.picture().tint = tint;
  const UbuildingSpineManager* figure = building.figure();
  if (figure && figure->skeletonAnimation) figure->skeletonAnimation->tint = tint;
}

}  // namespace

void UBuilding::ShowEffects(EffectState state, bool active) {
  HOTFIX(this, state, active);
  effectState = state;
  // With no node there is nothing to hide, so None doesn't cause a copy of the prefab.
  if (!effectStateNode && state == EffectState::None) return;
  if (!effectStateNode) effectStateNode = copy(*effectStatePrefab, &object());
  // Down leaves the other effects as they are; every other state first hides them all, Down among
  // them.
  if (state != EffectState::Down)
    for (const auto& other : effectStateNode->children()) other->setActive(false);
  if (state == EffectState::None) return;

  SceneObject& effect = effectOf(*effectStateNode, state);
  if (state == EffectState::Down) {
    // It is loaded only when it is to be shown. A building of 2 by 3 asks for
    // building_fx_2X3_Down, with a capital X, while the name for Ready takes a small one.
    active = active && fill(effect, *this, str("building_fx_", width, "X", height, "_Down"));
    // The animation and the figure play even if active is false or the effect couldn't be loaded.
    animate(AnimationType::Down);
    if (spineObj) figure()->BuilingDown();
  } else if (state == EffectState::Ready) {
    active = active && fill(effect, *this, str("dikuai_weizhi_", width, "x", height));
    // This is set on each call, not just when the effect is filled, because the building's picture
    // may have changed since.
    if (const SceneObject* shape = effect.findDeep("shape"))
      shape->get<SpriteRenderer>()->sprite = picture().sprite;
  } else {
    effect.setPosition(inFront(*this));
  }
  effect.setActive(active);
  if (!active) return;
  Particles::playAll(effect);
  // Down and End hide themselves after a while. Doing and Ready stay until a later call hides
  // them.
  if (state == EffectState::Down || state == EffectState::End) CloseEffects(effect, true, nullptr);
}

// At once, or when it has been seen for a while.
void UBuilding::CloseEffects(Ref<SceneObject> effect, bool needDelay, std::function<void()> callback) {
  HOTFIX(this, effect, needDelay, callback);
  if (!effect) return;
  // A close that still waits from an earlier call would otherwise hide an effect that has just
  // been started anew.
  Tween::stopBy(effect);
  // Both are captured by value, since with a delay this runs after the method has returned.
  const auto close = [effect, callback] {
    effect->setActive(false);
    if (callback) callback();
  };
  if (needDelay)
    Sequence(effect).wait(lasting).call(close);
  else
    close();
}

// A plot that the player has opened goes with a burst, and its picture fades.
void UBuilding::fadeAway() {
  // The burst and the ghost become children of the town, not of the building, so they can outlast
  // its object.
  SceneObject& town = *object().parent();
  if (!isPlot() || !isUnlock || state != Removed || !town.activeInScene()) return;
  // It is copied from the prefab, because effectStateNode exists only once ShowEffects has needed
  // it.
  SceneObject& burst = copy(effectOf(*effectStatePrefab, EffectState::End), &town);
  burst.setPosition(object().position() + inFront(*this));
  burst.setActive(true);
  burst.destroyAfter(lasting);

  SceneObject& ghost = town.addChild(object().name);
  ghost.setPosition(object().position());
  SpriteRenderer& fading = ghost.add<SpriteRenderer>();
  fading.sprite = picture().sprite;
  fading.color = picture().color;
  fading.sortingLayer = picture().sortingLayer;
  fading.sortingOrder = picture().sortingOrder;
  // The colour runs to white with no opacity in the same 3 seconds after which the ghost is
  // destroyed.
  Tween::color(fading, {1, 1, 1, 0}, lasting);
  ghost.destroyAfter(lasting);
}

// The type is kept in aniType even when there is no buildAnimation to play it.
void UBuilding::animate(AnimationType type) {
  aniType = type;
  if (buildAnimation) buildAnimation->PlayAnimation(type);
}

void UBuilding::UpEnd() {
  HOTFIX(this);
  buildAnimation->UpEnd();
}

// One building at a time stands out. Its label says how long its work or its crop still takes.
void UBuilding::setSelectState(bool selected) {
  HOTFIX(this, selected);
  // The list is emptied before the loop, and this happens for selected = false too: a call on one
  // building clears the outline of whichever had it.
  for (const Ref<UBuilding>& outlined : std::exchange(UBuildingManager::listOutlineBuilding, {}))
    if (outlined) outline(*outlined, Tint::Plain);
  if (timerText) {
    const bool over = state == Working && Net::Connection::now() >= endTime;
    const bool grows = isField() && isGrowed && crop && !crop->canHarvest;
    // The label of finished work shows without selection. Otherwise it takes a selected building
    // that is not idle, or a field whose crop isn't ripe.
    if (over || (selected && (state != Idle || grows)))
      timerText->show();
    else
      timerText->hide();
    if (selected && state == Idle && grows) {
      crop->growingVoid();
      if (!Guide::pointsAt(object())) timerText->object().setTag("Untagged");
    }
  }
  // Deselecting ends here, so currentBuilding goes on naming the last one selected.
  if (!selected) return;
  outline(*this, Tint::Outline);
  UBuildingManager::listOutlineBuilding.push_back(this);
  UBuildingManager::currentBuilding = object();
}

void UBuilding::setSortOrder(bool isEdit) {
  HOTFIX(this, isEdit);
  const bool flat = isField() || buildingType == BuildingType::guidao;
  // Editing comes first: a field that is moved gets 3, not 1.
  const int order = isEdit ? 3 : flat ? 1 : 2;
  picture().sortingOrder = order;
  if (spineObj)  // who walks on a field is as high as the houses
    for (WorldVisual* part : spineObj->inChildren<WorldVisual>(true)) part->sortingOrder = std::max(order, 2);
  // This has to follow the loop, which raises the parts to at least 2. On a field at rest the
  // first child goes back to 1 while the others stay at 2.
  if (spineObj) setOrder(spineObj->child(0), order);
  // Above the picture come the signs, then what the bubble holds, then the arrow: for a house at 2
  // they get 3, 4 and 5.
  for (const auto& sign : {InventoryUp, ShopFlush, producttip}) setOrder(*sign, order + 1);
  for (const auto& place : producttip->children())
    if (place->childCount()) setOrder(place->child(0), order + 2);
  setOrder(*editarrow, order + 3);
  if (crop) crop->updateSortOrder(order + 1);
}
