#include "task/Achievement.h"

#include "core/AssetsManager.h"
#include "core/UserData.h"
#include "core/parse.h"
#include "core/tables/item.h"
#include "core/tables/task.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "game/Item.pb.h"
#include "map/CameraManager.h"
#include "market/InventoryManager.h"
#include "ui/MainButtonUi.h"
#include "ui/MainMenuManager.h"
#include "ui/ToastManager.h"

MEMBERS(Achievement, Component, achType, text, rewards, reward, show, onClose, checkButton)

void Achievement::show(int type, std::string Tip, std::shared_ptr<const ItemShowRes> itemChangeRes) {
  HOTFIX(this, type, Tip, itemChangeRes);
  object().setActive(true);
  achType = type;
  text->setText(type == LevelUp ? str("您已升级到", Tip, "级") : type == Expand ? "小镇扩大了" : Tip);
  for (const Ref<SceneObject>& old : rewards->children())
    if (old != reward) old->destroy();
  if (!itemChangeRes) return;
  for (const ItemInfo& item : itemChangeRes->items()) showReward(item);
}

void Achievement::showReward(const ItemInfo& item) {
  const auto row = ItemJsonData::getItemData(item.itemid());
  if (!row) return;
  SceneObject& cell = copy(*reward, &*rewards);
  cell.find("icon")->get<Image>()->sprite = AssetsManager::LoadItemIcon(row->id);
  cell.find("count")->get<Text>()->setText("x" + digits(item.num()));
  cell.find("name")->get<Text>()->setText(row->F_name);
  cell.setActive(true);
}

void Achievement::onClose() {
  HOTFIX(this);
  object().setActive(false);
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = false;
  InventoryManager::showPutOff();
  if (object().active()) return;  // there is more to celebrate
  Tarn::UserData::isLevelUp = false;
  if (MainButtonUi::_instance) MainButtonUi::_instance->checkCloseGuide(false);
  checkButton();
}

void Achievement::checkButton() {
  HOTFIX();
  const auto unlocked = UnlockJsonData::dataLevelDic.get(Tarn::UserData::level);
  if (!unlocked || !ToastManager::Instance) return;
  for (const int function : std::vector(*unlocked)) {
    const auto waiting = MainMenuManager::unlockIDLevelDic.get(function);
    if (!waiting || !*waiting || !(*waiting)->parent()->active()) continue;
    const Ref<SceneObject> button = *waiting;
    const SceneObject* picture = button->findDeep("icon");
    const Image* image = picture ? picture->get<Image>() : nullptr;
    ToastManager::Instance->createGetItemTipFromUPDateLevel(image ? image->sprite : Sprite{}, button,
                                                            function, nullptr);
  }
}
