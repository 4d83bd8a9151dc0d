// Whatever a button spends or gives, it does so once for each decision of the player.
#include "tests/support/spending.h"

#include "engine/desktopPhone.h"
#include "game/BuildingMsg.pb.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "market/MarketFurniture.h"
#include "market/MarketScene.h"
#include "market/MarketSceneUI.h"
#include "net/ClientSocket.h"
#include "net/awaited.h"
#include "net/msg.h"
#include "server/items.h"
#include "server/market.h"
#include "shop/ShopManager.h"
#include "toast/GetItem.h"
#include "toast/ToastManager.h"

TEST_P(SpendsOnce, HoweverSlowTheLineIs) {
  GetParam().opens(*this);
  const long before = asked();
  // Nobody hears it. For longer the game would give the connection up.
  const auto useInVain = [&](int taps) {
    server.game().silent = true;
    for (int tap = 0; tap < taps; ++tap, frames(0.4f)) use();
    server.game().silent = false;
  };
  useInVain(2);
  EXPECT_EQ(asked() - before, 1) << "pressed twice";
  frames(11.6f);
  useInVain(1);
  EXPECT_EQ(asked() - before, 2) << "nobody has answered, and the button must come back";

  frames(12.5f);
  server.setDelay(2);
  for (int tap = 0; tap < 2; ++tap, frames(0.3f)) {
    if (seen(GetParam().button)) use();
    push(protocol::BuildingInfosRes());  // a friend helps
  }
  EXPECT_EQ(asked() - before, 3) << "pressed twice, before the answer has come";
}

TEST_P(SpendsOnce, AndTheStoreIsWhatTheServerSays) {
  GetParam().opens(*this);
  server.setDelay(2);
  for (int tap = 0; tap < 2; ++tap, frames(0.6f))
    if (seen(GetParam().button)) use();
  server.setDelay(0);
  frames(5);
  for (const auto& [item, held] : player.of<Bag>().items)
    EXPECT_EQ(InventoryManager::inquireAmount(item), int(held.num)) << "item " << item;
  EXPECT_FALSE(Net::Awaited::any(*Net::Connection::socket())) << "a line that breaks now closes a panel";
}

TEST_P(SpendsOnce, NothingSeemsToHappenOnADeadLine) {
  GetParam().opens(*this);
  const long before = asked();
  server.game().setAway(true);
  server.game().drop();
  ASSERT_TRUE(until([] { return !Net::Connection::socket()->isConnected(); }));
  use();
  frames(0.3f);
  EXPECT_TRUE(wasTold("网络中断，请稍后再试"));
  EXPECT_TRUE(ToastManager::Instance->object().inChildren<GetItem>().empty()) << "something flies in";
  EXPECT_EQ(asked(), before);
}

// Whatever has taken the place of the button, or whatever the same button would do next.
TEST_P(SpendsOnce, ByAFingerThatTapsOn) {
  const auto store = [this] {
    std::map<int, double> all;
    for (const auto& [item, held] : player.of<Bag>().items) all[item] = held.num;
    return all;
  };
  constexpr float rhythm = 0.45f;  // hardly anybody can have looked meanwhile
  GetParam().opens(*this);
  if (GetParam().again) server.setDelay(0);  // each waits for the answer to the one before
  const long before = asked();
  use();
  pass(rhythm - 2 * step);
  const auto left = store();
  tapOn(Input::pointer(), 2, rhythm);
  EXPECT_EQ(asked() - before, GetParam().again ? 3 : 1);
  if (!GetParam().again && !server.delay()) EXPECT_EQ(store(), left);
}

// Nothing has happened yet, so he taps once more, and just then the answer comes.
TEST_P(SpendsOnce, ByWhoTapsAgainAsTheAnswerComes) {
  constexpr float late = 1.2f;
  GetParam().opens(*this);
  server.setDelay(GetParam().again ? 0 : late);
  const long before = asked();
  use();
  pass(late);
  tapOn(Input::pointer(), 1);
  EXPECT_EQ(asked() - before, GetParam().again ? 2 : 1);
}

