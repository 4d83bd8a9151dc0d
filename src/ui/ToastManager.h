#pragma once

#include "ui/MessageBox.h"
#include "ui/ToastHandler.h"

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

  // The sign that the connection is lost: shown while it is, unless it is to be hidden.
  void updateNetState(bool connected, bool hide);
  bool asks() const;  // a message box is open

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Bound<SceneObject> ToastPrefab, Parent;
  Bound<MessageBox> ownMessageBox;
  Ref<SceneObject> netState;
  ToastLines lines;
};
