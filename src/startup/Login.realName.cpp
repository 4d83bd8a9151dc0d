// The real name, without which nobody may play.
#include "startup/Login.h"

#include <algorithm>
#include <functional>

#include "core/parse.h"
#include "core/tip.h"
#include "engine/app.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/inputField.h"
#include "engine/toggle.h"
#include "startup/loginNotes.h"
#include "startup/serviceReply.h"

using namespace LoginNotes;

namespace {

// Both the filter on typing and the format check use this, so they agree on what may stand in a
// card number. X passes in either case and is not converted.
bool isOfCard(char letter) {
  return (letter >= '0' && letter <= '9') || letter == 'X' || letter == 'x';
}

}  // namespace

void Login::openNameCheck() {
  ncNameText->setText("");
  ncCodeText->setText("");
  loginBox->setActive(false);
  registerBox->setActive(false);
  NameCheckWnd->setActive(true);
}

void Login::OnInputFieldValueChang() {
  HOTFIX(this);
  std::string typed = ncCodeText->text();
  // The number of erased characters decides: "12a4" is put back as "124", while a text with
  // nothing to remove leaves the field untouched.
  if (std::erase_if(typed, std::not_fn(isOfCard))) ncCodeText->setText(typed);
}

bool Login::ncNameRegulationCheck(std::string name, std::string& msg) {
  HOTFIX_VALUE(name, msg);
  if (!name.empty()) return true;
  msg = "姓名不能为空";
  return false;
}

bool Login::ncCodeRegulationCheck(std::string code, std::string& msg) {
  HOTFIX_VALUE(code, msg);
  // The length is tested first, so an empty code fails here although all_of holds for an empty
  // range. It then gets its own message below.
  if ((code.size() == 15 || code.size() == 18) && std::ranges::all_of(code, isOfCard)) return true;
  msg = code.empty() ? "身份证号不能为空" : "身份证号格式错误";
  return false;
}

void Login::onClickRequestRealnameCheck() {
  HOTFIX(this);
  if (waitforback) return;
  std::string why;
  // The checks stop at the first failure, so the player hears about the name before the card
  // number.
  if (!ncNameRegulationCheck(ncNameText->text(), why) || !ncCodeRegulationCheck(ncCodeText->text(), why))
    return say(why);
  if (!ncAgreementToggle->on()) return tip(Tip::agreeRealName);
  // Set before the request goes out, so a second click or leaveNameCheck() does nothing until
  // onRealnameCallback() clears it.
  waitforback = true;
  askAccountService("realNameCheck",
                    {{"name", trimmed(ncNameText->text())}, {"card", trimmed(ncCodeText->text())}},
                    &Login::onRealnameCallback, {{"token", tempSdkToken}});
  report("ClickRealNameCheck", "点击实名认证");
}

void Login::onRealnameCallback(std::string ret) {
  HOTFIX(this, ret);
  waitforback = false;
  // request() turns a missing reply into an empty string, so this branch also covers a call that
  // brought nothing back.
  if (ret.empty()) return tip(Tip::checkFailed), showToNext();
  read(ret, [this](const ServiceReply& reply) {
    if (!reply.accepted()) return sayRefusal(reply), false;
    NameCheckWnd->setActive(false);
    // Raised again after success. Until autoRealnameNext() goes on, leaveNameCheck() can't clear
    // the token that has just been confirmed.
    waitforback = true;
    say("实名认证成功", mine([this] { autoRealnameNext(); }));
    return true;
  });
}

void Login::autoRealnameNext() {
  HOTFIX(this);
  enterRoute();
}

void Login::onCloseNameCheckWnd() {
  HOTFIX(this);
  NameCheckWnd->setActive(false);
  showBox(
      false, "温馨提示",
      "根据国家防沉迷通知的相关要求和澜舟最新强化的防沉迷策略，所有用户必须使用真实有效身份信息进行实名认证，"
      "建议您完成实名认证再登录进行游戏。",
      [] { App::quit(); }, "知道了");
}

void Login::leaveNameCheck() {
  HOTFIX(this);
  if (waitforback) return;
  NameCheckWnd->setActive(false);
  clearToken();
  showToNext();
}

void Login::showNcAgreementWnd() {
  HOTFIX(this);
  ncAgreementWnd->setActive(true);
}

void Login::setNcAgreementWnd() {
  HOTFIX(this);
  ncAgreementWnd->setActive(false);
  logo->play("animation/born");
  logo->completed.add(Delegate<std::string>(this, &Login::starSpine));
}

void Login::starSpine(std::string) {
  // Without this, a later completed animation would start the idle loop and send the report again.
  logo->completed.remove(Delegate<std::string>(this, &Login::starSpine));
  logo->play("animation/idle", true);
  report("GameLogoOver", "游戏Logo动画结束");
}
