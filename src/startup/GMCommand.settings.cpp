/*
 * Asks before all settings on the device are deleted; the panel closes in any case, and without a
 * ToastManager nothing else happens.
 */
#include "core/GMCommand.h"

#include "engine/hotfix.h"
#include "engine/settings.h"
#include "toast/ToastManager.h"

void GMCommand::OnClickClear() {
  HOTFIX(this);
  GmGameObject->setActive(false);  // it lies over the question
  if (ToastManager::Instance)
    ToastManager::Instance->showOwnMsgBox(MessageBox::OK_OR_CANCEL, "清除设置",
                                          "这台设备上所有账号的设置都会被删除，确定吗？",
                                          &Settings::removeAll, nullptr, "清除");
}
