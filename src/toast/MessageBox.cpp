/*
 * Shows a question or a notice in one reusable panel and runs the action for the button that was
 * pressed. show() replaces texts, buttons and actions together. Both answers go through
 * closeWith(), which hides the panel before it runs the action, while onClose() hides it without
 * an answer.
 */
#include "toast/MessageBox.h"

#include "core/OrlDebug.h"
#include "core/utilsManager.h"
#include "engine/hotfix.h"
#include "engine/press.h"
#include "engine/utf.h"

MEMBERS(MessageBox, Component, btnOK, btnConfirm, btnCancel, title, content, recharge, confirmTip, okTip,
        onConfirm, onCancel, onClose, show, callback, cancel)

void MessageBox::show(int type, std::string titleText, std::string text, Action onOk, Action onNo,
                      std::string confirmtip, bool fromCharge) {
  HOTFIX(this, type, titleText, text, onOk, onNo, confirmtip, fromCharge);
  object().setActive(true);
  object().toFront();
  meansAnew(object());  // whoever taps on has answered the question before
  title->setText(titleText.empty() ? "提示" : titleText);
  content->setText(text);
  if (!text.empty()) utilsManager::GetInstance().getSimpleMessage(content, text, true);
  recharge->object().setActive(fromCharge);
  if (!text.empty()) {
    // The font size must be set before the height is measured. Thirty characters still get size
    // 48, thirty-one get 32. The panel then takes the text's height plus 359, and 50 more for the
    // recharge line.
    content->fontSize = Utf::length(text) <= 30 ? 48 : 32;
    SceneObject& panel = *content->object().parent();
    panel.setSize({panel.size().x, content->preferredHeight() + 359 + (fromCharge ? 50 : 0)});
  }
  // Any type other than OK_OR_CANCEL gives the single button.
  const bool choice = type == OK_OR_CANCEL;
  btnOK->setActive(!choice);
  btnConfirm->setActive(choice);
  btnCancel->setActive(choice);
  for (const Bound<Text>& label : {confirmTip, okTip})
    label->setText(confirmtip.empty() ? "确定" : confirmtip);
  // Set after the box has been filled, these overwrite the actions of a question that was still
  // open.
  callback = std::move(onOk);
  cancel = std::move(onNo);
}

void MessageBox::onConfirm() {
  HOTFIX(this);
  closeWith(callback);
}

void MessageBox::onCancel() {
  HOTFIX(this);
  closeWith(cancel);
}

void MessageBox::onClose() {
  HOTFIX(this);
  object().setActive(false);
}

// Whatever has put it away, nobody waits for its answers any more.
void MessageBox::hidden() {
  // Looks at the panel's own switch: if it is still on, for instance when a parent was hidden, the
  // actions are kept.
  if (!object().active()) callback = cancel = nullptr;
}

// Closed first, since the action may open the next box here.
void MessageBox::closeWith(Action action) {
  // Hiding clears the fields through hidden(); the action survives because it was passed by value.
  onClose();
  if (!action) return;
  // An exception from the action is logged here and doesn't reach the button's caller.
  try {
    action();
  } catch (const std::exception& problem) {
    OrlDebug::LogError(str("==", problem.what()));
  }
}
