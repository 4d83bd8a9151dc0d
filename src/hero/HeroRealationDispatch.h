#pragma once

#include "engine/object.h"

class HeroModelCard;
class Text;
class heroCard;

// The heroes who can come to one of the places in a building.
class HeroRealationDispatch : public Component {
 public:
  static Ref<HeroRealationDispatch> instance;

  void UpdateHeroList(int infoId);  // who is at that place now, or -1
  void refresh();                   // if it is open
  void onSelectCard(Ref<heroCard> target);
  void show(Ref<heroCard> target);  // what he can do, and with whom; none empties it
  void CloseDispatch();

  void created() override;
  static void members(Class&);

 private:
  int place = -1;  // who was there when it was opened
  Ref<heroCard> currentCard;
  Bound<SceneObject> HeroContent, relationSkillContent, emptyNode;
  Bound<HeroModelCard> skillObj;
  Bound<Text> skillTip, relationSkillTip;
};
