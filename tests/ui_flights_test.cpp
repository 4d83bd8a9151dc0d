// What the player gains flies to where it will be found.
#include "inventory/InventoryManager.h"
#include "inventory/InventoryTip.h"
#include "tests/support/town.h"
#include "toast/GetItem.h"
#include "toast/ToastManager.h"

class UiFlights : public InTown {
 protected:
  static constexpr int jewel = 1, coin = 2, experience = 9, wheat = 1001, heroPiece = 24101;

  static ToastManager& toasts() { return *ToastManager::Instance; }
  static size_t flying() { return toasts().object().inChildren<GetItem>().size(); }
};

TEST_F(UiFlights, TheWarehouseShowsItselfUntilTheLastGainHasLanded) {
  const Ref<UBuilding> hotel = UBuildingManager::buildingforTypeDic.at(BuildingType::jiudian);
  goTo(hotel);
  toasts().createGetItem(hotel->object(), wheat, 12);
  toasts().createGetItem(hotel->object(), experience, 30);
  toasts().createGetItem({-300, 0}, jewel, 3, 1);
  pass(0.5f);
  toasts().createGetItem({0, -300}, heroPiece, 1, 1);
  pass(0.2f);
  EXPECT_TRUE(seen("+12"));
  for (int moment = 0; moment < 5; ++moment) {
    picture(str("flight", moment));
    pass(0.2f);
  }
  EXPECT_TRUE(seen("inventoryTip"));
  frames(2);
  EXPECT_FALSE(seen("inventoryTip"));
  EXPECT_EQ(flying(), 0u);
}

// A whole harvest lands in the same moment.
TEST_F(UiFlights, ManyThatLandTogetherStaySmall) {
  const Ref<UBuilding> field = UBuildingManager::building(UBuildingManager::gengdiList.front());
  goTo(field);
  for (int i = 0; i < 20; ++i) toasts().createGetItem(field->object(), wheat, 2);
  const InventoryTip& tip = *toasts().object().inChildren<InventoryTip>(true).front();
  const Ref<SceneObject> bag = tip.icon, model = tip.addNum->object();
  float largest = 1;
  ptrdiff_t most = 0;
  for (int frame = 0; frame < 60; ++frame) {
    frames();
    largest = std::max(largest, bag->scale().x);
    most = std::max(most, std::ranges::count_if(model->parent()->children(), [&](auto& label) {
                      return label->active() && label->name == model->name;
                    }));
  }
  EXPECT_GT(largest, 1.1f);
  EXPECT_LT(largest, 1.4f);
  EXPECT_FLOAT_EQ(bag->scale().x, 1);
  EXPECT_EQ(most, 3);
  EXPECT_EQ(model->parent()->childCount(), 4) << "all labels have returned to the pool";
}

TEST_F(UiFlights, MoneyFromASaleFliesOutOfTheBag) {
  command("item 2 5");
  EXPECT_EQ(flying(), 0u) << "nothing is on sale";
  InventoryManager::sellOperateId = wheat;
  protocol::UseGmTokenReq sale;
  sale.set_token("item 2 250");
  Net::send(sale);
  EXPECT_TRUE(until([] { return flying() == 1; }, 5));
  EXPECT_TRUE(until([] { return bool(seen("+250")); }, 2));
}

// Nobody would take the next cell from the pool, or see the warehouse go, after a window took its icon along.
TEST_F(UiFlights, LandWhenTheirGoalHasGone) {
  SceneObject& goal = MainButtonUi::_instance->tipsGroup->addChild("goal");
  toasts().createGetItem({}, wheat, 1, goal, 1);
  frames(0.1f);
  goal.destroy();
  frames(1);
  EXPECT_EQ(flying(), 0u);
}

TEST(UiGain, CountsAreShort) {
  for (const auto& [count, text] :
       std::map<int, std::string>{{1, ""}, {2, "x2"}, {999, "x999"}, {1000, "x1K"}, {1500, "x1K"}})
    EXPECT_EQ(GetItem::countText(count), text);
}
