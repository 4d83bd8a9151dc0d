// Logins with an account of the distribution channel or of WeChat.
#include "startup/Login.h"

#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "engine/bridge.h"
#include "engine/hotfix.h"
#include "engine/toggle.h"
#include "startup/EventManager.h"
#include "startup/channel.h"
#include "startup/loginNotes.h"
#include "startup/secrets.h"
#include "startup/serviceReply.h"

using namespace LoginNotes;
using Tarn::CommonVariable;

namespace {

constexpr const char* appFrame = "com.Orlith.Velmora.OrlAndroidFrame";
constexpr const char* failedText = "登录失败，请稍后重试";
constexpr float sdkPatience = 5;  // seconds for the channel's SDK to get ready, and to answer

}  // namespace

void Login::initTolvan() {
  HOTFIX();
  callChannel("initTolvan");
}

void Login::initTolvanAD() {
  HOTFIX();
  callChannel("initRewardVideo");
}

void Login::initTaptap() {
  HOTFIX();
}

void Login::onClickTaptapLogin() {
  HOTFIX(this);
}

void Login::autoLoginCheck() {
  HOTFIX(this);
  // When this fails, agreed() has already shown the toggle and the tip.
  if (!agreed()) return;
  toNextTip->setActive(false);
  onClickLoginTolvan();
}

void Login::onClickLoginTolvan() {
  HOTFIX(this);
  // Each press ends the earlier wait, so the five seconds count from the latest one and an old
  // wait can't report a failure.
  waitTryLogin.stop();
  waitTryLogin = waitForTolvan();
  if (EventManager::tolvanReady) return callChannel("TolvanLogin");
  // The closure starts this method over, with a fresh wait; tolvanReady then decides again between
  // the login and another initTolvan().
  EventManager::tolvanBack = mine([this] { onClickLoginTolvan(); });
  initTolvan();
}

// Who is asked by the channel may take his time, or leave without an answer: then he can choose anew.
Routine Login::waitForTolvan() {
  co_await seconds(sdkPatience);
  // Brought back even if the SDK is ready, because autoLoginCheck() has hidden it. An answer
  // through onLogin() stops the wait before this point.
  toNextTip->setActive(true);
  if (!EventManager::tolvanReady) sayFailure(failedText);
}

void Login::onLogin(std::string resp) {
  HOTFIX(this, resp);
  waitTryLogin.stop();
  if (waitforback) return;  // he has gone another way meanwhile
  try {
    const ServiceReply reply(resp);
    const int64_t code = reply.number("code");
    // Only code 0 returns here, with the sid sent on for exchange. Another code, or an unreadable
    // reply, is told to the player and falls through to showToNext().
    if (code == 0)
      return toNextTip->setActive(false),
             exchangeCode("tolvanlogin", reply.text("sid"), &Login::onChannelCallback);
    sayFailure(str("登录失败：", code));
  } catch (const ServiceReply::Unreadable& problem) {
    OrlDebug::LogException(problem);
    sayFailure(failedText);
  }
  showToNext();
}

void Login::onClickWXLogin() {
  HOTFIX(this);
  report("ClickWxLogin", "点击微信登录");
  if (!agreed()) return;
  Phone::current().call(appFrame, "requestAuth", {CommonVariable::wxAppId, ""});
}

void Login::onWXResp(std::string resp) {
  HOTFIX(this, resp);
  try {
    const ServiceReply reply(resp);
    // Any other state ends without a word, and the window stays as it was.
    if (reply.number("state") != 0) return;
    exchangeCode("wxlogin", reply.text("code"), &Login::onSdkHttpCallback);
  } catch (const ServiceReply::Unreadable& problem) {
    // Leaves before the box and the tip are hidden, so the player can try again from where he is.
    return OrlDebug::LogException(problem);
  }
  loginBox->setActive(false);
  toNextTip->setActive(false);
  report("WxLoginSuccess", "微信登录成功");
}

void Login::onClickLogout() {
  HOTFIX(this);
  // The same test hides btnLogout in showToNext(), so without a token there is nothing to confirm.
  if (Secrets::get("accountToken").empty()) return;
  showBox(true, "提示", "是否确定登出当前账号？", mine([this] {
            callChannel("TolvanLogout");
            clearToken();
            NameCheckWnd->setActive(false);
            showToNext();
            report("ChangeAccountLogout", "切换账号登出");
          }));
}
