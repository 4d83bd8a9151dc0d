#pragma once

#include "net/msg.h"
#include "ui/HeadCell.h"

namespace Message {
class MessageEvent;
}

// The window in which the player chooses the picture that others know him by.
class HeadEdit : public BaseWindow {
 public:
  Ref<HeadCell> currentCell;

  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void HideWindow(bool needEffect, Action callback, bool ControlBtn) override;
  void init();
  void select(Ref<HeadCell> cell);
  void onClickConfirm();
  void onClickClose();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void started() override;
  void destroyed() override;
  static void members(Class&);

 private:
  Bound<HeadCell> headCellPrefab;
  Bound<SceneObject> cellContent;
};