namespace {

constexpr int wheat = 1001, shelf = 2001, desk = 1;

void openWarehouse(SpendsOnce& town) {
  town.click("仓库");
  town.frames(1.5f);
}
// With a thing in it, as if it was touched, wherever the list stands.
auto openThing(int item) {
  return [item](SpendsOnce& town) {
    Tarn::UserData::WxUnionId = "known";
    Tarn::UserData::MiniShopTag = true;
    DesktopPhone::chooseBy([](const std::string&, const Phone::Texts&) { return 0; });
    openWarehouse(town);
    InventoryManager::instance->onItemClick(item, InventoryManager::inquireAmount(item));
    town.frames(0.5f);
  };
}

void openHall(SpendsOnce& town) {
  town.visit(BuildingType::nongmaoshichang);
  ASSERT_TRUE(town.until([] { return MarketScene::instance && MarketScene::instance->object().active(); }));
  town.frames(1);
}
SceneObject& piece(int id) {
  return (*MarketScene::Furnitures().get(id))->object();
}
void openCounter(SpendsOnce& town) {
  openHall(town);
  town.click(piece(shelf));
  ASSERT_TRUE(town.until([&] { return bool(town.seen("上架")); }));
  town.frames(1);
}
void stock(SpendsOnce& town, float seconds) {
  Reply unheard(town.server);
  serveCustomers(town.player, unheard)[shelf] = {wheat, 5, 10,
                                                 town.server.millis() + int64_t(seconds * 1000)};
  MarketScene::instance->UpdataFurnitureInfo(shelf);
  town.frames(0.5f);
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(
    Warehouse, SpendsOnce,
    testing::Values(SpendingButton{"Sell", MSG::ItemSellReq, openThing(wheat), "act"},
                    SpendingButton{"OpenABox", MSG::ItemUseReq, openThing(8103), "act"},
                    SpendingButton{"OpenAPack", MSG::ItemUseReq, openThing(8201), "act"},
                    SpendingButton{"ConvertACoupon", MSG::MallCouponConvertReq, openThing(8111), "act"},
                    SpendingButton{"ExchangePieces", MSG::ActivityItemExchangeReq, openThing(201020), "act"},
                    SpendingButton{"Upgrade", MSG::BuildingUpgradeReq,
                                   [](SpendsOnce& town) {
                                     openWarehouse(town);
                                     town.click("升级");
                                     town.frames(0.5f);
                                   },
                                   "confirm"}),
    SpendsOnce::name);

INSTANTIATE_TEST_SUITE_P(
    Market, SpendsOnce,
    testing::Values(SpendingButton{"PutOn", MSG::MarketGoodsChangeReq, openCounter, "上架"},
                    SpendingButton{"PutOnAnywhere", MSG::MarketGoodsChangeReq,
                                   [](SpendsOnce& town) {
                                     openCounter(town);
                                     town.click("全部行情");
                                     town.frames(2);
                                   },
                                   "上架"},
                    SpendingButton{"TakeBack", MSG::MarketGoodsChangeReq,
                                   [](SpendsOnce& town) {
                                     openHall(town);
                                     stock(town, 600);
                                   },
                                   "furniture",
                                   [](SpendsOnce& town) {
                                     town.click(piece(shelf));
                                     town.frames(0.3f);
                                     town.click("下架");
                                   }},
                    SpendingButton{"UseACard", MSG::ItemUseReq,
                                   [](SpendsOnce& town) {
                                     town.command("item 43 9");  // the last one of the row
                                     openCounter(town);
                                     town.click("btnScore");
                                     town.frames(1);
                                   },
                                   "btnUse", nullptr, true},
                    SpendingButton{"Collect", MSG::MarketGetScoreReq,
                                   [](SpendsOnce& town) {
                                     openHall(town);
                                     stock(town, 1);
                                     town.until([] { return MarketSceneUI::instance->ShouYinTaiGetNum > 0; });
                                     town.click(piece(desk));
                                     town.frames(1);
                                   },
                                   "收取"},
                    SpendingButton{
                        "UseAnotherCard", MSG::ItemUseReq,
                        [](SpendsOnce& town) {
                          town.command("item 41 9");
                          openHall(town);
                          town.click(piece(desk));
                          town.frames(0.5f);
                          town.click("积分卡");
                          town.frames(0.5f);
                        },
                        "use",
                        [](SpendsOnce& town) {
                          town.click(
                              MarketSceneUI::instance->object().findDeep("GemStoneBoard")->findDeep("use"));
                        },
                        true},
                    SpendingButton{"BuildACounter", MSG::MarketFurnitureCreateReq,
                                   [](SpendsOnce& town) {
                                     openHall(town);
                                     town.click("build");
                                     town.frames(0.5f);
                                   },
                                   "1/3"}),
    SpendsOnce::name);

INSTANTIATE_TEST_SUITE_P(
    Shops, SpendsOnce,
    testing::Values(SpendingButton{"Buy", MSG::ShopGoodsBuyReq,
                                   [](SpendsOnce& town) { town.visit(BuildingType::shangdian); }, "btnBuy",
                                   [](SpendsOnce& town) {
                                     town.click(ShopManager::instance->object().findDeep("btnBuy"));
                                   }},
                    SpendingButton{"Refresh", MSG::UseNumBugReq,
                                   [](SpendsOnce& town) { town.visit(BuildingType::shangdian); },
                                   "refreshBtn"},
                    SpendingButton{"GetOneMorePlace", MSG::BuildingUpgradeReq,
                                   [](SpendsOnce& town) { town.visit(BuildingType::shangdian); }, "LockBoard",
                                   [](SpendsOnce& town) {
                                     town.click(town.seen("LockBoard")->parent()->findDeep("btnBuy"));
                                     town.frames(0.3f);
                                     if (town.seen("确定")) town.click("确定");
                                   }},
                    SpendingButton{"BuyATalent", MSG::ShopGoodsBuyReq,
                                   [](SpendsOnce& town) {
                                     town.command("item 1 1000");
                                     town.visit(BuildingType::rencaishichang);
                                   },
                                   "btnBuy"},
                    SpendingButton{"Recharge", MSG::PayOrderTryTolvanReq,
                                   [](SpendsOnce& town) {
                                     DesktopPhone::chooseBy(
                                         [](const std::string&, const Phone::Texts&) { return 1; });
                                     town.click("addJewel");
                                     town.frames(1.5f);
                                   },
                                   "30元", nullptr, true},
                    SpendingButton{"ExchangeJewels", MSG::ShopSwapMountBuyReq,
                                   [](SpendsOnce& town) {
                                     town.click("addJewel");
                                     town.frames(1.5f);
                                   },
                                   "20"},
                    SpendingButton{"BuyAPrivilege", MSG::BuyPrivilegeReq,
                                   [](SpendsOnce& town) {
                                     town.click("btnPrivilege");
                                     town.frames(1.5f);
                                   },
                                   "60"}),
    SpendsOnce::name);
