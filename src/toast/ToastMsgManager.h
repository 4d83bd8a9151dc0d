#pragma once

#include "toast/MessageBox.h"
#include "toast/ToastHandler.h"

// The toast layer of the login screens.
class ToastMsgManager : public Component {
 public:
  using Action = MessageBox::Action;

  static Ref<ToastMsgManager> instance;
  static Ref<ToastMsgManager> GetInstance();

  void CreateToast(std::string str, Action action, int msgid, bool playSound);
  void ToastMove(float speed);
  void showMsgBox(int type, std::string title, std::string content, Action callback, Action cancel,
                  std::string confirmtip);

  void created() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  Bound<SceneObject> toast;
  Bound<MessageBox> ownMessageBox;
  ToastLines lines;
};
