#pragma once

#include "engine/component.h"

namespace Pim {
struct RedDotTreeNode;
}

// Gives the badges their rules. It stands in the town's scene and stops the server's word of badges with it;
// the badges themselves stay.
class RedDotNormalStore : public Component {
 public:
  using Node = Pim::RedDotTreeNode;

  static void OnTaskRedDotLogicHandler(Node* redNode);
  static void OnAchievementTaskRedDotLogicHandler(Node* redNode);
  static void OnInventoryRedDotLogicHandler(Node* redNode);
  static void OnTrainRedDotLogicHandler(Node* redNode);
  static void OnHeroRedDotLogicHandler(Node* redNode);
  static void OnBuildingRedDotLogicHandler(Node* redNode);
  static void OnBuilding_GoundRedDotLogicHandler(Node* redNode);
  static void OnBuilding_PaveMentRedDotLogicHandler(Node* redNode);
  static void OnBuilding_FloorTileRedDotLogicHandler(Node* redNode);
  static void OnBuilding_BreedRedDotLogicHandler(Node* redNode);
  static void OnBuilding_FactoryRedDotLogicHandler(Node* redNode);
  static void OnBuilding_DecorateRedDotLogicHandler(Node* redNode);
  static void OnShopRedDotLogicHandler(Node* redNode);
  static void OnWelfareRedDotLogicHandler(Node* redNode);
  static void OnMailRedDotLogicHandler(Node* redNode);
  static void OnNoticeRedDotLogicHandler(Node* redNode);
  static void OnNewFriendRedDotLogicHandler(Node* redNode);
  static void OnActivityRedDotLogicHandler(Node* redNode);
  static void OnExpressRedDotLogicHandler(Node* redNode);
  static void OnPortRedDotLogicHandler(Node* redNode);
  static void OnDrawRedDotLogicHandler(Node* redNode);
  static void OnStealRedDotLogicHandler(Node* redNode);
  static void OnCommendTaskRedDotLogicHandler(Node* redNode);
  static void OnBaseBtnRedDotLogicHandler(Node* redNode);
  static void OnSignRedDotLogicHandler(Node* redNode);
  static void OnUnLockDiKuaiRedDotLogicHandler(Node* redNode);
  static void OnChargeRedDotLogicHandler(Node* redNode);

  void created() override;
  void destroyed() override;
  static void members(Class&);
};
