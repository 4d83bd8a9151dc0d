/*
 * Runs the login window: its start, the switching between the account, register and reset boxes,
 * the countdowns and the checks on what is typed. started() calls init(), which puts the window in
 * its first state and asks about the agreement; showToNext() later offers the ways to log in.
 * loginLogic() takes the typed text through the consent and the checks before it sends anything.
 * Two members hold off further presses through switching(): waitforback while a deciding reply is
 * due, and btncdtime for a second after a press. frame() counts the times down, and other steps
 * read them.
 */
#include "startup/Login.h"

#include <array>

#include "core/CommonVariable.h"
#include "core/LoadExcelData.h"
#include "core/MusicManager.h"
#include "core/OrlLogBackReport.h"
#include "core/UserData.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/tip.h"
#include "core/utils.h"
#include "engine/button.h"
#include "engine/device.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/scrollView.h"
#include "engine/settings.h"
#include "engine/text.h"
#include "engine/toggle.h"
#include "engine/utf.h"
#include "startup/LoginSession.h"
#include "startup/loginNotes.h"
#include "startup/secrets.h"

// The bare name showAgreement would fit two overloads, so its entry spells out both signatures.
MEMBERS(Login, LoginWidgets, waitforback, btncdtime, vcodecdtime, agreeVersion, isregister, toGameFlag, init,
        showToNext, GetID, updateProgress, onClickLogin, onClickRegister, onClickResetPwd, closePanel,
        closeResetPanel, closeLoginPanel, loginLogic, getLoginRecord, setPwdVisible, clearIDMsg, clearPWDMsg,
        clearRegisterIDMsg, clearRegisterPwdMsg, clearRegisterPhoneMsg, clearResetPwdMsg, clearResetPhoneMsg,
        onClickLogout, onClickCopyQQ, onClickCopyPhone, accountRegulationCheck, pwdRegulationCheck,
        phoneRegulationCheck, vCodeRegulationCheck, inputRegulation, initTolvan, initTolvanAD, initTaptap,
        autoLoginCheck, onClickLoginTolvan, onClickWXLogin, onClickTaptapLogin, onLogin, onWXResp,
        onSdkHttpCallback, onClickRequestVCode, onClickRequestResetPwd, checkAgreementState, showNetError,
        (showAgreement, void(), void(std::string, float)), onClickAgree, onClickAgreeCancel, onClickAgreeOK,
        onClickAgreeNo, onAgreementValueChanged, checkUpdateNotice, onClickNotice, onClickNoticeConfirm,
        OnInputFieldValueChang, ncNameRegulationCheck, ncCodeRegulationCheck, onClickRequestRealnameCheck,
        autoRealnameNext, onCloseNameCheckWnd, leaveNameCheck, showNcAgreementWnd, setNcAgreementWnd,
        onGameHttpLoginCallback, toGameScene, clearToken, onAgreementCallback, onNoticeCallback,
        onRealnameCallback, onVCodeCallback, onResetPwdCallback, agreementConfirmTime, timeout, recordID)

using namespace LoginNotes;
using Tarn::CommonVariable;
using Tarn::UserData;

namespace {

void switchOff(const std::vector<Ref<SceneObject>>& objects) {
  for (const Ref<SceneObject>& one : objects) one->setActive(false);
}

void empty(const std::vector<Ref<InputField>>& inputs) {
  for (const Ref<InputField>& one : inputs) one->setText("");
}

}  // namespace

void Login::started() {
  OrlLogBackReport::Init(CommonVariable::orlAppId, CommonVariable::channel, str(CommonVariable::versionCode),
                         CommonVariable::versionName);
  LoginSession::initListener();
  loginToggle->setOn(false);
  exBtnList->setActive(false);
  init();
  initTolvanAD();
}

void Login::init() {
  HOTFIX(this);
  instance = this;
  // Has to come before checkAgreementState(), which sets timeout to its full span; zeroed after
  // that, the reply would count as late.
  timeout = vcodecdtime = 0;
  waitforback = false;
  switchOff(
      {&loginToggle->object(), loginBox, registerBox, resetPwdBox, NameCheckWnd, ncAgreementWnd, toNextTip});
  ncAgreementToggle->setOn(false);
  recordToggle->setOn(true);
  countDownCode(0);
  versionName->setText("版本:" + CommonVariable::versionName);
  // No callback is needed at the start, since onClickAgree() leads on by way of the notices;
  // onAgreementCallback() tests for an empty one before calling it.
  checkAgreementState(nullptr);
  recordID = Settings::getText("ID");
  playMusicWhenKnown();
  report("UIInitOver", "登录场景初始化完成");
}

// The first login window of a run comes before the tables.
Routine Login::playMusicWhenKnown() {
  // playMusic() looks up its track in a table, so it has to wait for them; init() goes on
  // meanwhile.
  co_await until([] { return LoadExcelData::finished; });
  playMusic();
}

void Login::playMusic() {
  MusicManager& music = MusicManager::GetInstance();
  UserData::initVolumeData();
  music.LoadSound();
  // If the table has no such row, no music is started and the login goes on.
  if (const auto row = SoundEffectJsonData::getItemData(Sound::bgmLogin)) music.PlayBkMusic(row->f_effect);
}

