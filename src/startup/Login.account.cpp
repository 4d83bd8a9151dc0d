// Requests to the account service: who the player is.
#include "startup/Login.h"

#include "core/CommonVariable.h"
#include "core/JsonHelper.h"
#include "core/OrlDebug.h"
#include "core/OrlLogBackReport.h"
#include "core/UserData.h"
#include "core/parse.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "startup/LoginSession.h"
#include "startup/loginNotes.h"
#include "startup/secrets.h"
#include "startup/serviceReply.h"

using namespace LoginNotes;
using Tarn::CommonVariable;

namespace {

constexpr float codePause = 60;  // seconds between two text messages

}  // namespace

void Login::remember(const std::string& account, const std::string& password) {
  Settings::setText("ID", account);
  Secrets::set("PW", password);
}

void Login::sendLogin(const std::string& account, const std::string& password) {
  askAccountService("login", {{"account", trimmed(account)}, {"pw", trimmed(password)}},
                    &Login::onSdkHttpCallback);
  report("ClickLogin", "点击账号登录");
}

void Login::sendRegistration(const std::string& account, const std::string& password) {
  // Kept until the reply, since the input box may hold something else by then.
  tempacc = account;
  askAccountService("register",
                    {{"account", trimmed(account)},
                     {"pw", trimmed(password)},
                     {"phone", trimmed(registerPhoneNumText->text())},
                     {"code", trimmed(registerVCodeText->text())}},
                    &Login::onRegisterCallback);
  report("ClickRegister", "点击账号注册");
}

// Only this reply has the account remembered that was typed into the register box: the player may have gone
// on to another login since.
void Login::onRegisterCallback(std::string ret) {
  isregister = true;
  onSdkHttpCallback(std::move(ret));
  isregister = false;
}

// The flag holds only while this reply is handled; it makes enterAccount record that the account
// isn't one of the game's own.
void Login::onChannelCallback(std::string ret) {
  isChannel = true;
  onSdkHttpCallback(std::move(ret));
  isChannel = false;
}

void Login::onSdkHttpCallback(std::string ret) {
  HOTFIX(this, ret);
  // Released before the reply is read, so that a refusal or an unreadable reply leaves the buttons
  // usable.
  waitforback = false;
  // A refused login returns false and goes on to showToNext().
  if (!read(ret, [this](const ServiceReply& reply) { return enterAccount(reply); })) showToNext();
}

bool Login::enterAccount(const ServiceReply& reply) {
  if (!reply.accepted()) return sayRefusal(reply), false;
  // All fields are read before the first one is stored. If reading fails, the account in use stays
  // as it was instead of being half replaced.
  const int64_t account = reply.number("orlAccountId");
  const std::string token = reply.filled("token");
  const bool verified = reply.has("realname") && reply.truth("realname");

  if (isregister) remember(tempacc, "");  // nobody has asked for more
  Tarn::UserData::AccountId = account;
  Tarn::UserData::AccountToken = token;
  Settings::setInt("orlAccountId", int32_t(account));
  Secrets::set("accountToken", token);
  ownAccount = !isChannel;
  OrlLogBackReport::setUserToken(token);
  tempSdkToken = token;
  // Both ways return true, as the login itself has succeeded. Without a verified name the player
  // gets the name check first instead of going on to enterRoute().
  if (verified) return enterRoute(), true;
  // The name check can be closed on this one channel.
  NameCheckCloseBtn->setActive(CommonVariable::channel == "marlheath");
  openNameCheck();
  return true;
}

// --- Codes by text message ---

void Login::onClickRequestVCode(int type) {
  // Type 0 asks for a registration code; any other value asks for one to change the password.
  HOTFIX(this, type);
  if (waitforback || vcodecdtime > 0) return;
  const bool toRegister = type == 0;
  const std::string phone = (toRegister ? registerPhoneNumText : resetPhoneNumText)->text();
  std::string why;
  if (!phoneRegulationCheck(phone, why)) return say(why);
  // The pause starts with the click, not with the answer, so a second click is refused at once. A
  // request that fails costs the same 60 seconds.
  vcodecdtime = codePause;
  // Passing 0 takes no time off and just redraws buttons and labels.
  countDownCode(0);
  codePhone = trimmed(phone);
  askAccountService("requestVcode", {{"phone", codePhone}, {"module", toRegister ? "register" : "changePw"}},
                    &Login::onVCodeCallback);
}

// Only writes to the log; the countdown goes on whatever the answer is.
void Login::onVCodeCallback(std::string ret) {
  HOTFIX(this, ret);
  OrlDebug::Log(ret.empty() ? "no code was sent" : "the code was asked for");
}

void Login::countDownCode(float seconds) {
  // Stops at zero, which is the value that onClickRequestVCode takes as free.
  vcodecdtime = std::max(vcodecdtime - seconds, 0.0f);
  const bool waiting = vcodecdtime > 0;
  // Both boxes share one countdown, so a code for registering also blocks the button for
  // resetting.
  for (Image* button : {registerVSendBtn.get(), resetVSendBtn.get()})
    button->tint = waiting ? Tint::Grey : Tint::Plain;
  // The label cuts off fractions: 59.4 shows 59, and during the last second it shows 0 while the
  // buttons are still grey.
  for (Text* label : {registerVSendTip.get(), resetVSendTip.get()})
    label->setText(waiting ? str("再次获取(", int(vcodecdtime), "秒)") : "获取验证码");
}

// --- A new password ---

void Login::onClickRequestResetPwd() {
  HOTFIX(this);
  if (waitforback) return;
  const std::string password = resetPwdText->text(), phone = resetPhoneNumText->text(),
                    code = resetVCodeText->text();
  std::string why;
  // The checks stop at the first failure, so why holds the reason for that one, the password's
  // before the phone's and the code's.
  if (!pwdRegulationCheck(password, why) || !phoneRegulationCheck(phone, why) ||
      !vCodeRegulationCheck(code, why))
    return say(why);
  // Set after the checks, because rejected input sends nothing and no reply would release it.
  waitforback = true;
  askAccountService("resetPwd",
                    {{"pw", trimmed(password)}, {"phone", trimmed(phone)}, {"code", trimmed(code)}},
                    &Login::onResetPwdCallback);
  report("ClickResetPwd", "点击密码重置");
}

void Login::onResetPwdCallback(std::string ret) {
  HOTFIX(this, ret);
  waitforback = false;
  read(ret, [this](const ServiceReply& reply) {
    // After a refusal the reset box stays open with its input, so the player can correct it.
    if (!reply.accepted()) return sayRefusal(reply), false;
    tip(Tip::passwordReset);
    resetPwdBox->setActive(false);
    loginBox->setActive(true);
    // The old password no longer holds, so it is removed from the login box and from the stored
    // secrets.
    psText->setText("");
    Secrets::set("PW", "");
    return true;
  });
}
