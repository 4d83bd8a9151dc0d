#include "toast/ToastMsgManager.h"

#include "engine/hotfix.h"

MEMBERS(ToastMsgManager, Component, instance, toast, ownMessageBox, GetInstance, CreateToast, ToastMove,
        showMsgBox)

Ref<ToastMsgManager> ToastMsgManager::instance;

void ToastMsgManager::created() {
  instance = this;
}

Ref<ToastMsgManager> ToastMsgManager::GetInstance() {
  HOTFIX_VALUE();
  return instance;
}

void ToastMsgManager::frame(float seconds) {
  lines.Timer += seconds;
}

void ToastMsgManager::CreateToast(std::string str, Action action, int msgid, bool playSound) {
  HOTFIX(this, str, action, msgid, playSound);
  lines.show(*toast, object(), str, std::move(action), msgid);
}

void ToastMsgManager::ToastMove(float speed) {
  HOTFIX(this, speed);
  lines.ToastMove(speed);
}

void ToastMsgManager::showMsgBox(int type, std::string title, std::string content, Action callback,
                                 Action cancel, std::string confirmtip) {
  HOTFIX(this, type, title, content, callback, cancel, confirmtip);
  ownMessageBox->show(type, title, content, std::move(callback), std::move(cancel), confirmtip);
}
