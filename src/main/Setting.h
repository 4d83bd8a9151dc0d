#pragma once

#include "net/awaited.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class Image;
class InputField;
class Slider;
class Text;

// The settings window: who plays here, the sound, help, and the way out of the game.
class Setting : public BaseWindow {
 public:
  static Ref<Setting> instance;

  Setting() { asks = Asks::ByItself; }
  void updateUserInfo();
  void askAgain() override { updateUserInfo(); }  // the login has brought it
  void UpdateHead(int headId);                    // -1 for the player's own

  void onClickSHAKESwitch();
  void onClickBGMSwitch();
  void onClickCLIPSwitch();
  void onBgmSlider();  // moved by the player
  void onClipSlider();

  void onClickClose();
  void onClickNameEdit();
  void onClickHead();
  void onClickShowAgreement();
  void hideAgreement();
  void onClickShowExchange();
  void hideExchange();
  void onClickSendExchange();
  void onClickCopy(int msgId);  // 0 the phone number, 1 the chat group, 2 the player's id
  void onLogout();              // asks first
  void onQuit();                // likewise
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  // Takes back what the features keep of the player who leaves: one list, in Setting.staticClear.cpp. It may
  // run twice in a row.
  static void StaticClear();

  void started() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void closed() override;

 private:
  // One kind of sound: its switch and volume, and what shows them.
  struct Sound {
    bool& on;
    float& volume;
    Slider& slider;
    SceneObject &onMark, &offMark;
    Text& word;
    void (*apply)(float volume);
    void show() const;
    void flip() const;
    void moved() const;
  };
  Sound music(), effects();
  void showShake();

  Bound<Slider> bgmSlider, clipSlider;
  Bound<SceneObject> bgmOn, bgmOff, clipOn, clipOff, shakeOn, shakeOff;
  Bound<Text> bgmSwitchTxt, soundSwitchTxt;
  Bound<Image> headImg, expProgress;
  Bound<Text> townName, level, exp, idCode, versionName, phoneNum, qqGroupNum, agreementTip;
  Bound<SceneObject> agreementNode, exchangeNode;
  Bound<InputField> exchangeCode;
  Net::Awaited exchange;
};
