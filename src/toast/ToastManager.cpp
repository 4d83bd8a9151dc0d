#include "toast/ToastManager.h"

#include "core/AssetsManager.h"
#include "core/MusicManager.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "game/Item.pb.h"
#include "inventory/InventoryTip.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "net/messageValue.h"
#include "task/Achievement.h"
#include "ui/loadingwait.h"

MEMBERS(ToastManager, Component, Instance, ToastPrefab, Parent, ownMessageBox, reconnecttip, loadingtip,
        achievement, jewelNode, GoldNode, DWCoinNode, ExpNode, inventoryTip, getTipCellPrefab,
        getTipMsgCellPrefab, unlockPrefab, textTipPrefab, GetInstance, CreatToast, ToastMove, showMsgBox,
        showOwnMsgBox, showAchievement, updateNetState, Clear, DestoryOthers, addBlankOffToast,
        removeBlankOffToast, clearBlankOff, offBlankOffCheck, checkBlankOffUI,
        (createGetItem, void(Ref<SceneObject>, int, int), void(Vec3, int, int, float),
         void(Vec3, int, int, Ref<SceneObject>, float)),
        createGetItemTipFormInventory, createGetItemTipFormRecommendTask, createGetItemTipFromUPDateLevel,
        checkInventoryTipShow, checkGetOver, createTextTip, messageBox, connectoutflag, connectcdtime, getNum,
        tipMsgNum, textTipCDTime)

Ref<ToastManager> ToastManager::Instance;

namespace {

// None without its template; the next call tries again.
template <class T>
Ref<T> make(const std::string& name, SceneObject& parent) {
  const SceneObject* prefab = AssetsManager::LoadPrefab("Prefab/UI/Toast/" + name + ".prefab");
  return prefab ? copy(*prefab, &parent).get<T>() : nullptr;
}

}  // namespace

void ToastManager::created() {
  Instance = this;
}

Ref<ToastManager> ToastManager::GetInstance() {
  HOTFIX_VALUE();
  return Instance;
}

void ToastManager::tip(const std::string& text, bool sound) {
  if (Instance) Instance->CreatToast(text, nullptr, 0, sound);
}

void ToastManager::tip(int id, bool sound) {
  if (const auto row = TipJsonData::getItemData(id)) tip(row->F_des, sound);
}

void ToastManager::frame(float seconds) {
  lines.Timer += seconds;
  if (connectcdtime > 0) connectcdtime -= seconds;
  if (textTipCDTime > 0) textTipCDTime -= seconds;
}

void ToastManager::CreatToast(std::string str, Action action, int msgid, bool playSound) {
  HOTFIX(this, str, action, msgid, playSound);
  if (lines.show(*ToastPrefab, *Parent, str, std::move(action), msgid) && playSound)
    MusicManager::play(Sound::toast);
}

void ToastManager::ToastMove(float speed) {
  HOTFIX(this, speed);
  lines.ToastMove(speed);
}

void ToastManager::showMsgBox(int type, std::string title, std::string content, Action callback,
                              Action cancel, std::string confirmtip, bool fromCharge) {
  HOTFIX(this, type, title, content, callback, cancel, confirmtip, fromCharge);
  const auto main = MainButtonUi::_instance;
  if (!messageBox) messageBox = make<MessageBox>("MessageBox", main ? *main->tipsGroup : object());
  if (messageBox)
    messageBox->show(type, title, content, std::move(callback), std::move(cancel), confirmtip, fromCharge);
}

void ToastManager::showOwnMsgBox(int type, std::string title, std::string content, Action callback,
                                 Action cancel, std::string confirmtip) {
  HOTFIX(this, type, title, content, callback, cancel, confirmtip);
  ownMessageBox->show(type, title, content, std::move(callback), std::move(cancel), confirmtip);
}

void ToastManager::showAchievement(int type, std::string Sprite, std::string Tip,
                                   Shared<const ItemShowRes> itemChangeRes) {
  HOTFIX(this, type, Sprite, Tip, itemChangeRes);
  const auto main = MainButtonUi::_instance;
  if (!achievement) achievement = make<Achievement>("achievement", main ? *main->AchievementGroup : object());
  if (achievement) achievement->show(type, Tip, itemChangeRes);
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = true;
}

// --- The lost connection ---

void ToastManager::updateNetState(bool connected, bool outtime) {
  HOTFIX(this, connected, outtime);
  if (!reconnecttip) return;
  if (!connected) {
    connectoutflag = true;
    connectcdtime = 1;
    if (!outtime && !reconnecttip->active() && loadingtip) loadingtip->showTip("网络中断，重新连接中......");
    reconnecttip->setActive(!outtime);
  } else if (reconnecttip->active() && connectcdtime <= 0 && connectoutflag) {
    reconnecttip->setActive(false);
    connectoutflag = false;
  }
}

void ToastManager::Clear() {
  HOTFIX(this);
  offBlankOffCheck();
  clearBlankOff();
  Instance = nullptr;
  DestoryOthers();
}

void ToastManager::DestoryOthers() {
  HOTFIX(this);
  Parent->destroyChildren();
  lines.ToastList.clear();
  getNum = 0;
  if (inventoryTip) inventoryTip->object().setActive(false);
}
