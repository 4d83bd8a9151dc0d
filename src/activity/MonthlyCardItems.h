#pragma once

#include "engine/object.h"
#include "engine/sprite.h"

class Image;
class Text;

// What the monthly card's window lists.

// Something that comes every day.
class MCBonusItem : public Component {
 public:
  int itemId = 0, itemNum = 0;

  void Init(int itemId, int itemNum);
  static void members(Class&);

 private:
  Bound<Text> numText;
  Bound<Image> icon;
};

// What the card helps with, by its row in the monthly card's table.
class MCBuffItem : public Component {
 public:
  static constexpr const char* iconPath = "UI/Activity/MonthlyCard/Icons/";
  int itemId = 0;  // the buff

  void Init(int dataId);
  static void members(Class&);

 private:
  Bound<Image> icon;
  Bound<Text> valueText;
};

// One of the best of them, with its name.
class MCRBuffItem : public Component {
 public:
  int itemId = 0;  // the row

  void Init(int dataId);
  static void members(Class&);

 private:
  Bound<Image> icon, board;
  Bound<Text> numText, titleText;
  std::vector<Ref<SceneObject>> typeTags;
  std::vector<Sprite> titleSps;  // by the kind of board
};
