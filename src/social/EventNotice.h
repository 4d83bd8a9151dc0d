#pragma once

#include "engine/routine.h"
#include "game/Notice.names.h"
#include "net/msgId.h"
#include "ui/BaseWindow.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class Image;
class NoticeCell;
class Text;
class Toggle;

// The board of events: a picture, and a present for those who look. It opens by itself when the town has
// appeared, unless the player has had enough of it for the day.
class EventNotice : public BaseWindow {
 public:
  struct State {
    enum : int { Unread = 1, Read, Claimed, Gone };
  };

  static Ref<EventNotice> instance;
  static Ref<NoticeCell> current;
  inline static Shared<const NoticeInfo> currentInfo;
  inline static bool autoshow = false;  // the list that is on its way is shown in any case

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void Clear();
  static void request(int notice, int state);

  EventNotice() { asks = Asks::ByItself; }
  bool Autoshow() const { return autoshow; }
  void checkNotice(bool automatic);
  void updateNoticeList(Shared<const NoticeListRes> list);
  void showNotice(Shared<const NoticeInfo> info);
  void loadImageFromUrl(std::string url);
  Routine DownloadImage(std::string url);
  void updateNoticeState(Shared<const NoticeHandleRes> noticeHandleRes);
  void onGet();
  void OnNext();
  void onClose();
  void SetAutoTag();
  void askAgain() override;

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void closed() override;

 private:
  void showNothing();
  void draw(const NoticeInfo& info);
  void showPanel(bool on);
  void showMessage(const std::string& text);

  inline static bool checking = false;  // the list that is on its way opens the window
  Routine imgloadRoutine;
  bool needShowActivityNode = false;  // the notice has a panel of its own
  bool pictureLost = false;
  Bound<Toggle> autoTag;
  Bound<Text> message;
  Bound<SceneObject> eventImg, bonusContent, exNode, btnNextBase, btnCloseBase, activityParent,
      noticeListNode, noticeListContent, msgNode;
  Bound<Image> msgPicture;
};
