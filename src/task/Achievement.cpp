/*
 * Shows the pop-ups for finished tasks, a new level and new land, and leads on to what waits
 * behind them. Closing one calls celebrateNext, which hands over a waiting tip and put-off items
 * and goes on to allCelebrated when no pop-up is open. That brings the guide back and, after a new
 * level, has the areas checked before the new buttons are presented.
 */
#include "task/Achievement.h"

#include "building/UBuildingManager.h"
#include "core/UserData.h"
#include "core/tables/task.h"
#include "engine/group.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "main/MainSideMenu.h"
#include "map/CameraManager.h"
#include "net/messageValue.h"
#include "task/AchieveTask.h"
#include "task/Guide.h"
#include "task/TipManager.h"
#include "task/UpLevel.h"
#include "toast/ToastManager.h"

MEMBERS(Achievement, Component, instance, achType, panel, show, onClose, celebrateNext,
        (checkButton, void(), void(Ref<SceneObject>)))

Ref<Achievement> Achievement::instance;

namespace {

Sprite pictureOf(const SceneObject& button) {
  const SceneObject* icon = button.findDeep("icon");
  const Image* image = icon ? icon->get<Image>() : nullptr;
  return image ? image->sprite : Sprite{};
}

// A pop-up that celebrates or rewards is open.
bool celebrates() {
  const Ref<Achievement> celebration = Achievement::instance;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  return (celebration && celebration->object().active()) ||
         (main && main->BonusTip && main->BonusTip->active());
}

}  // namespace

void Achievement::created() {
  instance = this;
}

// A step that begins meanwhile waits behind it.
void Achievement::frame(float) {
  if (Guide::instance) Guide::instance->hide();
}

void Achievement::show(int type, std::string Tip, Shared<const ItemShowRes> itemChangeRes) {
  HOTFIX(this, type, Tip, itemChangeRes);
  if (CameraManager::instance) CameraManager::instance->IsPanning = false;
  // A panel left from an earlier call would otherwise stand beside the new one.
  for (const Ref<SceneObject>& one : panel) one->setActive(false);
  object().setActive(true);
  meansAnew(object());  // whoever taps on means the one before
  achType = type;
  switch (type) {
    case AchieveTask:
    case DailyTask:
      // The type is also the index into panel, so the list must keep the order of the enumerators.
      // The leading :: names the class, which the enumerator of the same name hides.
      return panel.at(size_t(type))->get<::AchieveTask>()->Show(Tip);
    case LevelUp:
      return panel.at(LevelUp)->get<UpLevel>()->Show(Tip, itemChangeRes);
    case Expand:
      return panel.at(Expand)->get<UpMessage>()->Show();
  }
}

void Achievement::onClose() {
  HOTFIX(this);
  object().setActive(false);
  celebrateNext();
}

void Achievement::celebrateNext() {
  HOTFIX();
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  // The tip is taken out before its handler runs, so it is handled once, and one that is stored
  // meanwhile is kept for the next call.
  if (const auto tip = std::exchange(TipManager::TipRes, nullptr)) TipManager::handler(*tip);
  if (!celebrates()) InventoryManager::showPutOff();
  // Asked anew after each step, since the tip or the put-off items may have opened a pop-up. Then
  // the rest waits until celebrateNext is called again.
  if (!celebrates()) allCelebrated();
}

void Achievement::allCelebrated() {
  const auto goOn = [] {
    // Set once more because this can run later than celebrateNext, as part of the callback for the
    // area check.
    if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
    if (MainButtonUi::_instance) MainButtonUi::_instance->checkCloseGuide(false);
    if (Guide::instance) Guide::instance->reshow();
  };
  // Reading the flag also clears it, so one new level leads to one check of areas and buttons.
  if (!std::exchange(Tarn::UserData::isLevelUp, false)) return goOn();
  const auto unlocked = [goOn] {
    goOn();
    checkButton();
  };
  const Ref<UBuildingManager> town = UBuildingManager::Instance();
  town ? town->checkAreaUnlock(unlocked) : unlocked();
}

// --- New buttons ---

void Achievement::checkButton() {
  HOTFIX();
  using MODEL_ID = MainMenuManager::MODEL_ID;
  const auto unlocked = UnlockJsonData::dataLevelDic.get(Tarn::UserData::level);
  const Ref<ToastManager> toasts = ToastManager::Instance;
  // Visitors have no menu: they hear of it when they come home.
  if (!unlocked || !toasts || celebrates() || Tarn::UserData::IsVisitor) return;
  // Walks a copy, so a change to the table's list during the calls below can't upset the loop.
  for (const int function : std::vector(*unlocked)) {
    const auto waiting = MainMenuManager::unlockIDLevelDic.get(function);
    if (!waiting || !*waiting || !(*waiting)->parent()->active()) continue;
    const Ref<SceneObject> button = *waiting;
    const bool inSideMenu =
        MainSideMenu::instance && (function == MODEL_ID::taskInitial || function == MODEL_ID::Activity);
    // For a button inside the side menu the toast gets the menu's icon as its target, but still
    // the button's own picture.
    toasts->createGetItemTipFromUPDateLevel(
        pictureOf(*button), inSideMenu ? MainSideMenu::instance->icon : button, function, nullptr);
  }
}

void Achievement::checkButton(Ref<SceneObject> button) {
  HOTFIX(button);
  if (!ToastManager::Instance) return;
  Group& group = button->need<Group>();
  // The button is active from here on, but unseen and without effect until the toast's callback
  // destroys the group. The button may be gone by then, so the callback checks it first.
  group.opacity = 0;
  group.interactable = false;
  button->setActive(true);
  ToastManager::Instance->createGetItemTipFromUPDateLevel(pictureOf(*button), button, 0, [button] {
    if (Group* hiding = button ? button->get<Group>() : nullptr) hiding->destroy();
  });
}
