#pragma once

#include "engine/object.h"

class EffectsManager;
class Text;
class UBuilding;

// The base of every feature's window. The main screen makes, opens and closes them.
class BaseWindow : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr int pointerupID = 314155000;

  int type = -1;  // its number

  // Refused while a photo is taken, and within 300 ms. With a building the camera goes there first.
  // RequestCallback runs once the window is visible, callback when it has come to rest.
  virtual void ShowWindow(int type, bool needEffect, Ref<UBuilding> manager, Action callback, bool FromMainUI,
                          Action RequestCallback);
  virtual void HideWindow(bool needEffect, Action callback, bool ControlBtn);
  Ref<EffectsManager> GetEffmang();
  void setOpen(bool needEffect, Action callback, bool FromMainUI, Action RequestCallback);

  static void freeMain();  // the main screen is in use again; for when a window has closed

  static void members(Class&);

 private:
  Ref<EffectsManager> effMang;
};

// Stands in for a feature that is not there yet: says its name and closes.
class PlainWindow : public BaseWindow {
 public:
  Bound<Text> title;

  void show();  // for a panel of the main screen, which has no number
  void onClickClose();

  static void members(Class&);
};
