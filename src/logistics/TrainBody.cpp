/*
 * Shows one carriage at the platform and turns presses on it into requests to Train::instance.
 * initData comes first: it ends whatever still moves, stores the item and decides whether the
 * carriage stands open. After that OpenDoor, CloseDoor and CreateItem animate it, and full follows
 * the door. The request state in asked blocks presses while an answer is due. fetch hides the
 * goods before that answer, and frame brings them back if they are still there afterwards.
 */
#include "logistics/TrainBody.h"

#include "building/UBuildingManager.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/chance.h"
#include "core/ids.h"
#include "core/utils.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "engine/text.h"
#include "game/Exchange.pb.h"
#include "inventory/InventoryManager.h"
#include "inventory/TextMsgManager.h"
#include "logistics/Train.h"
#include "net/messageValue.h"
#include "toast/ToastManager.h"
#include "ui/PoolMgr.h"
#include "ui/WindowManager.h"

MEMBERS(TrainBody, Fillable, state, itemnum, initData, shutDoor, OpenDoor, CloseDoor, CreateItem, showGoods,
        fetch, showGetItem, onClickItem, requestExchangeItem, release, ClearFx, getItemPosition, getTrainId,
        getTrainState, getIndex, GetBodyType, isFull, getItem, SetItemInteract, door, itemNode, itemIcon,
        bodyImg, btn_item, itemNum, hight, time, baseBoardSprite, textMsg, bodytype, trainId, index, itemId,
        full, item)

using Tarn::CommonVariable;

void TrainBody::created() {
  textMsg = btn_item->get<TextMsgManager>();
}

// --- Laying out ---

void TrainBody::initData(int bodytype, Shared<const TrainItem> itemData, int state, int trainId, int index,
                         bool isUpdate) {
  HOTFIX(this, bodytype, itemData, state, trainId, index, isUpdate);
  // Goods in the air and door movements belong to the old layout, so they end before any field
  // changes.
  release();
  item = itemData;
  itemId = item->itemid();
  full = item->isfull();
  this->bodytype = bodytype;
  this->state = state;
  this->trainId = trainId;
  this->index = index;
  fetching = false;
  // bodytype must be 0 to 2: it also picks the door's place from DOOR_POS, which has three entries
  // and no range check.
  bodyImg->sprite = baseBoardSprite.at(size_t(bodytype));
  bodyImg->setNaturalSize();

  const Ref<UBuilding>* station = UBuildingManager::buildingforTypeDic.get(BuildingType::gaotie);
  if (station && textMsg) textMsg->Init(itemId, item->num(), *station, 0, WindowType::SkipUI);

  // Open means there is work left. While loading, that is a carriage not yet full; in the other
  // states it is one that is still full. A full carriage is thus shut while loading and open while
  // unloading.
  const bool open = full != (state == TrainState::Loading);
  if (open) {
    itemIcon->sprite = AssetsManager::LoadItemIcon(itemId);
    itemNum->setText(str(item->num()));
    showGoods(true);
    itemNode->setPosition(closedDoor() + ITEM_OFFSET);
    SetItemInteract(true);
    showStock();
  }
  // An update leaves the door and itemNode as they are, so that OpenDoor or CloseDoor can still
  // show the change as a movement.
  if (isUpdate) return;
  SetItemInteract(open);
  itemNode->setActive(open);
  // For a Head the closed door is at (80, -6) and the open one at (80 - 106, -6 + 4) = (-26, -2).
  door->setPosition(open ? closedDoor() + DOOR_OFFSET : closedDoor());
  door->child(0).setActive(!open);
}

// Goods that the player has fetched are back when the server doesn't say that they are his.
void TrainBody::frame(float) {
  showStock();
  if (!fetching || asked.waits()) return;
  fetching = false;
  // initData has cleared fetching if a new layout came, and CloseDoor may have set full to false.
  // If full still holds here, the goods were not taken.
  if (full) showGoods(true);
}

