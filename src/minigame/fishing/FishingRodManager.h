#pragma once

#include "core/orderedMap.h"
#include "core/tables/item.h"
#include "engine/object.h"
#include "engine/sprite.h"

class Image;
class Text;

// A rod in the list.
class RodItem : public Component {
 public:
  Bound<Image> icon, board;
  Bound<Text> nameText;

  void Init(Row<ItemJsonData> itemData);
  void Select(bool tag);
  Row<ItemJsonData> ItemData() const;

  static void members(Class&);

 private:
  Bound<SceneObject> secTag;
  Row<ItemJsonData> itemData;
};

// All rods, the player's own first: he takes another one, or goes to where he gets it.
class FishingRodManager : public Component {
 public:
  void Show(const OrderedMap<int, Row<ItemJsonData>>& rodDataList, int currentId);
  void Hide();
  void OnSelect();
  void UpdateRod(int rodId);
  void OnClickUse();
  void OnClickToGet();

  static void members(Class&);

 private:
  void select(Ref<RodItem> rod);

  Bound<SceneObject> rodItemPrefab, rodContent;
  std::vector<Sprite> rareBoards;  // by quality; the first for rods that the player lacks
  std::vector<Sprite> rareTags;    // from quality 1
  Bound<Image> rodInfoIcon, rareIcon;
  Bound<Text> rodNameText, desc, from;
  Bound<SceneObject> usingTag, locked, btnUse, btnUsing, btnToGet;
  int currentId = 0;  // in use
  Ref<RodItem> currentRod;
  int cmpJumpVal = -1;  // where the chosen rod is to be had
};
