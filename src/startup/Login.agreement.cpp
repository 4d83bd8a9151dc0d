// The agreement that the player must accept, and the notices that he is shown.
#include "startup/Login.h"

#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/scrollView.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "engine/toggle.h"
#include "startup/loginNotes.h"
#include "startup/serviceReply.h"

using namespace LoginNotes;
using Tarn::CommonVariable;

namespace {

constexpr float patience = 5;  // seconds; a reply that comes later counts as none

}  // namespace

// --- Agreement ---

void Login::checkAgreementState(std::function<void()> callback) {
  HOTFIX(this, callback);
  // Without a stored number the default of -1 is lower than any version from 0 up, so a first
  // offer is shown.
  agreeVersion = int(Settings::getInt("agreementVersion", -1));
  // Set before the request goes out: frame() runs it down, and onAgreementCallback() takes zero or
  // less as too late.
  timeout = patience;
  afterAgreement = std::move(callback);
  report("CheckAgreement", "检测用户协议");
  askRouteService("agreement", nlohmann::ordered_json::object(), &Login::onAgreementCallback);
}

void Login::onAgreementCallback(std::string ret) {
  HOTFIX(this, ret);
  try {
    // No text and a late text end alike in a box whose button calls checkAgreementState() with the
    // same callback, which starts the five seconds afresh.
    if (ret.empty() || timeout <= 0) return showNetError(afterAgreement);
    const ServiceReply reply(ret);
    const int version = int(reply.number("version"));
    CommonVariable::agreementDetails = reply.text("content");
    // With 3 stored and 4 offered the text is shown; with 4 stored onClickAgree() runs without a
    // question and goes on to the notices.
    if (agreeVersion < version) {
      showAgreement(CommonVariable::agreementDetails, 0);
    } else {
      onClickAgree();
      if (afterAgreement) afterAgreement();
    }
    // Set only now, because the comparison needs the old number. From here on the member holds the
    // offered version, which onClickAgree(), onClickAgreeOK() and agreed() write to the settings.
    // A refusal writes nothing, so the stored number stays behind and the next check shows the
    // text again.
    agreeVersion = version;
  } catch (const ServiceReply::Unreadable& problem) {
    OrlDebug::LogException(problem);
    showNetError(afterAgreement);
  }
}

void Login::showNetError(std::function<void()> callback) {
  HOTFIX(this, callback);
  showBox(false, "提示", "网络连接失败，请点击确定重试。",
          mine([this, callback] { checkAgreementState(callback); }));
}

// The player must choose; the buttons may have to wait.
void Login::showAgreement(std::string content, float time) {
  HOTFIX(this, content, time);
  openAgreement(content, true);
  // A time of 0 lets him answer at once; with a longer one frame() keeps calling
  // countDownAgreement() until it is used up.
  agreementConfirmTime = time;
  countDownAgreement(0);
}

// The player reads it again.
void Login::showAgreement() {
  HOTFIX(this);
  openAgreement(CommonVariable::agreementDetails, false);
  agreementTip->setText("确定");
}

void Login::openAgreement(const std::string& content, bool mustChoose) {
  agreementContent->setText(content);
  agreementConfirm->object().setActive(mustChoose);
  agreementCancel->object().setActive(mustChoose);
  agreementOk->setActive(!mustChoose);
  agreementNo->setActive(!mustChoose);
  agreementNode->setActive(true);
  agreementScrollRect->toStart();
  report("ShowAgreement", "展示用户协议");
}

void Login::countDownAgreement(float seconds) {
  agreementConfirmTime = std::max(agreementConfirmTime - seconds, 0.0f);
  const bool waiting = agreementConfirmTime > 0;
  // The cast drops the fraction: with 2.7 seconds left the button shows 2.
  agreementTip->setText(waiting ? str("同意(", int(agreementConfirmTime), ")") : "同意");
  agreementConfirm->interactable = agreementCancel->interactable = !waiting;
}

void Login::onClickAgree() {
  HOTFIX(this);
  Settings::setInt("agreementVersion", agreeVersion);
  agreementNode->setActive(false);
  loginBox->setActive(false);
  loginToggle->object().setActive(true);
  loginToggle->setOn(true);
  // With true, showToNext() follows at once if no notice can be shown; otherwise
  // onClickNoticeConfirm() calls it.
  checkUpdateNotice(true);
  report("ClickAgreeAgreement", "点击同意协议");
}

void Login::onClickAgreeCancel() {
  HOTFIX(this);
  agreementNode->setActive(false);
  loginBox->setActive(true);
  loginToggle->object().setActive(true);
  loginToggle->setOn(false);
  report("ClickCancelAgreement", "点击协议Cancel");
}

// Unlike onClickAgree() this asks for no notices and leaves loginBox as it is.
void Login::onClickAgreeOK() {
  HOTFIX(this);
  Settings::setInt("agreementVersion", agreeVersion);
  loginToggle->setOn(true);
  agreementNode->setActive(false);
  report("ClickOkAgreement", "点击协议OK");
}

void Login::onClickAgreeNo() {
  HOTFIX(this);
  agreementNode->setActive(false);
  loginToggle->object().setActive(true);
  loginToggle->setOn(false);
  report("ClickNOAgreement", "点击协议NO");
}

void Login::onAgreementValueChanged() {
  HOTFIX(this);
}

// --- Notices ---

void Login::checkUpdateNotice(bool needNext) {
  HOTFIX(this, needNext);
  // Kept in a member because the reply arrives in a later call, which has to know whether to lead
  // on.
  noticeLeadsOn = needNext;
  timeout = patience;
  report("CheckNotice", "检测公告");
  askRouteService("updateNotice", nlohmann::ordered_json::object(), &Login::onNoticeCallback);
}

void Login::onNoticeCallback(std::string ret) {
  HOTFIX(this, ret);
  const bool inTime = !ret.empty() && timeout > 0;
  // A notice on show stops the way here until it is confirmed. Without one, a check made on the
  // way in goes on to showToNext(), while one started by onClickNotice() changes nothing.
  if (!(inTime && showNotice(ret)) && noticeLeadsOn) showToNext();
}

bool Login::showNotice(const std::string& list) {
  // Told not to throw, the parser returns a discarded value for broken text, and that is no array
  // either.
  const auto notices = nlohmann::json::parse(list, nullptr, false);
  if (!notices.is_array()) return OrlDebug::LogError("the list of notices can't be read"), false;
  if (notices.empty()) return false;
  try {
    const ServiceReply first(notices[0].dump());
    // Both texts are read before either label is written, so a failure here leaves the old notice
    // whole.
    const std::string title = first.text("t"), content = first.text("c");
    updateNotice->find("TitleImage/title")->get<Text>()->setText(title);
    updateNotice->find("msgview/Viewport/Content")->get<Text>()->setText(content);
  } catch (const ServiceReply::Unreadable& problem) {
    return OrlDebug::LogException(problem), false;
  }
  // Hidden only while it isn't needed: agreed() shows it again when it is found unticked.
  loginToggle->object().setActive(false);
  updateNotice->setActive(true);
  return true;
}

void Login::onClickNotice() {
  HOTFIX(this);
  checkUpdateNotice(false);
}

void Login::onClickNoticeConfirm() {
  HOTFIX(this);
  showToNext();
  updateNotice->setActive(false);
  agreementNode->setActive(false);
  report("ClickNoticeConfirm", "点击公告确认");
}
