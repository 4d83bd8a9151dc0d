#include "shop/PrivilegeManager.h"

#include "core/OrlDebug.h"
#include "engine/hotfix.h"

Ref<PrivilegeManager> PrivilegeManager::instance;

MEMBERS(PrivilegeManager, BaseWindow, instance, GetCurryCanBuyInfos, RequestPrivilegesInfoReq)

void PrivilegeManager::RequestPrivilegesInfoReq() {
  HOTFIX(this);
  OrlDebug::Log("there are no privilege cards yet");
}
