#pragma once

#include <vector>

#include "game/Mail.names.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class Image;
class MailCell;
class Text;

// The letters that the server keeps for the player, with what is attached to them.
class MailBox : public BaseWindow {
 public:
  static Ref<MailBox> instance;
  static Ref<MailCell> current;  // the letter on show

  int maxnum = 20;  // letters that are shown
  std::string exchangeCode;

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void Clear();
  // Asks for a new state of these letters, unless another one was asked for just now.
  static void request(const std::vector<int>& letters, int state);

  void askAgain() override;
  void updateMailList(Shared<const MailListRes> reply);
  void showMail(Shared<const MailInfo> info);
  void updateMailState(Shared<const MailHandleRes> handleRes);
  void onGetExitem();
  void onAllGet();
  void onAllDelete();
  void onClose();
  void onClickCopyExchangeCode();
  void onClickShowQRCode(bool flag);
  void onClickScreenCapture();

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  std::vector<Ref<MailCell>> shownCells() const;
  void countUnread();
  void showExchange(const std::string& annex);
  void showBonus(const MailInfo& info);

  std::vector<Shared<const MailInfo>> mailList;
  Bound<SceneObject> mailNode, noneNode, noneTip, mailListContent, msgNode, msgNoneNode;
  Bound<SceneObject> bonusNode, mailBonusContent, btnMailBonusGet, exchangeNode, qrNode, qrBtnCapture;
  Bound<Text> mailNum, unreadNum, title, mailMsgContent, fromText, expireTime, date;
  Bound<Text> exchangeCodeText, qrTitleText, qrTimeText, qrPhoneText, qrExchangCodeText;
  Bound<Image> qrCordeImage;
};
