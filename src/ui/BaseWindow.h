#pragma once

#include "ui/ServerView.h"

class EffectsManager;
class UBuilding;

// The base of every feature's window. The main screen makes, opens and closes them by their numbers.
// A window overrides what happens in its life, below. It can be opened anew while it stands, for another
// building; then it closes only once.
class BaseWindow : public ServerView {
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

  // The building for which it is open has changed.
  virtual void onBuildingUpgrade(bool /*islevelUp*/) {}
  virtual void resetCheckFlag() {}  // what it makes may have changed
  virtual void endDrag() {}         // whatever hangs on the finger would be left in the air

  // A window is on its way from the tap until it stands: the camera travels, the buttons make room, it
  // unfolds. The main screen and the town take no taps meanwhile.
  static bool isComing();
  static void recall();  // what is on its way doesn't come

  void close();  // as its row in the table of windows says; for the button in its corner

  void hidden() override;
  static void members(Class&);

 protected:
  virtual bool opens(Ref<UBuilding> /*building*/) { return true; }  // lays out what is seen first, or refuses
  virtual void appears() {}                                         // it can be seen from now on
  virtual void stands() {}                                          // its opening effect is over
  virtual bool closes() { return true; }                            // begins to close, or refuses
  virtual void closed() {}  // can't be seen any more; other windows may have pushed it away

  // When the opening asks the server, with askAgain(). A window that does so earlier, because it appears only
  // with the answer or was filled before, calls it by itself.
  enum class Asks { ByItself, WhenSeen, AtRest };
  Asks asks = Asks::WhenSeen;

  // The main screen and the map take touches again, unless another window is open. Comes by itself when a
  // window has refused to open or has closed.
  static void freeMain();

  bool mayOpen(int window, Ref<UBuilding> building);
  void show(bool needEffect, Action callback, bool FromMainUI, Action RequestCallback);

 private:
  void arrived();

  inline static Ref<BaseWindow> coming;
  inline static double comingSince = 0;
  inline static int recalls = 0;
  Ref<EffectsManager> effMang;
};
