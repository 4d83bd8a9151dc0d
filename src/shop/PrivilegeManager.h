#pragma once

#include "core/orderedMap.h"
#include "protocol/messages.h"
#include "ui/BaseWindow.h"

// The privilege cards. There are none yet.
class PrivilegeManager : public BaseWindow {
 public:
  static Ref<PrivilegeManager> instance;
  OrderedMap<int, std::shared_ptr<const PrivilegeBuyInfo>> GetCurryCanBuyInfos;  // by card

  void RequestPrivilegesInfoReq();  // asks for them anew

  static void members(Class&);
};
