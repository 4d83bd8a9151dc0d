#pragma once

#include "engine/object.h"
#include "game/heroMsg.names.h"
#include "ui/EffectsManager.h"

class HeroModelCard;
class ScrollView;
class Text;

// All kinds of heroes, those first whom the player has: what they can do, where they work, and their bond.
class HeroDisptch : public Component {
 public:
  static Ref<HeroDisptch> instance;

  // With this one chosen, or else the first; those in exlist are left out. An update doesn't move the row.
  void show(int modelId, std::vector<int> exlist, bool update);
  void Close();
  void showModelSelect(Ref<HeroModelCard> target);
  void onSelectCard(Shared<const HeroInfo> info, Ref<SceneObject> target);
  void requestHeroList();
  void updateCardList();  // the player's own of that kind
  void updateRelationList(int relationId);

  void created() override;
  static void members(Class&);

 private:
  void showCard(SceneObject& card, const Shared<const HeroInfo>& hero);

  Ref<HeroModelCard> currentModel;
  Ref<SceneObject> currentCard;
  Bound<EffectsManager> effMang;
  Bound<ScrollView> modelRect;
  Bound<SceneObject> modelContent, cardContent, emptyNode, rdesContent, relationIcons;
  Bound<Text> cardAttrDes, cardSkill, cardRelationName;
};
