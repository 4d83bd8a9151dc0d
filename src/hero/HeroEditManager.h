#pragma once

#include <set>
#include <vector>

#include "engine/object.h"
#include "engine/sprite.h"
#include "protocol/messages.h"
#include "ui/EffectsManager.h"

class HeroCardM;
class Image;
class Text;

// All heroes as cards, one for each that the player has: to raise them, or to sell some.
class HeroEditManager : public Component {
 public:
  using List = std::shared_ptr<const HeroInfosRes>;

  void show();
  void Close();
  void updateHeroList(List heroInfosRes, bool selectType);
  void onClickEdit();  // from raising to selling, and back
  void onClickMenuType(int type);
  void onClickAutoSelect();  // idle beginners
  void onClickSell();
  void choose(HeroCardM& card);
  void updateSellState();  // what the chosen ones bring

  static void members(Class&);

 private:
  bool listed(const HeroInfo& hero) const;
  void showMode();
  Routine UpdateHeroCard(List heroInfosRes, bool atOnce);

  enum Mode { train, sell };
  int editMode = train;
  int menuType = 0;  // what the shown heroes are good at; 0 for all
  List currentInfos;
  std::set<int> secList;  // to be sold
  Routine stopCor;

  Bound<EffectsManager> effMang;
  Bound<SceneObject> heroListContent, transferNode, btnAutoSec, emptyNode, hint;
  Bound<Text> transferPrice, editText;
  Bound<Image> transferUnitIcon, editImg;
  std::vector<Ref<Image>> typebtnImg;
  std::vector<Sprite> editSpr;  // to sell, to stop that
  Sprite btnTypeSec, btnTypeUnSec;
};

// One of them.
class HeroCardM : public Component {
 public:
  void init(std::shared_ptr<const HeroInfo> info, int displayMode, bool selected);
  void setSelect(bool selected);
  const HeroInfo& info() const { return *hero; }
  void onClickCard();
  void onClickDismiss();

  static void members(Class&);

 private:
  std::shared_ptr<const HeroInfo> hero;
  Bound<SceneObject> secTag, stars, canUpdateTag, working;
  Bound<Image> heroIcon, typeIcon;
  Bound<Text> heroName, friendliness, workplace;
};
