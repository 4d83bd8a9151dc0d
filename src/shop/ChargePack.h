#pragma once

#include "core/table.h"
#include "engine/component.h"

class ChargeButton;
class Image;
class Text;
struct ChargeJsonData;

// A group of gift packs, which a panel shows one by one.
class ChargePack : public Component {
 public:
  using Rows = std::vector<Row<ChargeJsonData>>;
  void init(Rows rows);
  void onClickInfo();
  int GroupId() const { return groupId; }

  static void members(Class&);

 private:
  Bound<Image> title, board, packIcon;
  Bound<Text> tip;
  Bound<SceneObject> redDotNode;
  Rows dataList;
  int groupId = -1;
};

// The panel.
class ChargePackInfo : public Component {
 public:
  bool show(ChargePack::Rows rows);  // whether something in it is free
  void onClickClose();
  int GroupId() const { return groupId; }

  static void members(Class&);

 private:
  Bound<Text> title;
  Bound<SceneObject> itemContent;
  int groupId = -1;
};

// One pack in it.
class PackCell : public Component {
 public:
  void init(Row<ChargeJsonData> row);
  bool RedState() const { return redState; }

  static void members(Class&);

 private:
  Bound<Text> titleText, tipText;
  Bound<SceneObject> itemContent;
  Bound<ChargeButton> buy;
  bool redState = false;
};
