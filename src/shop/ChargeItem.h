#pragma once

#include "core/table.h"
#include "engine/layoutGroup.h"

class ChargeButton;
class Image;
class Text;
struct ChargeJsonData;

// Single goods in two rows.
class ChargeItem : public Component {
 public:
  void init(std::vector<Row<ChargeJsonData>> rows);

  static void members(Class&);

 private:
  Bound<SceneObject> itemContent;
  Bound<GridLayout> layout;
};

// One of them.
class ChargeItemCell : public Component {
 public:
  void init(Row<ChargeJsonData> row);

  static void members(Class&);

 private:
  Bound<Image> icon;
  Bound<Text> nameText, numText;
  Bound<ChargeButton> buy;
};
