#pragma once

#include "core/orderedMap.h"
#include "game/heroMsg.names.h"
#include "hero/HeroBaseUpdate.h"
#include "net/awaited.h"
#include "net/msgId.h"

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
  inline static OrderedMap<int, Shared<const HeroInfo>> heroInfos;
  inline static OrderedMap<int, Shared<const HeroFavor>> heroFavors;  // by model
  inline static OrderedMap<int, bool> heroModels;                     // whom the player has
  using List = Shared<const HeroInfosRes>;
  inline static List lastRes;

  static void initListener();
  static void clearListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void requestHeroList(int type);  // who asks; each may do so every 300 ms
  static void updateInfos(List heroInfosRes);
  static void updateRedDot(List Res);  // whether somebody can get a star; without a list, of the last one
  static void updateLastRes(Shared<const HeroInfoUpdataRes> Res);
  static void Clear();

  static Shared<const HeroFavor> favorOf(int model);  // of a stranger, that of the first level
  static void requestStar(const HeroInfo& hero);      // the next one, if the player has what it costs

  // --- The window ---
  void hide();
  void onClickHelp();
  void onClickEmploy();
  void onClickModels();    // all kinds of heroes
  void onClickRelation();  // their bonds
  void onClickEdit();      // all of them as cards, to raise or to sell them
  void showLevelUpNode();
  void showStarUpNode();
  void CloseStarUpNode();
  void onClickUpgrade();

  void celebrate(const HeroInfo& hero);  // who has risen
  void askAgain() override { requestHeroList(0); }

  void created() override;
  void destroyed() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;
  void showChoice(const HeroInfo& hero) override;

 private:
  void refresh();  // there is a new list

  Bound<SceneObject> btnLevelUp, btnLevelMax, btnStarUp, btnStarMax, reddot;
  Bound<HeroLevelUp> LevelUpNode;
  Bound<HeroDisptch> modelNode;
  Bound<HeroRelationManager> relationNode;
  Bound<HeroEditManager> editNode;

  inline static Net::Awaited rising;  // a star that the server hasn't given yet
  Bound<SceneObject> starUpNode, starUpContent, starUpItem;
  Bound<EffectsManager> StarEffMang;
  Bound<Text> starNowSkill, starNextSkill;
};
