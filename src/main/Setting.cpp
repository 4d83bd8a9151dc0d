/*
 * Shows the player's profile with the sound and shake switches, and carries out what the buttons
 * ask for. Switches and sliders write straight into UserData, and saveSetting keeps the result
 * when the window closes or the player quits. music() and effects() build a short-lived Sound over
 * the stored values and their widgets, so both kinds share show, flip and moved. An exchange code
 * goes out in onClickSendExchange and its reply arrives in onDataRes. The return to the login
 * screen runs through leave.
 */
#include "main/Setting.h"

#include "building/UBuilding.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/MusicManager.h"
#include "core/UserData.h"
#include "core/ids.h"
#include "core/parse.h"
#include "core/tables/general.h"
#include "core/tip.h"
#include "engine/device.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/slider.h"
#include "game/General.pb.h"
#include "main/MainButtonUi.h"
#include "main/UserInfo.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "startup/EventManager.h"
#include "toast/ToastManager.h"
#include "toast/ask.h"

using Tarn::CommonVariable;
using Tarn::UserData;

MEMBERS(Setting, BaseWindow, instance, updateUserInfo, UpdateHead, onClickSHAKESwitch, onClickBGMSwitch,
        onClickCLIPSwitch, onBgmSlider, onClipSlider, onClickClose, onClickNameEdit, onClickHead,
        onClickShowAgreement, hideAgreement, onClickShowExchange, hideExchange, onClickSendExchange,
        onClickCopy, onLogout, onQuit, StaticClear, bgmSlider, clipSlider, bgmOn, bgmOff, clipOn, clipOff,
        shakeOn, shakeOff, bgmSwitchTxt, soundSwitchTxt, headImg, expProgress, townName, level, exp, idCode,
        versionName, phoneNum, qqGroupNum, agreementTip, agreementNode, exchangeNode, exchangeCode, onDataRes)

Ref<Setting> Setting::instance;

namespace {

// The login music comes last because StaticClear also runs MusicManager::clear, which would
// otherwise come after the new track has started.
void leave() {
  if (const auto net = Net::NetManager::getInstance()) net->logout(true);
  CommonVariable::resetOver();
  ToastManager::clearBlankOff();
  Setting::StaticClear();
  if (const auto row = SoundEffectJsonData::getItemData(Sound::bgmLogin))
    MusicManager::GetInstance().PlayBkMusic(row->f_effect);
}

}  // namespace

void Setting::started() {
  instance = this;
  Tarn::MsgManager::AddListener(MSG::UseCodeRes, this);
}

void Setting::destroyed() {
  // Pairs with the AddListener in started, so that no reply is delivered to a window that is gone.
  Tarn::MsgManager::RemoveListener(MSG::UseCodeRes, this);
}

bool Setting::opens(Ref<UBuilding>) {
  music().show();
  effects().show();
  showShake();
  versionName->setText("版本:" + CommonVariable::versionName);
  phoneNum->setText("客服电话:" + CommonVariable::CSPhoneNum);
  qqGroupNum->setText("官方QQ群:" + CommonVariable::QQGroupNum);
  askAgain();
  return true;
}

void Setting::closed() {
  UserData::saveSetting();
}

// --- The player ---

void Setting::updateUserInfo() {
  HOTFIX(this);
  townName->setText(UserData::townName);
  level->setText(str("等级:", UserData::level));
  idCode->setText(str("身份码:", UserData::userId));
  // The part lies between 0 and 1, and the cast below cuts off the fraction: 150 of 400 gives
  // 0.375 and reads "37%". So "100%" appears only when the bar is full.
  const float part = UserInfo::progress(UserData::level, UserData::exp);
  expProgress->fillAmount = part;
  exp->setText(str(int(part * 100), "%"));
  UpdateHead(-1);
}

void Setting::UpdateHead(int headId) {
  HOTFIX(this, headId);
  // -1 stands for the head stored in UserData. An unknown id or a picture that can't be loaded
  // leaves the present picture in place.
  const auto head = DefaultHeadJsonData::getItemData(headId == -1 ? UserData::headId : headId);
  if (!head) return;
  if (const Sprite picture = AssetsManager::LoadHeroHeadSprite(head->F_url)) headImg->sprite = picture;
}

// --- Sound ---

Setting::Sound Setting::music() {
  // The first members are references into UserData, not copies, so what flip and moved assign is
  // stored at once. The widgets are dereferenced here and must be bound before the call.
  return {
      UserData::BGMSwitch, UserData::BGMVulome, *bgmSlider, *bgmOn, *bgmOff, *bgmSwitchTxt, [](float volume) {
        MusicManager::GetInstance().ChangeBKValue(volume);
      }};
}

