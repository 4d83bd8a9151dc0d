#pragma once

#include "engine/sprite.h"
#include "protocol/messages.h"
#include "ui/MessageBox.h"
#include "ui/ToastHandler.h"

class Achievement;
class loadingwait;

// The toast layer: short texts that fade away, and message boxes.
class ToastManager : public Component {
 public:
  using Action = MessageBox::Action;

  static Ref<ToastManager> Instance;
  static Ref<ToastManager> GetInstance();

  // Short forms that stand a missing layer: a text, or a row of the tip table.
  static void tip(const std::string& text);
  static void tip(int id);

  void CreatToast(std::string str, Action action, int msgid, bool playSound);
  void ToastMove(float speed);
  void showMsgBox(int type, std::string title, std::string content, Action callback, Action cancel,
                  std::string confirmtip, bool fromCharge);
  void showOwnMsgBox(int type, std::string title, std::string content, Action callback, Action cancel,
                     std::string confirmtip);

  // Celebrates a task, a new level or more land; `type` says which. The pop-up is made with the first one.
  Ref<Achievement> achievement;
  void showAchievement(int type, std::string Sprite, std::string Tip,
                       std::shared_ptr<const ItemShowRes> itemChangeRes);

  // The picture of a newly unlocked button flies to its place, and the button appears. In unlockFlight.cpp.
  void createGetItemTipFromUPDateLevel(Sprite itemIcon, Ref<SceneObject> positionFi, int id, Action callback);

  // The sign that the connection is lost. It stays for a second at least; `outtime` says that it won't
  // return.
  void updateNetState(bool connected, bool outtime);
  bool asks() const;  // a message box is open
  void Clear();
  void DestoryOthers();  // all that has gathered on the layer

  // Pop-ups that go when the player taps elsewhere; the map's camera asks once for each press.
  static void addBlankOffToast(Ref<SceneObject> toast);
  static void removeBlankOffToast(Ref<SceneObject> target);
  static void clearBlankOff();
  static void offBlankOffCheck();
  static void checkBlankOffUI(Vec2 touchpos);

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Bound<SceneObject> ToastPrefab, Parent;
  Bound<MessageBox> ownMessageBox;
  Ref<SceneObject> reconnecttip;
  Ref<loadingwait> loadingtip;
  Ref<MessageBox> messageBox;  // made when it is first needed, on the main screen where there is one
  bool connectoutflag = false;
  float connectcdtime = 0;  // seconds until the sign may go
  ToastLines lines;
};
