/*
 * Turns a server record into what the player sees of a piece of furniture: a full or empty
 * picture, a bubble, and the window a click opens. Init keeps the record and calls
 * UpdateRefreshTime, which sets the picture and the time of the next sale. From then on frame
 * watches that time and has UpdateTime ask the server once it has passed. For a cash desk, frame
 * also runs the income bubble.
 */
#include "market/MarketFurniture.h"

#include "core/AssetsConf.h"
#include "core/OrlDebug.h"
#include "core/tables/market.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "game/Market.pb.h"
#include "main/MainButtonUi.h"
#include "market/MarketConfig.h"
#include "market/MarketScene.h"
#include "market/MarketSceneUI.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "ui/ExtendButton.h"

MEMBERS(MarketFurniture, Component, furnitureId, groupId, furnitureType, Init, UpdateRefreshTime, UpdateTime,
        ShowBuddle, ShouYinTaiBuddle, onClick, info, coord, size, index, nextRefreshTime, img, extendButton,
        BuddlePos, BuddlePre, Info, Index, Coord, CenterPosition)

void MarketFurniture::started() {
  img = get<Image>();
  if (img) {
    img->hitAlpha = 0.1f;
    img->touchable = true;
  }
  extendButton = get<ExtendButton>();
  if (!extendButton) return;
  // Clearing first leaves a single handler, so one click cannot open a window twice.
  extendButton->click.clear();
  extendButton->click.add({this, &MarketFurniture::onClick});
}

void MarketFurniture::Init(Record info, Cell coord, float index) {
  HOTFIX(this, info, coord, index);
  this->info = info;
  this->coord = coord;
  this->index = index;
  furnitureId = info->furnitureid();
  groupId = info->containergroup();
  const auto row = FurnitureJsonData::getItemData(furnitureId);
  // Without a table row the size stays as it was and the type becomes 0, which onClick ignores.
  if (row) size = {row->container_size_x, row->container_size_y};
  furnitureType = row ? row->container_group_type : 0;
  // Has to follow the assignment of furnitureId, by which the table row is looked up again.
  UpdateRefreshTime(info);
  if (furnitureId == 1) object().setTag("GUIDE_market_cash");
  if (furnitureId == 2001) object().setTag("GUIDE_market_furniture");
}

void MarketFurniture::UpdateRefreshTime(Record info) {
  HOTFIX(this, info);
  // Hides the bubble first; an empty counter shows it again below, a cash desk on a later frame.
  ShowBuddle();
  img = get<Image>();
  const auto row = FurnitureJsonData::getItemData(furnitureId);
  GroupType = row ? row->container_group_type : 0;
  // Goods without a sale time count as empty: 3 items with nextselltime 0 give the empty picture.
  const bool full = info && info->sellitemnum() > 0 && info->nextselltime() > 0;
  if (full) nextRefreshTime = info->nextselltime();
  if (img && row)
    img->sprite = MarketConfig::LoadFUIcon(full ? row->container_state_full : row->container_state_empty);
  if (!full && GroupType == Counter) showBubble(ShoppingCartPath);
}

// --- Keeping up with the server ---

void MarketFurniture::frame(float seconds) {
  if (waitToRefresh > 0) waitToRefresh -= seconds;
  if (info && nextRefreshTime > 0) UpdateTime(false);
  if (GroupType != CashDesk) return;
  // The pause runs while the bubble is hidden, so a desk that already shows income does not ask
  // again.
  if (!BuddlePre || !BuddlePre->active()) timer += seconds;
  ShouYinTaiBuddle();
}

void MarketFurniture::UpdateTime(bool force) {
  HOTFIX(this, force);
  const int64_t now = Net::Connection::now();
  // The due time is in milliseconds, the clock in seconds. A sale due at 10500 becomes 10, so the
  // request goes out from second 11, not before the sale. Force skips both this test and the wait.
  if (!force && (now <= nextRefreshTime / 1000 || waitToRefresh > 0)) return;
  OrlDebug::Log(
      str("market furniture ", furnitureId, " at ", now, ", due ", nextRefreshTime, ", forced ", force));
  // Spaces unforced requests a second apart while the sale stays overdue; frame would otherwise
  // send one each time.
  waitToRefresh = 1;
  MarketFurnitureOneReq request;
  request.set_furnitureid(furnitureId);
  Net::send(request);
}

// --- The bubble over it ---

void MarketFurniture::ShowBuddle() {
  HOTFIX(this);
  BuddlePos = object().find("BuddlePos");
  if (!BuddlePos) return;
  // The bubble is copied once; later calls find the child and keep using BuddlePre.
  if (!BuddlePos->childCount())
    if (const SceneObject* bubble = Assets::prefab(AssetsConf::resPath + BuddlePrePath))
      BuddlePre = copy(*bubble, &*BuddlePos);
  if (BuddlePre) BuddlePre->setActive(false);
}

void MarketFurniture::showBubble(const char* icon) {
  if (!BuddlePre) return;
  BuddlePre->setActive(true);
  if (const SceneObject* shown = BuddlePre->findDeep("Icon"))
    shown->get<Image>()->sprite = Assets::sprite(AssetsConf::resPath + icon);
}

// While nothing waits in the cash desk, it asks from time to time.
void MarketFurniture::ShouYinTaiBuddle() {
  HOTFIX(this);
  constexpr float pause = 5;
  if (!BuddlePre) return;
  if (timer >= pause) {
    timer = 0;
    Net::send(MarketScoreReq());
  }
  const bool income = MarketSceneUI::instance && MarketSceneUI::instance->ShouYinTaiGetNum > 0;
  if (!income) return BuddlePre->setActive(false);
  // The icon is set when the bubble appears, not on each frame.
  if (!BuddlePre->active()) showBubble(NmscjfPath);
}

// --- The player ---

Vec3 MarketFurniture::CenterPosition() const {
  HOTFIX_VALUE(this);
  // Both sides add to the offset: 2 by 3 cells make 5, so the centre lies 250 across and 75 up
  // from the object's position.
  const float cells = float(size.x + size.y);
  return object().position() + Vec3{cells * 50, cells * 15, 0};
}

void MarketFurniture::onClick() {
  HOTFIX(this);
  if (furnitureId < 1 || !MarketScene::instance) return;
  if (furnitureType == CashDesk) return MarketScene::instance->OpenMarketJar();
  if (furnitureType != Counter) return;
  // A counter with goods shows them; an empty one leads straight to the market window to be
  // stocked.
  if (info && info->sellitemid() > 0) return MarketScene::instance->OpenFurniturePopInfo(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->OpenMarketWnd(groupId, furnitureId);
}
