#pragma once

#include <vector>

#include "engine/component.h"
#include "engine/sprite.h"
#include "game/Exchange.names.h"

class Image;

// An order on the express station's small map: who waits there, and whether the goods are in store.
class ExpressCell : public Component {
 public:
  void checkData(Shared<const ExpressInfo> info);
  bool checkCanFinish();  // shows it, too
  Shared<const ExpressInfo> getInfo() const;
  static bool inStore(const ExpressInfo& info);
  void setSecState(bool on);
  void onClick();
  void updateCD();
  void updateState();

  void frame(float seconds) override;
  static void members(Class&);

 private:
  void showHead();

  Bound<Image> headIcon, baseBoard;
  Bound<SceneObject> secTag;  // marks the chosen one
  Sprite boardCanFinish, boardCannotFinish, boardCD, cdHeadSprite;
  std::vector<Sprite> headSprites;  // the first is that of common customers
  Shared<const ExpressInfo> info;
  bool sendtag = false;  // the next order has been asked for
};
