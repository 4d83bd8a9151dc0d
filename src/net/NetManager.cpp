#include "net/NetManager.h"

#include <cmath>
#include <mutex>

#include "core/tables/general.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/object.h"
#include "engine/time.h"
#include "game/General.pb.h"
#include "net/ClientSocket.h"
#include "net/GeneralHandler.h"
#include "net/MsgManager.h"
#include "net/awaited.h"
#include "net/messageValue.h"
#include "net/news.h"
#include "net/send.h"
#include "protocol/idOf.h"

MEMBERS(Net::Connection, void, serverTime, localTime, now)
MEMBERS(Net::NetManager, Component, instance, serverTime, localTime, mSocket, gameTime, inGame, tryReconnect,
        getInstance, connect, AbortThread, SendMsg, tryCheckNetState, toForceLogout, foreLogoutOther,
        forceLogout, logout, onLogout, virtualOutTime, ToCloseTest)

namespace {

constexpr float keepAliveEvery = 3, retryAfter = 4;
constexpr int attempts = 5, quietAttempts = 2;

std::mutex socketLock;  // of currentSocket
std::shared_ptr<Net::ClientSocket> currentSocket;

std::string farewell;  // why the server has ended the login

}  // namespace

// --- What every thread may use ---

std::shared_ptr<Net::ClientSocket> Net::Connection::socket() {
  std::lock_guard hold(socketLock);
  return currentSocket;
}

void Net::Connection::setSocket(std::shared_ptr<ClientSocket> socket) {
  std::lock_guard hold(socketLock);
  currentSocket.swap(socket);
}

// The player may set his device's clock; the server's goes on evenly.
int64_t Net::Connection::now() {
  return serverTime + Clock::evenMillis() / 1000 - localTime;
}

// Until the server knows who it is, it ignores everything else without a word.
static bool opensTheLine(int id) {
  return id == MSG::AckReq || id == MSG::LoginReq || id == MSG::KeepAliveClientReq || id == MSG::KeepLive;
}

bool Net::send(const google::protobuf::Message& message) {
  const int id = idOf(message);
  const auto socket = Connection::socket();
  const bool opens = opensTheLine(id);
  if (socket && (socket->loginAnswered() || opens) && socket->SendMessage(id, message)) return true;
  if (!opens) News::unsent();
  return false;
}

bool Net::lineStands() {
  const auto socket = Connection::socket();
  return socket && socket->isConnected() && socket->loginAnswered();
}

bool Net::mayBegin() {
  if (lineStands()) return true;
  News::unsent();
  return false;
}

// --- The life of the connection ---

void Net::NetManager::created() {
  Log::info("=================> awake netmanager ");
  if (instance) return object().destroy();
  instance = this;
  Hanlder::GeneralHandler::initListener();
}

Ref<Net::NetManager> Net::NetManager::getInstance() {
  HOTFIX_VALUE();
  return instance;
}

void Net::NetManager::destroyed() {
  if (instance != this) return;
  AbortThread();
  Connection::setSocket(nullptr);
  Log::info("===========> release");
  Tarn::MsgManager::release();
}

void Net::NetManager::AbortThread() {
  HOTFIX(this);
  if (!listening) return;
  listening->Close();
  listenerThread.join();
  listening = nullptr;
  opening = false;
  Tarn::MsgManager::dropAll();
}

bool Net::NetManager::connect(std::string ip, int port) {
  HOTFIX_VALUE(this, ip, port);
  if (!ClientSocket::isAddress(ip, port)) return false;
  AbortThread();
  Tarn::MsgManager::init();
  tempip = ip;
  tempport = port;
  opening = true;
  listening = std::make_shared<ClientSocket>();
  // Connecting may take seconds, for which the picture would stand still.
  listenerThread = std::thread([socket = listening, ip, port] {
    if (socket->ConnectServer(ip, port)) socket->listen();
  });
  return true;
}

// Nobody sends anything over a connection before the game has introduced itself.
void Net::NetManager::opened() {
  opening = false;
  if (!listening->isConnected()) return;
  Connection::setSocket(listening);
  listening->SendMessage(MSG::AckReq, protocol::AckReq());
  inGame = true;
  waiting = tologout = false;
}

