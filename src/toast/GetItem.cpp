/*
 * Puts an item's cell at its starting place, gives it a picture and sends it flying to a goal. The
 * starting methods set position and picture first and then go through SwitchType(), which lets
 * take() choose and aim the flight, lights a trail and starts it. When the flight ends, the
 * caller's callback runs and land() resets the cell for the pool. A gift pack makes two flights on
 * the same cell, and the pool gets it after the second.
 */
#include "toast/GetItem.h"

#include "building/UBuilding.h"
#include "core/chance.h"
#include "core/ids.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/particles.h"
#include "engine/pointer.h"
#include "engine/text.h"
#include "map/CameraManager.h"
#include "toast/GetItemEffect.h"
#include "ui/PoolMgr.h"
#include "ui/itemCell.h"

MEMBERS(GetItem, Component, target, baseNode, Tailing, getItemEffect, liBaoEffect, flights, flyEffect,
        (init, void(Object, int, int, Object, Action), void(Vec3, int, int, Object, float, Action),
         void(int, int, Object, int, float, Action)),
        initUpDateLevel, initRecommendCell, updatePos, SwitchType, Clear)

namespace {

// Pieces that are collected for an event come together with something else and keep clear of it.
constexpr int higherPiece = 201020;
constexpr float clear = 96;

}  // namespace

// Whole thousands are cut, not rounded: 999 gives "x999", 1000 and 1999 both give "x1K". Zero and
// negative numbers give nothing, like 1.
std::string GetItem::countText(int num) {
  return num <= 1 ? "" : num < 1000 ? str("x", num) : str("x", num / 1000, "K");
}

// --- What flies from where ---

void GetItem::init(Object target, int itemId, int num, Object finalTarget, Action callback) {
  HOTFIX(this, target, itemId, num, finalTarget, callback);
  // The parameter hides the field. It has to be stored before updatePos(), which reads the field.
  this->target = target;
  updatePos();
  showItem(*baseNode, itemId, countText(num));
  SwitchType(crops, finalTarget, itemId, std::move(callback), 0, 0.85f);
}

void GetItem::init(Vec3 uiposition, int itemId, int num, Object finalTarget, float scale, Action callback) {
  HOTFIX(this, uiposition, itemId, num, finalTarget, scale, callback);
  // A cell from the pool may still hold the target of its last use; with null, updatePos() leaves
  // the position alone.
  target = nullptr;
  object().setWorldPosition(uiposition);
  showItem(*baseNode, itemId, countText(num));
  SwitchType(item, finalTarget, itemId, std::move(callback), 0, scale);
}

void GetItem::init(int itemId, int num, Object finalTarget, int seed, float Scale, Action callback) {
  HOTFIX(this, itemId, num, finalTarget, seed, Scale, callback);
  constexpr float column = 128;
  // Seeds 1, 2 and 3 stand at 0, 128 and 256, and seed 4 is back at 0. The random part keeps
  // pieces with the same column from covering each other exactly.
  object().setPosition({float(chance(-8, 7)) + float((seed - 1) % 3) * column, float(chance(-16, 15))});
  showItem(*baseNode, itemId, "");
  SwitchType(gold, finalTarget, itemId, std::move(callback), 0, Scale);
}

void GetItem::initUpDateLevel(Vec3 uiposition, Sprite itemIcon, Object finalTarget, float Scale,
                              Action callback) {
  HOTFIX(this, uiposition, itemIcon, finalTarget, Scale, callback);
  constexpr float looked = 0.8f;
  target = nullptr;
  object().setPosition(uiposition);
  showPicture(itemIcon);
  // The picture is already given, so the cloud coin's id serves to choose the trail here.
  later(looked, [=, this] { SwitchType(gold, finalTarget, ItemId::cloudCoin, callback, 0, Scale); });
}

