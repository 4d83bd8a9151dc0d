/*
 * Gives the game one access point for short texts and message boxes. created publishes the layer
 * as Instance, through which the static tips reach it; texts go on to lines, questions to
 * ownMessageBox.
 */
#include "ui/ToastManager.h"

#include "core/tables/general.h"
#include "engine/hotfix.h"

MEMBERS(ToastManager, Component, Instance, ToastPrefab, Parent, ownMessageBox, netState, GetInstance,
        CreatToast, ToastMove, showMsgBox, showOwnMsgBox)

Ref<ToastManager> ToastManager::Instance;

void ToastManager::created() {
  Instance = this;
}

Ref<ToastManager> ToastManager::GetInstance() {
  HOTFIX_VALUE();
  return Instance;
}

// Does nothing before a layer exists, so callers needn't check for one.
void ToastManager::tip(const std::string& text) {
  if (Instance) Instance->CreatToast(text, nullptr, 0, true);
}

// An id without a row in the table is passed over silently.
void ToastManager::tip(int id) {
  if (const auto row = TipJsonData::getItemData(id)) tip(row->F_des);
}

void ToastManager::frame(float seconds) {
  // Adds up the seconds of the frames, as the clock of the lines.
  lines.Timer += seconds;
}

void ToastManager::CreatToast(std::string str, Action action, int msgid, bool playSound) {
  HOTFIX(this, str, action, msgid, playSound);
  lines.show(*ToastPrefab, *Parent, str, std::move(action), msgid);
}

void ToastManager::ToastMove(float speed) {
  HOTFIX(this, speed);
  lines.ToastMove(speed);
}

// Uses the same box as showOwnMsgBox, but passes fromCharge on as well.
void ToastManager::showMsgBox(int type, std::string title, std::string content, Action callback,
                              Action cancel, std::string confirmtip, bool fromCharge) {
  HOTFIX(this, type, title, content, callback, cancel, confirmtip, fromCharge);
  ownMessageBox->show(type, title, content, std::move(callback), std::move(cancel), confirmtip, fromCharge);
}

void ToastManager::showOwnMsgBox(int type, std::string title, std::string content, Action callback,
                                 Action cancel, std::string confirmtip) {
  HOTFIX(this, type, title, content, callback, cancel, confirmtip);
  ownMessageBox->show(type, title, content, std::move(callback), std::move(cancel), confirmtip);
}

void ToastManager::updateNetState(bool connected, bool hide) {
  HOTFIX(this, connected, hide);
  // The sign shows only when the connection is down and hide is false; either flag alone takes it
  // away.
  if (netState) netState->setActive(!connected && !hide);
}

// A layer without a box counts as not asking.
bool ToastManager::asks() const {
  return ownMessageBox && ownMessageBox->object().active();
}
