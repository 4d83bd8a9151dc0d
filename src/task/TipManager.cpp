/*
 * Listens for GeneralTipRes and turns a completed task into an achievement toast. The reply is
 * passed to the main thread, where it is either shown at once or kept in TipRes while another
 * celebration is open.
 */
#include "task/TipManager.h"

#include "core/Loom.h"
#include "core/OrlDebug.h"
#include "core/tables/task.h"
#include "engine/hotfix.h"
#include "game/General.pb.h"
#include "hero/HeroEmploy.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "task/Achievement.h"
#include "toast/ToastManager.h"

MEMBERS(TipManager, void, TipRes, initListener, clearListener, handler, onDataRes)

void TipManager::initListener() {
  HOTFIX();
  // Removing first keeps a repeated call from registering the listener twice.
  clearListener();
  Tarn::MsgManager::AddListener(MSG::GeneralTipRes, &onDataRes);
}

void TipManager::clearListener() {
  HOTFIX();
  Tarn::MsgManager::RemoveListener(MSG::GeneralTipRes, &onDataRes);
}

void TipManager::onDataRes(MSG msg, const MessageEvent& event) {
  HOTFIX(msg, event);
  if (msg != MSG::GeneralTipRes) return;
  const auto tip = event.as<GeneralTipRes>();
  OrlDebug::Log("==============> generalTipRes:" + tip->ShortDebugString());
  // What was told before it is celebrated before it: first the new level, then the task that it fulfils.
  Loom::QueueOnMainThread([tip] {
    // Tested inside the queued step, so that it sees what is open when the tip's turn comes, not
    // when the message arrived.
    const bool busy = Achievement::instance && Achievement::instance->object().active();
    if (busy || HeroEmploy::presents())
      TipRes = tip;
    else
      handler(*tip);
  });
}

void TipManager::handler(const GeneralTipRes& res) {
  HOTFIX(res);
  // Another tip type and a task id without a row both end as null here, and nothing is shown.
  const auto row = res.tiptype() == task ? TaskBaseJsonData::getItemData(res.tipid()) : nullptr;
  if (row && ToastManager::Instance)
    ToastManager::Instance->showAchievement(Achievement::AchieveTask, "light_achieven", row->F_describe,
                                            nullptr);
}
