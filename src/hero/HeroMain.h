#pragma once

#include <map>

#include "engine/object.h"
#include "protocol/messages.h"

class HeroModelCard;
class Text;

// Who works in a building, and the bonds between them.
class HeroMain : public Component {
 public:
  void UpdateHeroRelationList(std::shared_ptr<const HeroRelationBuildingRes> reply);
  void onSelectCard(Ref<HeroModelCard> target);  // none empties the texts
  bool hasModel(int model) const { return inBuildingHero.contains(model); }

  static void members(Class&);

 private:
  void UpdateDoing(const HeroRelationBuildingRes& reply);
  void showRelation(SceneObject& panel, const HeroRelationInfo& relation);

  std::map<int, std::shared_ptr<const HeroInfo>> inBuildingHero;  // by model
  Ref<HeroModelCard> currentModel;
  Bound<SceneObject> relationContent, DoingContent, detailNode, emptyNode;
  Bound<HeroModelCard> skillObj;
  Bound<Text> skillTip, relationSkillTip;
};
