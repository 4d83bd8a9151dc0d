#pragma once

#include "core/orderedMap.h"
#include "hero/HeroBaseUpdate.h"
#include "net/msg.h"

namespace Message {
class MessageEvent;
}  // namespace Message
class EffectsManager;
class HeroDisptch;
class HeroEditManager;
class HeroLevelUp;
class HeroRelationManager;
class Text;

// The player's heroes, as the server listed them last; and the window in which the player looks through them.
class HeroManagerPlus : public HeroBaseUpdate {
 public:
  static Ref<HeroManagerPlus> instance;

  // --- The roster, in HeroManagerPlus.roster.cpp ---
  inline static OrderedMap<int, std::shared_ptr<const HeroInfo>> heroInfos;
  inline static OrderedMap<int, std::shared_ptr<const HeroFavor>> heroFavors;  // by model
  using List = std::shared_ptr<const HeroInfosRes>;
  inline static List lastRes;

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void requestHeroList(int type);  // who asks; each may do so every 300 ms
  static void updateInfos(List heroInfosRes);
  static void updateRedDot(List Res);  // whether somebody can get a star; without a list, of the last one
  static void Clear();

  // --- The window ---
  void ShowWindow(int type, bool needEffect, Ref<UBuilding> building, Action callback, bool FromMainUI,
                  Action RequestCallback) override;
  void HideWindow(bool needEffect, Action callback, bool ControlBtn) override;
  void hide();
  void onClickHelp();
  void onClickEmploy();
  void onClickModels();    // all kinds of heroes
  void onClickRelation();  // their bonds
  void onClickEdit();      // all of them as cards, to raise or to sell them
  void showHeroTrain(int hero);
  void showLevelUpNode();
  void showStarUpNode();
  void CloseStarUpNode();
  void onClickUpgrade();

  void DefaultSelection(Ref<heroCellNode> CellCard) override;

  void created() override;
  void destroyed() override;
  static void members(Class&);

 private:
  void refresh();  // there is a new list

  Bound<SceneObject> btnLevelUp, btnLevelMax, btnStarUp, btnStarMax, reddot;
  Bound<HeroLevelUp> LevelUpNode;
  Bound<HeroDisptch> modelNode;
  Bound<HeroRelationManager> relationNode;
  Bound<HeroEditManager> editNode;

  bool canUpgrade = false;  // all that the next star costs is there
  Bound<SceneObject> starUpNode, starUpContent, starUpItem;
  Bound<EffectsManager> StarEffMang;
  Bound<Text> starUpNum, starNowSkill, starNextSkill;
};
