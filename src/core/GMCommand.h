#pragma once

#include "engine/object.h"

class InputField;

// The testers' panel, which F12 opens: commands for the server, and a broken connection to try.
class GMCommand : public Component {
 public:
  void onClickGM();
  void open();  // comes again and again while the edge is held
  void OnClickClear();
  void sendGMCommand();
  void onClickNetTest();

  void frame(float) override;
  static void members(Class&);

 private:
  Bound<SceneObject> GmGameObject, GmSendBtn;
  Bound<InputField> GmInput;
};
