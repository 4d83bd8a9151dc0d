#pragma once

#include <deque>

#include "engine/object.h"

class Dropdown;
class InputField;
class ScrollView;

// The log inside the game: by type, searched, copied and cleared.
class CustomConsolePanel : public Component {
 public:
  void updateLogShow();  // opens and closes it
  void onTypeChanged();
  void onFindString();
  void clearFindString();
  void clearLog();
  void CopyString();
  void addText();

  void started() override;
  void frame(float) override { addText(); }
  static void members(Class&);

 private:
  void destroyCells();

  Bound<SceneObject> logpannel, clearfindbtn, content, tcell;
  Bound<Dropdown> listtype;
  Bound<ScrollView> scrollRect;
  Bound<InputField> find;
  std::deque<Ref<SceneObject>> celllist;  // the oldest first
};
