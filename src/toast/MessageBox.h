#pragma once

#include "engine/text.h"

// A panel with a title, a text, and one button or two.
class MessageBox : public Component {
 public:
  enum BoxType { OK, OK_OR_CANCEL };
  using Action = std::function<void()>;

  // Empty texts give "提示" and "确定". A box that is open is replaced.
  void show(int type, std::string title, std::string content, Action callback, Action cancel,
            std::string confirmtip, bool fromCharge = false);
  void onConfirm();
  void onCancel();
  void onClose();

  void hidden() override;
  static void members(Class&);

 private:
  void closeWith(Action action);

  Bound<SceneObject> btnOK, btnConfirm, btnCancel;
  Bound<Text> title, content, recharge, confirmTip, okTip;
  Action callback, cancel;
};
