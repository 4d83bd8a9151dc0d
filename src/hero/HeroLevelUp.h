#pragma once

#include "core/orderedMap.h"
#include "hero/HeroBaseUpdate.h"
#include "net/awaited.h"

class Button;
class EffectsManager;
class Text;

// Lets the player give presents to a hero, whose level rises with them.
class HeroLevelUp : public Component {
 public:
  void Show();
  void Init();  // for the hero who is chosen in the window
  void Close();

  bool isFull() const;           // with what has been given
  int chosen(int itemId) const;  // how many of an item
  void addItemDic(int itemId);
  void Use();            // sends what has been added since it was sent last
  void taken();          // the server has told what has come of one sending
  bool isAhead() const;  // it shows presents of which the server hasn't told yet

  void frame(float) override;
  static void members(Class&);

 private:
  struct ItemMessageExp {
    int num = 0, sent = 0;
    int exp = 0;  // of each
  };
  void UpdateLevel(int addExp, int nowLevel, int nowExp);

  OrderedMap<int, ItemMessageExp> selectItems;
  Net::Awaited uses;
  int underWay = 0;
  HeroEntry curryObj;
  int computeLevel = 0, computeExp = 0;  // as they will be
  float nextExp = 1;                     // what the level takes

  Bound<Text> Title, level, expText, currSkillText, nextSkillText;
  Bound<Image> expFill, addFill;
  Bound<EffectsManager> effect;
  Bound<SceneObject> content;
  Bound<Button> btnUse;
};
