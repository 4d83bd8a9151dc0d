#pragma once

#include "engine/component.h"

class Image;
class Text;

// A reward that can be chosen.
class trainPrivilegeCell : public Component {
 public:
  void InitItem(int itemid);
  void Choose();                                    // a second time takes it back
  void UnChoose(Ref<trainPrivilegeCell> curryObj);  // unless it is this one
  void mark(bool chosen);
  int GetItemId() const;

  static void members(Class&);

 private:
  Bound<Image> item;
  Bound<Text> itemName;
  Bound<SceneObject> chooseTag;
  int itemid = -1;
};
