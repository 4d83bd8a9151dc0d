#pragma once

#include "main/HeadCell.h"
#include "net/msgId.h"

namespace Message {
class MessageEvent;
}

// The window in which the player chooses the picture that others know him by.
class HeadEdit : public BaseWindow {
 public:
  Ref<HeadCell> currentCell;

  void init();
  void select(Ref<HeadCell> cell);
  void onClickConfirm();
  void onClickClose();
  void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);

  void started() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  Bound<HeadCell> headCellPrefab;
  Bound<SceneObject> cellContent;
};
