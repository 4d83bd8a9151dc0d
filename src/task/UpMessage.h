#pragma once

#include "engine/component.h"

class Figure;

// A panel of the pop-up that celebrates. Its picture jumps in and then goes on moving gently.
class UpMessage : public Component {
 public:
  void Show();

  static void members(Class&);

 private:
  Bound<Figure> board;
};
