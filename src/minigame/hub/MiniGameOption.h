#pragma once

#include <functional>

#include "engine/object.h"
#include "engine/sprite.h"

class Image;
class MiniGamePanel;
class Text;

// The panel over a running game: it is paused, a stage is finished or lost, or the player may be revived.
class MiniGameOption : public Component {
 public:
  using Action = std::function<void()>;
  enum OP_TYPE { FINISH, REVIVE, FAIL, PAUSE };

  Ref<MiniGamePanel> entry;  // whose vitality is shown
  int type = FINISH;

  void show(int type, Value data, Action cancel, Action back, Action confirm);
  void onClickCancel();  // beside the panel: goes on with a paused game
  void onClickBack();
  void onClickConfirm();  // next stage, retry or revive; the panel stays until the game refreshes the window

  void frame(float) override;
  static void members(Class&);

 private:
  Bound<Image> title;
  Bound<SceneObject> btnback, btnretry, btnnext, btnrevive, retrytip, scoretip;
  Bound<Text> vitnum, score, blanktip;
  std::vector<Sprite> titleSp;  // by type
  Action onCancel, onBack, onConfirm;
};
