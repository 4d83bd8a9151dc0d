#pragma once

#include <map>

#include "engine/object.h"
#include "game/heroMsg.names.h"

class HeroModelCard;
class HeroRealationDispatch;
class Text;

// Who works in a building, and the bonds between them.
class HeroMain : public Component {
 public:
  static Ref<HeroMain> instance;

  Ref<HeroRealationDispatch> heroRealationDispatch;  // who could come

  void UpdateHeroRelationList(Shared<const HeroRelationBuildingRes> reply);
  void onSelectCard(Ref<HeroModelCard> target);
  void show(Ref<HeroModelCard> target);  // none empties the texts
  void UpdateDoing();                    // the places
  void DefaultSelection(Ref<HeroModelCard> card);
  void onClickDoing(int infoId);  // somebody for this place; -1 where nobody is
  bool hasModel(int model) const { return inBuildingHero.contains(model); }

  void created() override;
  static void members(Class&);

 private:
  using Hero = Shared<const HeroInfo>;
  void showRelation(SceneObject& panel, const HeroRelationInfo& relation);

  std::map<int, Hero> inBuildingHero;      // by model
  std::map<int, Hero> inBuildingHeroList;  // by place
  Ref<HeroModelCard> currentModel;
  Bound<SceneObject> relationContent, DoingContent, detailNode, emptyNode;
  Bound<HeroModelCard> skillObj;
  Bound<Text> skillTip, relationSkillTip;
};