// Whoever fetches the code leaves the game for it, and the time goes on.
void Login::frame(float seconds) {
  const float passed = lap.next();
  // The wait for a code runs on the lap, the other countdowns on the seconds of the frame.
  if (vcodecdtime > 0) countDownCode(passed);
  if (btncdtime > 0) btncdtime -= seconds;
  if (agreementConfirmTime > 0) countDownAgreement(seconds);
  if (nameTxt->active()) nameConfirmBtn->interactable = !nameTxt->text().empty();
  // Stops at or just below zero: 0.01 left and a frame of 0.02 give -0.01. Readers therefore test
  // for <= 0 or > 0, not for exactly 0.
  if (timeout > 0) timeout -= seconds;
  // Once the box has been empty, whatever stands in it next was typed by the player and may be
  // shown to him.
  if (psText->text().empty()) passwordKept = false;
}

void Login::showToNext() {
  HOTFIX(this);
  exBtnList->setActive(true);
  exBtnList->find("btnLogout")->setActive(!Secrets::get("accountToken").empty());
  exBtnList->find("btnService")->setActive(false);
  toNextTip->setActive(true);
}

void Login::updateProgress(int progress) {
  HOTFIX(this, progress);
  downloadprogress->setText(str(progress, "%"));
}

// --- The three boxes ---

void Login::onClickLogin() {
  HOTFIX(this);
  if (switching()) return;
  switchOff({registerBox, resetPwdBox, toNextTip});
  loginBox->setActive(true);
  loginToggle->object().setActive(true);
  recordToggle->object().setActive(true);
  empty({idText, psText});
  // Comes after the boxes are emptied, or the remembered account and password would be wiped
  // again.
  getLoginRecord();
  // Back to dots each time the box opens, as the player may have left it readable and a kept
  // password may just have been filled in.
  setReadable(*psText, *pwdVisible, false);
  report("ClickToLogin", "打开账号登录界面");
}

void Login::onClickRegister() {
  HOTFIX(this);
  if (switching()) return;
  // The toggle goes out of sight but still counts: loginLogic(0) asks agreed(), which shows it
  // again if it isn't ticked.
  switchOff({loginBox, resetPwdBox, &loginToggle->object()});
  registerBox->setActive(true);
  empty({registerIdText, registerPwdText, registerPhoneNumText, registerVCodeText});
  report("ClickToRegister", "点击注册按钮");
}

void Login::onClickResetPwd() {
  HOTFIX(this);
  if (switching()) return;
  loginBox->setActive(false);
  resetPwdBox->setActive(true);
  empty({resetPwdText, resetPhoneNumText, resetVCodeText});
  report("ClickToResetPwd", "打开重置密码界面");
}

void Login::closePanel() {
  HOTFIX(this);
  if (switching()) return;
  switchOff({registerBox, resetPwdBox});
  loginBox->setActive(true);
  // onClickRegister() has hidden the toggle, so it must be restored here. onClickResetPwd() leaves
  // it alone, and so does closeResetPanel().
  loginToggle->object().setActive(true);
  report("ClickBackToLoginPanel", "点击返回登录界面");
}

void Login::closeResetPanel() {
  HOTFIX(this);
  if (switching()) return;
  resetPwdBox->setActive(false);
  loginBox->setActive(true);
  report("CancelResetPwd", "取消重置密码");
}

void Login::closeLoginPanel() {
  HOTFIX(this);
  if (switching()) return;
  loginBox->setActive(false);
  showToNext();
}

// The box to be ticked may be on another page. Whoever goes on with it ticked has agreed, also if he had
// refused before.
bool Login::agreed() {
  if (loginToggle->on()) return Settings::setInt("agreementVersion", agreeVersion), true;
  loginToggle->object().setActive(true);
  tip(Tip::agreeFirst);
  return false;
}

void Login::loginLogic(int type) {
  HOTFIX(this, type);
  if (switching()) return;
  // Set before the checks, so a press that is turned down also blocks the next one for a second.
  btncdtime = 1;
  if (!agreed()) return;

  const bool toRegister = type == 0;
  const std::string account = (toRegister ? registerIdText : idText)->text();
  const std::string password = (toRegister ? registerPwdText : psText)->text();
  std::string why;
  // The checks stop at the first failure, so the player is told one reason, that of the topmost
  // wrong field.
  if (!accountRegulationCheck(account, why) || !pwdRegulationCheck(password, why)) return say(why);
  if (toRegister && (!phoneRegulationCheck(registerPhoneNumText->text(), why) ||
                     !vCodeRegulationCheck(registerVCodeText->text(), why)))
    return say(why);

  // Set only when all checks have passed; a return above with this set would leave the buttons
  // blocked with no reply on its way.
  waitforback = true;
  if (toRegister) return sendRegistration(account, password);
  if (recordToggle->on()) remember(account, password);
  // Unticked, the kept password is overwritten with nothing, while the account under "ID" is left
  // as it is.
  if (!recordToggle->on()) Secrets::set("PW", "");
  Settings::setText("LoginToggle", recordToggle->on() ? "true" : "false");
  sendLogin(account, password);
}