bool Net::NetManager::dialling() const {
  return opening && !listening->decided();
}

void Net::NetManager::SendMsg(MSG msgType, Value msg) {
  HOTFIX(this, msgType, msg);
  Net::send(*makeMessage(msgType, msg));
}

void Net::NetManager::tryCheckNetState() {
  HOTFIX();
  if (instance && instance->inGame) Net::send(protocol::KeepAliveClientReq());
}

// The line goes on in a pause.
void Net::NetManager::frame(float) {
  const float seconds = lap.next();
  if (dialling()) return;
  if (opening) opened();
  const auto socket = Connection::socket();
  if (!inGame || !socket) return;
  if (tologout && question.expired()) {
    end(std::string(farewell));                 // something has taken its place
    if (question.expired()) foreLogoutOther();  // nobody is there to show it
    return;
  }
  if (!socket->checkNetState()) {
    inDoubt |= Awaited::any(*socket);
    return reconnect(seconds);
  }
  // The login may be lost while the server goes on answering keep-alives: it would know nobody.
  if (socket->loginOverdue()) return socket->Close();
  if (socket->loginAnswered()) retrynum = 0;
  retrytime = 0;
  keepAlive(seconds);
}

// One is enough after a pause of minutes.
void Net::NetManager::keepAlive(float seconds) {
  time += seconds;
  if (time < keepAliveEvery) return;
  time = std::fmod(time, keepAliveEvery);
  Net::send(protocol::KeepAliveClientReq());
}

void Net::NetManager::reconnect(float seconds) {
  if (tologout) return;
  if (retrytime > retryAfter) {
    if (retrynum >= attempts) return giveUp();
    ++retrynum;
    retrytime = 0;
    tryReconnect = true;
    connect(tempip, tempport);
  }
  retrytime += seconds;
}

void Net::NetManager::giveUp() {
  if (waiting) return;
  waiting = true;
  Connection::setSocket(nullptr);
  endSoon();
  const auto tip = TipJsonData::getItemData(Tip::connectionLost);
  const std::string text =
      tip && !tip->F_des.empty() ? std::string(tip->F_des) : "网络连接已断开，请重新登录";
  News::lost(text, mine([this] { endLost(); }));
}

// Once, and not any more when the player has logged in anew.
void Net::NetManager::endLost() {
  if (waiting) forceLogout();
}

// The toast may be gone before its end.
Routine Net::NetManager::endSoon() {
  co_await seconds(6);
  endLost();
}

bool Net::NetManager::struggles() const {
  return inGame && !waiting && retrynum > quietAttempts;
}

// --- Logging out ---

void Net::NetManager::toForceLogout() {
  HOTFIX(this);
  tologout = true;
}

void Net::NetManager::end(const std::string& why) {
  toForceLogout();
  farewell = why;
  const auto asked = std::make_shared<bool>();  // as long as somebody keeps the answer
  question = asked;
  News::farewell(why, mine([this, asked] { foreLogoutOther(); }));
}

void Net::NetManager::onLogout(std::function<void()> outaction) {
  HOTFIX(this, outaction);
  onLogoutCallback = std::move(outaction);
}

void Net::NetManager::foreLogoutOther() {
  HOTFIX(this);
  if (waiting) return;
  waiting = true;
  forceLogout();
}

void Net::NetManager::forceLogout() {
  HOTFIX(this);
  if (inGame) logout(true);
}

void Net::NetManager::logout(bool withclose) {
  HOTFIX(this, withclose);
  inGame = tryReconnect = inDoubt = false;
  retrynum = 0;
  if (withclose) AbortThread();
  Connection::setSocket(nullptr);
  if (const auto callback = onLogoutCallback) guarded(callback);
}

void Net::NetManager::ToCloseTest() {
  HOTFIX(this);
  later(0.01f, [] {
    if (const auto socket = Connection::socket()) socket->Close();
  });
}

void Net::NetManager::virtualOutTime() {
  HOTFIX(this);
  if (const auto socket = Connection::socket()) socket->virtualOutTime();
  retrynum = attempts;
}
