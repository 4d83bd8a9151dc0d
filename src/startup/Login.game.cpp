// The last steps: the route service names the game server, which lets the player in.
#include "startup/Login.h"

#include "core/CommonVariable.h"
#include "core/UserData.h"
#include "core/tip.h"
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

// Refusals after which the account has to log in anew.
bool endsAccount(int64_t state) {
  // So 151 and 155 end the account, while 150 or 156 only brings the message.
  return state == -1 || (state >= 151 && state <= 155);
}

}  // namespace

void Login::enterRoute() {
  // Holds off the buttons through switching(), and makes onLogin() drop a late answer of the
  // channel, until the reply is in.
  waitforback = true;
  Settings::setInt("ownAccount", ownAccount);
  askRouteService("gamelogin", {{"token", tempSdkToken}}, &Login::onGameHttpLoginCallback);
}

void Login::onGameHttpLoginCallback(std::string ret) {
  HOTFIX(this, ret);
  // Cleared before the reply is followed, because connect() may start awaitServer(), which sets it
  // again; cleared afterwards, it would free the buttons in the middle of connecting.
  waitforback = false;
  if (!read(ret, [this](const ServiceReply& reply) { return followRoute(reply); })) showToNext();
}

bool Login::followRoute(const ServiceReply& reply) {
  if (reply.accepted()) return connect(reply);
  // A negative age in a refusal means that the real name comes first. The result is true because
  // the name window takes over, and showToNext() would open the choice of logins behind it.
  if (reply.has("age") && reply.number("age") < 0) return openNameCheck(), true;
  const int64_t state = reply.number("state");
  sayRefusal(reply);
  if (endsAccount(state)) clearToken();
  return false;
}

bool Login::connect(const ServiceReply& reply) {
  const std::string address = reply.filled("ip"), token = reply.filled("token");
  const int64_t port = reply.number("port");
  // A reply without an age keeps the one already known.
  const int64_t age = reply.has("age") ? reply.number("age") : Tarn::UserData::Age;
  LoginSession::token = token;
  Net::NetManager& net = *Net::NetManager::getInstance();
  // Registered before connecting, so that it is in place from the first moment of the connection.
  net.onLogout(&EventManager::backToLogin);
  // The cast back finds ports too big for an int: 4294967376 would shrink to 80 and no longer
  // match. The test comes first, so connect() never sees such a number.
  if (port != int(port) || !net.connect(address, int(port)))
    throw ServiceReply::Unreadable("this is no address");
  // Address, port and age are stored only once connect() has taken the address; a throw above
  // leaves the old ones.
  LoginSession::nettyUrl = address;
  LoginSession::nettyPort = int(port);
  Tarn::UserData::Age = int(age);
  awaitServer();
  // True means only that connecting has begun; if it fails later, awaitServer() itself calls
  // showToNext().
  return true;
}

Routine Login::awaitServer() {
  waitforback = true;
  const Ref<Net::NetManager> net = Net::NetManager::getInstance();
  // Waits for the end of the attempt, not for success; inGame then tells which it was.
  co_await until([net] { return !net->connecting(); });
  waitforback = false;
  if (net->inGame) co_return report("GameLinkSuccess", "游戏服务器连接成功");
  tip(Tip::noAnswer);
  showToNext();
}

void Login::toGameScene() {
  HOTFIX(this);
  // Only the first call starts loading. The flag stays set after that, so further calls do nothing
  // unless the load fails.
  if (std::exchange(toGameFlag, true)) return;
  for (const Ref<SceneObject>& box : {loginBox, registerBox, NameCheckWnd}) box->setActive(false);
  UserInfo::testtime = Clock::localMillis();
  const auto again = mine([this] { toGameScene(); });
  AALoader::Loader().LoadSceneAsync("Assets/Velmora/Res/Scenes/MapScene.unity", false, true, nullptr, nullptr,
                                    mine([this, again] {
                                      // Must be reset before the player can press the button, or
                                      // the retry would return at once at the flag.
                                      toGameFlag = false;
                                      showBox(false, "提示", "小镇加载失败，请检查网络后重试", again, "重试");
                                    }));
  report("StartLoadGameScene", "开始加载游戏场景");
}

void Login::clearToken() {
  HOTFIX();
  // Both the stored values and the copies in UserData go, or the running game would still hold the
  // old account. The remembered "ID" isn't in the list and can still fill the account box.
  for (const char* key : {"orlAccountId", "accountToken", "token", "wxOpenId", "wxUnionId"})
    Settings::remove(key);
  using Tarn::UserData;
  UserData::AccountId = 0;
  UserData::MiniShopTag = false;
  for (std::string* own : {&UserData::AccountToken, &UserData::WxOpenId, &UserData::WxUnionId}) own->clear();
}
