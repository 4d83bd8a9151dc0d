#pragma once

#include "ui/BaseWindow.h"

class HeadEdit;
class Image;

// A picture that a player can be known by.
class HeadCell : public Component {
 public:
  int headId = 0;
  std::string headUrl;
  Ref<HeadEdit> manager;  // the window that chooses among heads, if the cell is there for that

  bool init(int id, std::string url, Ref<HeadEdit> manager);  // false without a picture
  void onSelect();
  void unSelect();
  int HeadId();

  static void members(Class&);

 private:
  Bound<Image> board, head;
};
