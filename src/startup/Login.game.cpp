// The last steps: the route service names the game server, which lets the player in.
#include "startup/Login.h"

#include <arpa/inet.h>

#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "engine/settings.h"
#include "engine/time.h"
#include "main/UserInfo.h"
#include "net/NetManager.h"
#include "startup/AALoader.h"
#include "startup/EventManager.h"
#include "startup/LoginSession.h"
#include "startup/loginNotes.h"
#include "startup/serviceReply.h"

using namespace LoginNotes;

namespace {

bool isAddress(const std::string& text) {
  unsigned char bytes[16];
  return inet_pton(AF_INET, text.c_str(), bytes) == 1 || inet_pton(AF_INET6, text.c_str(), bytes) == 1;
}

// Refusals after which the account has to log in anew.
bool endsAccount(int64_t state) {
  return state == -1 || (state >= 151 && state <= 155);
}

}  // namespace

void Login::enterRoute() {
  waitforback = true;
  askRouteService("gamelogin", {{"token", tempSdkToken}}, &Login::onGameHttpLoginCallback);
}

void Login::onGameHttpLoginCallback(std::string ret) {
  HOTFIX(this, ret);
  waitforback = false;
  if (!read(ret, [this](const ServiceReply& reply) { return followRoute(reply); })) showToNext();
}

bool Login::followRoute(const ServiceReply& reply) {
  if (reply.accepted()) return connect(reply);
  if (reply.has("age") && reply.number("age") < 0) return openNameCheck(), true;
  const int64_t state = reply.number("state");
  sayRefusal(reply);
  if (endsAccount(state)) clearToken();
  return false;
}

bool Login::connect(const ServiceReply& reply) {
  const std::string address = reply.filled("ip"), token = reply.filled("token");
  const int64_t port = reply.number("port");
  const int64_t age = reply.has("age") ? reply.number("age") : Tarn::UserData::Age;
  if (!isAddress(address) || port < 1 || port > 65535) throw ServiceReply::Unreadable("this is no address");

  LoginSession::nettyUrl = address;
  LoginSession::nettyPort = int(port);
  LoginSession::token = token;
  Tarn::UserData::Age = int(age);
  Net::NetManager& net = *Net::NetManager::getInstance();
  net.onLogout(&EventManager::backToLogin);
  if (!net.connect(address, int(port))) return tip(Tip::noAnswer), false;
  report("GameLinkSuccess", "游戏服务器连接成功");
  return true;
}

void Login::toGameScene() {
  HOTFIX(this);
  if (std::exchange(toGameFlag, true)) return;
  for (const Ref<SceneObject>& box : {loginBox, registerBox, NameCheckWnd}) box->setActive(false);
  UserInfo::testtime = Clock::localMillis();
  AALoader::Loader().LoadSceneAsync("Assets/Velmora/Res/Scenes/MapScene.unity");
  report("StartLoadGameScene", "开始加载游戏场景");
}

void Login::clearToken() {
  HOTFIX();
  for (const char* key : {"orlAccountId", "accountToken", "wxOpenId", "wxUnionId"}) Settings::remove(key);
}
