#pragma once

#include "engine/object.h"
#include "game/Welfare.names.h"

class Button;
class Text;

// A day of the calendar.
class SignCell : public Component {
 public:
  Shared<const SignInfo> info;

  void InitSignCell(const SignInfo& day);
  void InitLastTimer();  // this missed day can be made up for
  void press();
  void btnGet();
  void btnSigNature();
  void OpenItemMessage();  // what the day brings

  static void members(Class&);

 private:
  void makeUp();

  Bound<SceneObject> shade, check, canReceive, signature, btnDouble;
  Bound<Button> btnSign;
  Bound<Text> day;
};
