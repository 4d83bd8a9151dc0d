#pragma once

#include "engine/object.h"
#include "game/Market.names.h"
#include "map/cell.h"

class ExtendButton;
class Image;

// A piece of furniture in the market's hall: shows what the server tells of it, and opens what belongs to it.
class MarketFurniture : public Component {
 public:
  using Record = Shared<const MarketFurnitureInfo>;
  enum Kind : int { CashDesk = 1, Counter = 2, Background = 4 };  // all others only stand there

  int furnitureId = 0, groupId = 0;
  int furnitureType = 0;  // a Kind

  void Init(Record info, Cell coord, float index);
  void UpdateRefreshTime(Record info);  // shows it full, or empty without a record
  void UpdateTime(bool force);          // asks for the record when a sale is due
  void ShowBuddle();
  void ShouYinTaiBuddle();
  void onClick();

  const Record& Info() const { return info; }
  Cell Coord() const { return coord; }
  float Index() const { return index; }  // the smaller, the further back
  Vec3 CenterPosition() const;

  void started() override;
  void frame(float seconds) override;
  static void members(Class&);

  static constexpr const char* BuddlePrePath = "Prefab/UI/Market/Ver2/StateBubble.prefab";
  static constexpr const char* ShoppingCartPath = "Art/UI/Market/Ver2/Base/icon_gouwuche.png";
  static constexpr const char* NmscjfPath = "Art/UI/Icons/itemIcons/babaobi.png";

 private:
  void showBubble(const char* icon);

  Record info;
  Cell coord, size;
  float index = 0;
  int GroupType = 0;            // decides the bubble
  int64_t nextRefreshTime = 0;  // the next sale, in server milliseconds
  float waitToRefresh = 0, timer = 0;
  Ref<Image> img;
  Ref<ExtendButton> extendButton;
  Ref<SceneObject> BuddlePos, BuddlePre;
};