// An order turns white as soon as the store covers it.
void TrainBody::showStock() {
  if (!item) return;
  // An order of 20 with 15 in the store is red; with 20 it is white. Outside Loading the number is
  // white whatever the store holds.
  const bool lacks = state == TrainState::Loading && InventoryManager::inquireAmount(itemId) < item->num();
  itemNum->color =
      utils::getColorFromString(lacks ? CommonVariable::fontcolor_red : CommonVariable::fontcolor_white);
  itemNum->outline = utils::getColorFromString(lacks ? CommonVariable::fontcolor_darkbrown
                                                     : CommonVariable::fontcolor_lightbrown);
}

bool TrainBody::pressable() const {
  return btn_item->interactable && !asked.waits();
}

void TrainBody::SetItemInteract(bool interactable) {
  HOTFIX(this, interactable);
  btn_item->interactable = interactable;
}

// --- The door ---

void TrainBody::shutDoor() {
  door->setPosition(closedDoor());
  door->child(0).setActive(false);
}

// full changes at once, but the button works only when the door has come to rest; the callback
// runs after that. The door starts from wherever it stands.
void TrainBody::OpenDoor(bool isfull, Action callback) {
  HOTFIX(this, isfull, callback);
  full = isfull;
  itemNode->setActive(true);
  SetItemInteract(false);
  Tween::move(door, closedDoor() + DOOR_OFFSET, 1).then(mine([=, this] {
    SetItemInteract(true);
    if (callback) callback();
  }));
}

void TrainBody::CloseDoor(bool isfull, Action callback) {
  HOTFIX(this, isfull, callback);
  constexpr float marks = 0.35f;
  full = isfull;
  SetItemInteract(false);
  // The door is put to its open place first, so it covers the whole way even if it stood
  // elsewhere.
  door->setPosition(closedDoor() + DOOR_OFFSET);
  Tween::move(door, closedDoor(), 1).then(mine([=, this] {
    // The goods stay visible until the door covers them. Only then does the mark grow from half
    // size, and the callback waits for that too.
    itemNode->setActive(false);
    SceneObject& mark = door->child(0);
    mark.setScale(0.5f);
    mark.setActive(true);
    Tween::scale(mark, 1, marks).ease(Ease::Linear).then(mine([=] {
      if (callback) callback();
    }));
  }));
}

// --- The goods ---

void TrainBody::CreateItem(float delay, Action callback) {
  // Takes a copy of the icon from the pool and drops it onto the icon after the delay. Until then
  // it is in place but transparent. Sprite, colour, scale and position are all set anew, because a
  // pooled object keeps what its last use left.
  HOTFIX(this, delay, callback);
  constexpr float aside = 50;
  SceneObject& icon = itemIcon->object();
  SceneObject& good = PoolMgr::GetInstance().GetObj(icon);
  Image& picture = *good.get<Image>();
  picture.sprite = itemIcon->sprite;
  picture.color = {1, 1, 1, 0};
  good.setParent(*itemNode, Keep::Local);
  good.setScale(icon.scale());
  good.setPosition(icon.position() + Vec3{chance(-aside, aside), hight, 0});
  itemsobj.push_back(good);
  Sequence(good)
      .wait(delay)
      .call(mine([this, &picture] {
        // Counts goods that take off, not those that land. Nothing here raises itemnum, so the
        // caller has to set it beforehand.
        --itemnum;
        picture.color = {1, 1, 1, 1};
      }))
      .append(Tween::move(good, icon.position(), time))
      .call(mine([=, this, good = Ref<SceneObject>(good)] {
        // Leaves the list before it goes back to the pool; otherwise release would hand the same
        // object in twice.
        std::erase(itemsobj, good);
        PoolMgr::GetInstance().PushObj(good->name, good);
        if (callback) callback();
      }));
}

void TrainBody::showGoods(bool on) {
  itemIcon->object().setActive(on);
  itemNum->object().setActive(on);
}

