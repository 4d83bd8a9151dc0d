#pragma once

#include "ui/PopUpWindow.h"

class Text;

// The bubble over a cell that says what the thing in it is.
class ItemMessageManager : public PopUpWindow {
 public:
  static Ref<ItemMessageManager> instance;

  enum Kind : int { item, buff, monthlyCard };
  int itemid = 0;

  void initItemMessage(int itemid, int type);
  void Close();

  void created() override;
  static void members(Class&);

 protected:
  void appears() override;
  void closed() override;

 private:
  Bound<Text> itemName, messageTxt;
  Bound<SceneObject> board;
};
