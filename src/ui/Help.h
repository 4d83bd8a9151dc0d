#pragma once

#include "ui/PopUpWindow.h"

class Text;

// The rules of a feature, behind its question mark.
class Help : public PopUpWindow {
 public:
  Bound<Text> Tip;
  Bound<SceneObject> board;  // as high as the text needs

  void show(int type);  // a TipType

  static void members(Class&);
};

// Opens it, on the main screen.
void showHelp(int type);