void TrainBody::showGetItem() {
  HOTFIX(this);
  constexpr float size = 1.2f;
  if (ToastManager::Instance)
    ToastManager::Instance->createGetItem(itemNode->worldPosition(), itemId, item->num(),
                                          size * btn_item->object().scale().x);
}

void TrainBody::release() {
  HOTFIX(this);
  for (const Ref<SceneObject>& good : std::exchange(itemsobj, {})) {
    if (!good) continue;
    Tween::stopBy(good);
    Tween::stop(good);
    PoolMgr::GetInstance().PushObj(good->name, good);
  }
  itemnum = 0;
  // The parent's movement ends as well, which affects everything else that hangs on it.
  if (object().parent()) Tween::stop(*object().parent());
  Tween::stop(door);
  Tween::stop(door->child(0));
  // A stopped CloseDoor can leave the mark between half and full size.
  door->child(0).setScale(1);
}

// Destroys every child of itemNode after the first three, so those must stay in front. Goods from
// CreateItem are children of itemNode too while they are in the air.
void TrainBody::ClearFx() {
  HOTFIX(this);
  constexpr int own = 3;  // the icon, the number and the button
  while (itemNode->childCount() > own) itemNode->child(own).destroy();
}

// --- What the player does ---

void TrainBody::onClickItem() {
  HOTFIX(this);
  // Only loading needs the tip; unloading goes through fetch.
  if (state == TrainState::Loading && pressable() && Train::instance)
    Train::instance->showFillTip(trainId, index, this);
}

bool TrainBody::requestExchangeItem() {
  HOTFIX_VALUE(this);
  return Train::instance && Train::instance->requestExchangeItem(trainId, index, this, 0);
}

// A refused request changes nothing. Otherwise the goods disappear at once, and fetching tells
// frame to check on them when the wait is over.
void TrainBody::fetch() {
  if (!requestExchangeItem()) return;
  if (textMsg) textMsg->OnPointerUp({});  // the finger doesn't ask what they are
  showGetItem();
  showGoods(false);
  fetching = true;
}

// A carriage holds one kind of goods, so the index is not used. Before initData the slot is empty.
Fillable::Slot TrainBody::slot(int) {
  if (!item) return {};
  Slot slot{.order = trainId, .itemId = itemId, .num = item->num(), .isFull = full};
  // Should several rewards be experience, the last one counts.
  for (const Item& reward : item->reward())
    if (reward.itemid() == ItemId::experience) slot.experience = int(reward.num());
  return slot;
}

Vec3 TrainBody::getItemPosition(int index) {
  HOTFIX_VALUE(this, index);
  // The tip opens below the first line, and above the others.
  const SceneObject& place = btn_item->object();
  const float edge = place.size().y / 2;
  return {place.toWorld()(Vec2{0, trainId == 1 ? -edge : edge}), place.worldPosition().z};
}

// The tip closes whether or not the request was accepted.
void TrainBody::fill(int index, int repayOption) {
  if (!Train::instance) return;
  Train::instance->requestExchangeItem(trainId, index, this, repayOption);
  Train::instance->closeFillTip();
}

// --- What it is ---

int TrainBody::getTrainId() const {
  HOTFIX_VALUE(this);
  return trainId;
}

int TrainBody::getTrainState() const {
  HOTFIX_VALUE(this);
  return state;
}

int TrainBody::getIndex() const {
  HOTFIX_VALUE(this);
  return index;
}

int TrainBody::GetBodyType() const {
  HOTFIX_VALUE(this);
  return bodytype;
}

// May differ from isfull() of the item: OpenDoor and CloseDoor change full but leave the item
// alone.
bool TrainBody::isFull() const {
  HOTFIX_VALUE(this);
  return full;
}

Shared<const TrainItem> TrainBody::getItem() const {
  HOTFIX_VALUE(this);
  return item;
}