void GetItem::initRecommendCell(Vec3 uiposition, int itemId, int num, Object finalTarget,
                                Object FlyItemSwitchPos, Sprite spr, float Scale, Action callback) {
  HOTFIX(this, uiposition, itemId, num, finalTarget, FlyItemSwitchPos, spr, Scale, callback);
  target = nullptr;
  object().setWorldPosition(uiposition);
  showPicture(spr);
  const auto shine = [this](bool open) {
    if (!liBaoEffect) return;
    liBaoEffect->setActive(true);
    liBaoEffect->child(0).setActive(open);
    liBaoEffect->child(1).setActive(true);
  };
  // The pack flies closed; its first child is switched on when it opens.
  shine(false);
  // The first flight uses take() and Fly() directly. SwitchType() would end it with land(), and
  // the cell would be in the pool before the item came out.
  take(item, FlyItemSwitchPos, Scale);
  Tailing->child(ofGifts).setActive(true);
  flyEffect->Fly(mine([=, this] {
    showItem(*baseNode, itemId, countText(num));
    shine(true);
    // ofGifts isn't 0, so SwitchType() keeps this trail and skips the shift for event pieces.
    SwitchType(item, finalTarget, itemId, callback, ofGifts, Scale);
  }));
}

// Above the middle of a building, else above the object itself.
void GetItem::updatePos() {
  HOTFIX(this);
  const Ref<CameraManager> camera = CameraManager::instance;
  // Without a target or a camera the cell stays where it is.
  if (!target || !camera) return;
  const UBuilding* building = target->get<UBuilding>();
  const Vec3 middle = building ? Vec3{float(building->height), building->center.y} : Vec3{};
  const Vec2 at = Input::placeFor(object(), camera->MainCamera->toScreen(target->worldPosition() + middle));
  constexpr float above = 60;
  object().setWorldPosition({at.x, at.y + above, object().worldPosition().z});
}

void GetItem::showPicture(const Sprite& picture) {
  // Item 0 sets up the cell without an item of its own; the icon is then put in by hand and
  // switched on, so this call has to come first.
  showItem(*baseNode, 0, "");
  SceneObject& icon = *baseNode->findDeep("icon");
  icon.get<Image>()->sprite = picture;
  icon.setActive(true);
}

// --- The flight ---

void GetItem::take(int Type, Object goal, float Scale) {
  constexpr float least = 0.6f;                                        // smaller pictures can't be made out
  // With three flights, exp (3) takes the last one, index 2. At least one flight must be set,
  // since at() throws on an empty list.
  flyEffect = flights.at(std::min(size_t(Type), flights.size() - 1));  // some cells have one way only
  PB& way = flyEffect->TurnFly;
  // The start is read from the node, so a new use relies on land() having put it back to zero.
  way.startPosition = baseNode->position();
  way.endPosition = *way.startPosition + Vec3{0, 20};
  way.endScale = Vec3{1, 1, 1} * std::max(Scale, least);
  flyEffect->targetObj = goal;
}

void GetItem::SwitchType(int Type, Object finalTarget, int itemId, Action callback, int index, float Scale) {
  HOTFIX(this, Type, finalTarget, itemId, callback, index, Scale);
  take(Type, finalTarget, Scale);
  // 0 means that the item decides. It is also the value of ofJewels, which a jewel gets by this
  // same choice.
  if (index == 0) {
    index = itemId == ItemId::jewel ? ofJewels : itemId == ItemId::cloudCoin ? ofCloudCoins : ofItems;
    const auto row = ItemJsonData::getItemData(itemId);
    if (row && row->F_type == ItemType::eventPiece) {
      // The higher piece starts and ends its pop 96 up, the other event pieces 96 down, so two
      // that come together are 192 apart.
      const Vec3 aside{0, itemId == higherPiece ? clear : -clear};
      *flyEffect->TurnFly.startPosition += aside;
      *flyEffect->TurnFly.endPosition += aside;
    }
  }
  Tailing->child(index).setActive(true);
  flyEffect->Fly(mine([=, this] {
    // The callback comes before land(), while the cell still belongs to this flight.
    if (callback) guarded(callback);
    land(finalTarget);
  }));
}

void GetItem::land(Object place) {
  // All trails go off, whichever was lit, or the next user of the cell would show two.
  for (const Ref<SceneObject>& trail : Tailing->children()) trail->setActive(false);
  if (liBaoEffect) liBaoEffect->setActive(false);
  baseNode->setPosition({});
  // A goal that is gone or out of view gets no sparks, but the cell still goes back.
  if (place && place->activeInScene()) GetItemEffect::burst(getItemEffect, *place);
  // Comes last: from here on the pool may hand the cell out again.
  PoolMgr::GetInstance().PushObj(object().name, object());
}

void GetItem::Clear() {
  HOTFIX(this);
  object().destroy();
}
