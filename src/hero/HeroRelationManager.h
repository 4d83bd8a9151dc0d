#pragma once

#include "engine/object.h"
#include "ui/EffectsManager.h"

class HeroRelationListCell;
class Text;

// All bonds between heroes, and what each asks for.
class HeroRelationManager : public Component {
 public:
  static Ref<HeroRelationManager> instance;

  void show(Ref<EffectsManager> effMang);  // none for its own motion
  void Close();
  void onSelect(int relationId, Ref<HeroRelationListCell> cell);

  void created() override;
  static void members(Class&);

 private:
  Ref<HeroRelationListCell> currentRelation;
  Bound<EffectsManager> effMang;
  Bound<SceneObject> listContent, skillListContent;
  Bound<Text> mainSkill;
};

// A bond in the list, with its members.
class HeroRelationListCell : public Component {
 public:
  void init(int relationId);
  void setSelect(bool selected);
  void onClick();
  std::vector<std::string> getConList() const;  // what its members must reach
  std::string getDescribe() const;

  static void members(Class&);

 private:
  int relationId = 0;
  Bound<Text> title;
  Bound<SceneObject> listContent, secTag;
};
