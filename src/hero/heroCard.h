#pragma once

#include <vector>

#include "engine/object.h"
#include "engine/sprite.h"
#include "game/heroMsg.names.h"

class Image;
class Text;

// A hero who could come to work in a building, with the button that sends him, or calls him back.
class heroCard : public Component {
 public:
  Bound<Image> dispatch;  // the button

  void show(Shared<const HeroInfo> info);
  const Shared<const HeroInfo>& info() const { return currentCardInfo; }
  int ModelId() const;  // these are -1 before a hero is shown
  int InfoStar() const;
  int RelationId() const;
  void setSelect(bool sec);
  void onClickCard();
  void onClickDispatch();
  void onClickLeave();

  static void members(Class&);

 private:
  Shared<const HeroInfo> currentCardInfo;
  std::vector<Sprite> button;  // to send him, to let him change, to call him back
  Bound<Text> heroName, dispatchTip;
  Bound<Image> heroIcon;
  Bound<SceneObject> starboard, secTag;
};
