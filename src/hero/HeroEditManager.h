#pragma once

#include <set>
#include <vector>

#include "engine/object.h"
#include "engine/sprite.h"
#include "game/heroMsg.names.h"
#include "net/awaited.h"
#include "ui/EffectsManager.h"

class HeroCardM;
class HeroUpgrade;
class Image;
class Text;

// All heroes as cards, one for each that the player has: to raise them, or to sell some.
class HeroEditManager : public Component {
 public:
  using List = Shared<const HeroInfosRes>;
  enum Mode { train, sell };

  static Ref<HeroEditManager> instance;

  Ref<HeroUpgrade> trainNode;  // where a hero is raised

  void show();
  void Close();
  void updateHeroList(List heroInfosRes, bool selectType);
  void onClickMenuType(int type);
  void onClickEdit();  // from raising to selling, and back
  void SelectHero();   // the cards of the chosen kind, all at once

  // --- Raising ---
  int getCardCount() const;
  void checkNextSec(int index);  // as a tap on the card at that place
  void showHeroTrain(Shared<const HeroInfo> info, Shared<const HeroFavor> favor, Ref<HeroCardM> obj,
                     int index);
  void updateHeroInfo(Shared<const HeroInfoUpdataRes> heroInfoUpdataRes);
  void showHeroUpdateMsg();     // celebrates him
  bool trains(int hero) const;  // he is the one whom the player raises

  // --- Selling ---
  void select(int hero, bool selected);
  void selectNone();
  bool isSelected(int hero) const { return secList.contains(hero); }
  void onClickAutoSelect();  // idle beginners
  void askToSell();          // nobody who is sold can be had back
  void onClickSell();
  void updateSellState(int cardId);  // what the chosen ones bring

  void created() override;
  static void members(Class&);

 private:
  bool listed(const HeroInfo& hero) const;
  void showMode();
  Routine UpdateHeroCard(List heroInfosRes);
  void addCard(const List& list, const HeroInfo& hero);
  void endCards();

  int editMode = train;
  int menuType = 0;  // what the shown heroes are good at; 0 for all
  List currentInfos;
  std::vector<Ref<HeroCardM>> cardList;  // as they are shown
  Ref<HeroCardM> currentCard;            // whom the player raises
  std::set<int> secList;                 // to be sold; the filter may hide them
  Net::Awaited sale;
  Routine stopCor;

  Bound<EffectsManager> effMang;
  Bound<SceneObject> heroListContent, transferNode, btnAutoSec, emptyNode, hint;
  Bound<Text> transferPrice, editText;
  Bound<Image> transferUnitIcon, editImg;
  std::vector<Ref<Image>> typebtnImg;
  std::vector<Sprite> editSpr;  // to sell, to stop that
  Sprite btnTypeSec, btnTypeUnSec;
};