Setting::Sound Setting::effects() {
  return {UserData::CLIPSwitch,
          UserData::CLIPVulome,
          *clipSlider,
          *clipOn,
          *clipOff,
          *soundSwitchTxt,
          [](float volume) { MusicManager::GetInstance().ChangeSoundValue(volume); }};
}

void Setting::Sound::show() const {
  onMark.setActive(on);
  offMark.setActive(!on);
  // Switched off, the slider drops to 0 while the stored volume stays untouched, so switching on
  // again can bring it back.
  slider.setValue(on ? volume : 0);
  word.setText(volume > 0 ? "开" : "关");
}

void Setting::Sound::flip() const {
  on = !on;
  // show must come before apply, which reads the slider that show has just set. With a volume of
  // 0.6, switching off applies 0 and switching on again applies 0.6.
  show();
  apply(slider.value());
}

// Whoever turns the sound up wants to hear it.
void Setting::Sound::moved() const {
  volume = slider.value();
  // Dragging to 0 leaves the switch as it was. From off, a drag to 0.3 stores 0.3 and switches on.
  if (volume > 0) on = true;
  onMark.setActive(on);
  offMark.setActive(!on);
  word.setText(volume > 0 ? "开" : "关");
  apply(volume);
}

void Setting::onClickBGMSwitch() {
  HOTFIX(this);
  music().flip();
}

void Setting::onClickCLIPSwitch() {
  HOTFIX(this);
  effects().flip();
}

void Setting::onBgmSlider() {
  HOTFIX(this);
  music().moved();
}

void Setting::onClipSlider() {
  HOTFIX(this);
  effects().moved();
}

void Setting::onClickSHAKESwitch() {
  HOTFIX(this);
  // Changes the value in memory only; closed() saves it.
  UserData::SHAKESwitch = !UserData::SHAKESwitch;
  showShake();
}

void Setting::showShake() {
  shakeOn->setActive(UserData::SHAKESwitch);
  shakeOff->setActive(!UserData::SHAKESwitch);
}

// --- Other windows, codes and copies ---

void Setting::onClickClose() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->closeSetting();
}

void Setting::onClickNameEdit() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->showNameEdit(false);
}

void Setting::onClickHead() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->showHeadEdit();
}

void Setting::onClickShowAgreement() {
  HOTFIX(this);
  // Filled at each opening, so it shows the text that CommonVariable holds by then.
  agreementTip->setText(CommonVariable::agreementDetails);
  agreementNode->setActive(true);
}

void Setting::hideAgreement() {
  HOTFIX(this);
  agreementNode->setActive(false);
}

void Setting::onClickShowExchange() {
  HOTFIX(this);
  // Removes the code typed at an earlier opening.
  exchangeCode->setText("");
  exchangeNode->setActive(true);
}

void Setting::hideExchange() {
  HOTFIX(this);
  exchangeNode->setActive(false);
}

void Setting::onClickSendExchange() {
  HOTFIX(this);
  const std::string code = trimmed(exchangeCode->text());
  // A code of nothing but blanks sends no request and leaves the input open.
  if (code.empty()) return;
  UseCodeReq request;
  request.set_code(code);
  exchange.send(request);
}

void Setting::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  // Only UseCodeRes is listened for, so msg needs no check. This ends the wait begun by
  // exchange.send.
  exchange.answered();
  hideExchange();
}

void Setting::onClickCopy(int msgId) {
  HOTFIX(this, msgId);
  // The order here is the meaning of msgId, so the buttons that pass 0, 1 or 2 depend on it.
  const std::string texts[] = {CommonVariable::CSPhoneNum, CommonVariable::QQGroupNum,
                               std::to_string(UserData::userId)};
  Device::copyText(msgId >= 0 && msgId < 3 ? texts[msgId] : "");
  if (const auto tip = TipJsonData::getItemData(Tip::copied); tip && ToastManager::Instance)
    ToastManager::Instance->CreatToast(tip->F_des, nullptr, 0, false);
}

// --- The way out ---

void Setting::onLogout() {
  HOTFIX(this);
  // leave is handed over as the action to take and is not called here.
  askPlayer("是否返回登录界面", &leave);
}

void Setting::onQuit() {
  HOTFIX(this);
  askPlayer("是否退出游戏", [] {
    // The window is still open, so closed() has not saved its changes yet. They must be stored
    // before the exit is called.
    UserData::saveSetting();
    EventManager::callExit();
  });
}
