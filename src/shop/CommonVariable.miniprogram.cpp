// The makers' shop, a mini program outside the game.
#include "core/CommonVariable.h"

#include "core/OrlDebug.h"
#include "core/parse.h"
#include "engine/bridge.h"
#include "engine/hotfix.h"
#include "startup/EventManager.h"
#include "toast/ToastManager.h"

using Tarn::CommonVariable;

void CommonVariable::callToMiniprogramByPath(const std::string& path, std::function<void()> focusBack,
                                             const std::string& errMsg) {
  HOTFIX(path, focusBack, errMsg);
  OrlDebug::Log("============> 打开栖禾云商：" + path);
  const std::string answer = Phone::current()
                                 .call("com.Orlith.Velmora.OrlAndroidFrame", "requestCallMini",
                                       {wxAppId, shop_miniId, std::to_string(shop_miniType), path})
                                 .text();
  if (lowered(answer) != "success") return errMsg.empty() ? void() : ToastManager::tip(errMsg);
  if (focusBack) EventManager::addFocusCallback(std::move(focusBack));
}