void Login::getLoginRecord() {
  HOTFIX(this);
  recordID = Settings::getText("ID");
  // The boxes stay as onClickLogin() emptied them, but recordID has been read by then, so GetID()
  // still gives the last account.
  if (Settings::getText("LoginToggle") != "true") return recordToggle->setOn(false);
  idText->setText(recordID);
  psText->setText(Secrets::get("PW"));
  // Also set when no password was stored; the box is then empty and frame() takes it back.
  passwordKept = true;
}

// --- Small controls ---

void Login::setReadable(InputField& input, Image& eye, bool readable) {
  input.content = readable ? Content::Any : Content::Password;
  input.setText(input.text());  // shows it the new way
  eye.sprite = readable ? visibleSp : invisibleSp;
  eye.setNaturalSize();
}

// Whoever sits here now may log in with the kept password, but not read it.
void Login::setPwdVisible(int type) {
  HOTFIX(this, type);
  // The arrays below are indexed without a check, and their order must match the numbers: 0
  // account, 1 register, 2 reset.
  if (type < 0 || type > 2) return;
  // The kept password is dropped before the field turns readable, so the eye opens on an empty
  // box.
  if (type == 0 && passwordKept) psText->setText("");
  InputField& input = **std::array{&psText, &registerPwdText, &resetPwdText}[type];
  Image& eye = **std::array{&pwdVisible, &registerPwdVisible, &resetPwdVisible}[type];
  // The field's present content serves as the state: hidden turns readable, readable turns hidden.
  setReadable(input, eye, input.content == Content::Password);
  input.focus();
}

void Login::clear(InputField& input) {
  // While a reply is awaited the fields keep what was sent.
  if (!waitforback) input.setText("");
}
void Login::clearIDMsg() {
  HOTFIX(this);
  clear(*idText);
}
void Login::clearPWDMsg() {
  HOTFIX(this);
  clear(*psText);
}
void Login::clearRegisterIDMsg() {
  HOTFIX(this);
  clear(*registerIdText);
}
void Login::clearRegisterPwdMsg() {
  HOTFIX(this);
  clear(*registerPwdText);
}
void Login::clearRegisterPhoneMsg() {
  HOTFIX(this);
  clear(*registerPhoneNumText);
}
void Login::clearResetPwdMsg() {
  HOTFIX(this);
  clear(*resetPwdText);
}
void Login::clearResetPhoneMsg() {
  HOTFIX(this);
  clear(*resetPhoneNumText);
}

void Login::onClickCopyQQ() {
  HOTFIX(this);
  Device::copyText(CommonVariable::QQGroupNum);
  tip(Tip::copied);
}

void Login::onClickCopyPhone() {
  HOTFIX(this);
  Device::copyText(CommonVariable::CSPhoneNum);
  tip(Tip::copied);
}

// --- What may be typed ---

namespace {

bool fits(const std::string& text) {
  // Counts characters, not bytes: two Chinese characters and three digits take 9 bytes in UTF-8
  // but have length 5, which is too short.
  const int length = Utf::length(text);
  return length >= 6 && length <= 20;
}

// Whether a text passes; `msg` says why it doesn't.
bool check(const std::string& text, bool passes, const char* whenEmpty, const char* otherwise,
           std::string& msg) {
  // On success msg is left untouched, so callers should read it only after a false. An empty text
  // fails even if passes is true.
  if (passes && !text.empty()) return true;
  msg = text.empty() ? whenEmpty : otherwise;
  return false;
}

}  // namespace

bool Login::accountRegulationCheck(std::string account, std::string& msg) {
  HOTFIX_VALUE(account, msg);
  return check(account, fits(account), "账号不能为空", "账号格式错误，应由6-20位数字或字母组成", msg);
}

bool Login::pwdRegulationCheck(std::string pwd, std::string& msg) {
  HOTFIX_VALUE(pwd, msg);
  // The unsigned type matters: the first byte of 密 is 229, but as a signed char it would be -27
  // and pass as less than 128.
  const bool plain = std::all_of(pwd.begin(), pwd.end(), [](unsigned char c) { return c < 128; });
  return check(pwd, fits(pwd) && plain, "密码不能为空", "密码格式错误，应由6-20位数字字母或半角符号组成",
               msg);
}

bool Login::phoneRegulationCheck(std::string phone, std::string& msg) {
  HOTFIX_VALUE(phone, msg);
  return check(phone, fits(phone) && utils::isNumber(phone), "手机号码不能为空", "手机号码格式错误", msg);
}

bool Login::vCodeRegulationCheck(std::string code, std::string& msg) {
  HOTFIX_VALUE(code, msg);
  // Any text that isn't empty passes, so the second message is never used; whether the code is
  // right is not judged here.
  return check(code, true, "验证码不能为空", "", msg);
}

bool Login::inputRegulation(std::string& msg) {
  HOTFIX_VALUE(this, msg);
  // The second check runs only if the first passes, so msg keeps the reason of the first failure.
  return accountRegulationCheck(idText->text(), msg) && pwdRegulationCheck(psText->text(), msg);
}
