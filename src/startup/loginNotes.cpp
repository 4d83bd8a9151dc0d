/*
 * Turns what happens in the login window into toasts, boxes and log events. Service replies go
 * through read, which hands a parsed one to the caller's function and turns an empty or unreadable
 * one into a tip. Without a toast manager the texts are dropped.
 */
#include "startup/loginNotes.h"

#include "core/OrlDebug.h"
#include "core/OrlLogBackReport.h"
#include "core/tables/general.h"
#include "core/tip.h"
#include "startup/serviceReply.h"
#include "toast/MessageBox.h"
#include "toast/ToastManager.h"
#include "toast/ToastMsgManager.h"

void LoginNotes::say(const std::string& text, std::function<void()> afterwards) {
  if (const auto toasts = ToastMsgManager::GetInstance())
    return toasts->CreateToast(text, std::move(afterwards), 0, true);
  // No toast will fade here, so the next step runs at once; otherwise whoever waits for it would
  // never go on.
  if (afterwards) afterwards();
}

void LoginNotes::sayFailure(const std::string& text) {
  if (const auto toasts = ToastManager::GetInstance()) toasts->CreatToast(text, nullptr, 0, true);
}

std::string LoginNotes::tipText(int id) {
  const auto row = TipJsonData::getItemData(id);
  return row ? row->F_des : "";
}

void LoginNotes::tip(int id, const std::string& more) {
  if (const std::string text = tipText(id); !text.empty()) say(text + more);
}

void LoginNotes::sayRefusal(const ServiceReply& reply) {
  sayFailure(reply.has("tip") ? reply.text("tip") : tipText(Tip::failed) + reply.text("state"));
}

void LoginNotes::showBox(bool mayCancel, const std::string& title, const std::string& text,
                         std::function<void()> confirmed, const std::string& button) {
  if (const auto toasts = ToastMsgManager::GetInstance())
    toasts->showMsgBox(mayCancel ? MessageBox::OK_OR_CANCEL : MessageBox::OK, title, text,
                       std::move(confirmed), nullptr, button);
}

void LoginNotes::report(const char* event, const char* name) {
  OrlLogBackReport::SendEvent(event, name, 0, {});
}

bool LoginNotes::read(const std::string& ret, const std::function<bool(const ServiceReply&)>& use) {
  if (ret.empty()) return tip(Tip::noAnswer), false;
  try {
    // Unreadable can come from the parsing or from a field that use reads, and both end in the
    // same tip. What use did before the throw stays done.
    return use(ServiceReply(ret));
  } catch (const ServiceReply::Unreadable& problem) {
    OrlDebug::LogException(problem);
    return tip(Tip::badAnswer), false;
  }
}
