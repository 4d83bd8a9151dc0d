/*
 * Acts on replies about the connection itself: server time, tips and the end of a login.
 * MsgManager calls onDataRes for the ids in heard; the clock is set right there, while tips and
 * farewells are queued for the main thread. KeepLive is heard too but has no case, so it changes
 * nothing.
 */
#include "net/GeneralHandler.h"

#include "core/Loom.h"
#include "core/OrlDebug.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/markup.h"
#include "game/General.pb.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/logText.h"
#include "net/news.h"

using Net::NetManager;

MEMBERS(Hanlder::GeneralHandler, void, initListener, clearListener, onDataRes, getCodeDataDesc)

namespace {

constexpr MSG::Id heard[] = {MSG::KeepLive, MSG::AckRes, MSG::TipRes, MSG::OfflineRes,
                             MSG::KeepAliveClientRes};

// Both values must be set together, since Connection::now() adds the local seconds passed since
// localTime to serverTime. With serverTime 5000 and localTime 200, now() gives 5060 when the even
// clock stands at 260.
void setServerTime(int64_t millis) {
  Net::Connection::serverTime = millis / 1000;
  Net::Connection::localTime = Clock::evenMillis() / 1000;
  if (NetManager::instance) NetManager::instance->gameTime = 0;
}

// Each "%s" of a tip stands for the next parameter.
void showTip(const TipRes& tip) {
  OrlDebug::Log(str("提示:", tip.id()));
  const auto row = TipJsonData::getItemData(tip.id());
  if (!row || row->F_des.empty()) return;
  std::string text = row->F_des;
  size_t from = 0;
  for (const std::string& parameter : tip.parameters()) {
    // The search goes on behind the inserted text, so a "%s" within a parameter isn't filled by
    // the next one. Spare parameters are dropped, and spare marks stay in the text.
    const size_t mark = text.find("%s", from);
    if (mark == text.npos) break;
    const std::string shown = withoutTags(parameter);  // it may be a player's name
    text.replace(mark, 2, shown);
    from = mark + shown.size();
  }
  Net::News::tip(tip.id(), text);
}

void showOffline(const OfflineRes& offline) {
  // A negative id skips the table; an unknown one gives an empty text. Both end in the default
  // message.
  std::string text = offline.tipid() < 0 ? "" : Hanlder::GeneralHandler::getCodeDataDesc(offline.tipid());
  if (text.empty()) text = "异常退出，请重新登陆";
  if (NetManager::instance) NetManager::instance->end(text);
}

}  // namespace

void Hanlder::GeneralHandler::initListener() {
  HOTFIX();
  Log::info("=========> init listener 0:");
  Tarn::MsgManager::listen(heard, &onDataRes);
}

void Hanlder::GeneralHandler::clearListener() {
  HOTFIX();
  Tarn::MsgManager::unlisten(heard, &onDataRes);
}

void Hanlder::GeneralHandler::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  switch (msg) {
    case MSG::AckRes:
      Net::News::acknowledged();
      setServerTime(messageEvent.as<AckRes>()->servertime());
      OrlDebug::Log(str("==============> on update server time:", Net::Connection::localTime));
      break;
    case MSG::KeepAliveClientRes:
      setServerTime(messageEvent.as<KeepAliveClientRes>()->servertime());
      break;
    case MSG::OfflineRes:
      Loom::QueueOnMainThread([reply = messageEvent.as<OfflineRes>()] { showOffline(*reply); });
      break;
    case MSG::TipRes:
      Loom::QueueOnMainThread([reply = messageEvent.as<TipRes>()] { showTip(*reply); });
      break;
  }
}

std::string Hanlder::GeneralHandler::getCodeDataDesc(int code) {
  HOTFIX_VALUE(code);
  const auto row = TipJsonData::getItemData(code);
  return row ? std::string(row->F_explain) : "";
}
