#include "startup/LoginSession.h"

#include "core/OrlLogBackReport.h"
#include "core/UserData.h"
#include "core/tables/task.h"
#include "engine/settings.h"
#include "game/General.pb.h"
#include "game/Item.pb.h"
#include "main/MainButtonUi.h"
#include "map/LoadingData.h"
#include "minigame/hub/MiniGameTaskClient.h"
#include "net/GeneralHandler.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "net/news.h"
#include "net/send.h"
#include "shop/PayWindow.h"
#include "startup/AdManager.h"
#include "startup/Login.h"
#include "startup/secrets.h"
#include "toast/ToastManager.h"
#include "toast/ToastMsgManager.h"
#include "ui/BackOut.h"

using Net::NetManager;

MEMBERS(LoginSession, void, token, nettyUrl, nettyPort, SendLoginMessage, onDataRes, LoginRes)
KNOWN_AS(Login, SendLoginMessage, LoginSession::SendLoginMessage)
KNOWN_AS(Login, onDataRes, LoginSession::onDataRes)
KNOWN_AS(Login, LoginRes, LoginSession::LoginRes)
KNOWN_AS(Login, getCodeDataDesc, Hanlder::GeneralHandler::getCodeDataDesc)

void LoginSession::SendLoginMessage() {
  HOTFIX();
  LoginReq request;
  request.set_token(token);
  Net::send(request);
}

void LoginSession::initListener() {
  Tarn::MsgManager::listen({MSG::LoginRes, MSG::FunctionRes}, &onDataRes);
  Net::News::acknowledged.clear();
  Net::News::acknowledged.add(Delegate<>(&SendLoginMessage));
}

void LoginSession::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  if (msg == MSG::FunctionRes) {
    for (const Functioninfo& info : messageEvent.as<FunctionRes>()->infos()) UnlockJsonData().init(info);
    return;
  }
  LoginRes(messageEvent);
}

namespace {

// The player rose while the line was broken. The town hears it as if the server had said it now; only what
// the level has brought isn't known any more.
void tellLevel(int level) {
  constexpr int levelUp = 3;
  protocol::LevelRes risen;
  protocol::ItemShowRes rewards;
  risen.set_level(level);
  rewards.set_showtype(levelUp);
  Tarn::MsgManager::BroadcastMsg(MSG::LevelRes, *Message::eventOf(toValue(risen)));
  Tarn::MsgManager::BroadcastMsg(MSG::ItemShowRes, *Message::eventOf(toValue(rewards)));
}

}  // namespace

void LoginSession::LoginRes(const MessageEvent& messageEvent) {
  HOTFIX(messageEvent);
  const auto reply = messageEvent.as<protocol::LoginRes>();
  if (reply->state() != 0) return refused(reply->state());
  const bool reconnect = NetManager::instance && NetManager::instance->tryReconnect;
  const int level = Tarn::UserData::level;
  if (reply->has_player()) Tarn::UserData::updateData(reply->player());
  if (reconnect && Tarn::UserData::level > level) tellLevel(Tarn::UserData::level);
  accepted(reconnect);
}

void LoginSession::accepted(bool reconnect) {
  Settings::setText("nettyurl", nettyUrl);
  Settings::setInt("nettyport", nettyPort);
  if (ToastMsgManager::instance) ToastMsgManager::instance->CreateToast("登录成功", nullptr, 0, true);
  OrlLogBackReport::SendEvent("GameLoginSuccess", "游戏服务器登录成功");
  if (Login::instance) return Login::instance->toGameScene();
  if (!reconnect) return;
  if (std::exchange(NetManager::instance->inDoubt, false) && MainButtonUi::_instance)
    BackOut::all(MainButtonUi::_instance->object());
  AdManager::sendAgain();
  PayWindow::askForOrders();
  LoadingData::askAgain();
  MiniGameTaskClient::sendAgain();  // once the server knows who has come back; the games ask after that
}

// Without the login window the player stands in a town that no longer answers.
void LoginSession::refused(int state) {
  std::string why = Hanlder::GeneralHandler::getCodeDataDesc(state);
  if (why.empty()) why = "登录失败，请重新登录";
  const Ref<NetManager> net = NetManager::instance;
  if (Login::instance) {
    // Else the refused token would be sent again after every loss of the connection.
    if (net) net->onLogout(nullptr), net->logout(true);
    if (ToastMsgManager::instance) ToastMsgManager::instance->CreateToast(why, nullptr, 0, true);
    return Login::instance->showToNext();
  }
  if (net) net->end(why);
}
