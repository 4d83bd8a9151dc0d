#include "activity/WelfareManager.h"

Ref<WelfareManager> WelfareManager::instance;

MEMBERS(WelfareManager, BaseWindow, instance, autoShow, newWelfareToggleGroup)
