// Sweeping up finished products: the finger passes over them, and the server is asked when it is lifted.
#include "production/FactoryManager.h"

#include <algorithm>

#include "core/MusicManager.h"
#include "core/UserData.h"
#include "core/ids.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "map/UTouchManager.h"
#include "net/news.h"
#include "production/FactoryOverItem.h"
#include "toast/ToastManager.h"

using Tarn::UserData;

namespace {

// In half the size that the product has on the shelf.
void fly(const FactoryOverItem& product, int item, int count) {
  if (ToastManager::Instance)
    ToastManager::Instance->createGetItem(product.object().worldPosition(), item, count,
                                          product.object().child(0).scale().x / 2);
}

}  // namespace

// Each place of the shelf has its product, hidden or not. None beyond its end.
FactoryOverItem* FactoryManager::onShelf(int index) {
  const bool there = index >= 0 && index < OverContent->childCount();
  return there ? OverContent->child(index).child(0).get<FactoryOverItem>() : nullptr;
}

void FactoryManager::take(FactoryOverItem& product) {
  HOTFIX(this, product);
  // Places on the shelf change with each product that leaves it.
  const bool moves = std::ranges::any_of(collecting, [](const auto& one) { return one.second.waits(); });
  if (bagMax || currentProduce || moves || !Net::mayBegin()) return;
  int taken = product.itemNum;
  for (const auto& [index, count] : IndexNumDic) taken += count;
  if (UserData::itemBagNum + UserData::itemBagNumTemp < taken + InventoryManager::nowtotalnum) {
    bagMax = true;
    return ToastManager::tip(Tip::bagFull);
  }
  getIndexList.push_back(product.index);
  IndexNumDic[product.index] = product.itemNum;
  showItemGet(product.index);
  product.object().setActive(false);
}

void FactoryManager::watchSweep() {
  if (!Tarn::UTouchManager::fingerIsDown()) endSweep();
  // What the server hasn't handed over stands on the shelf again.
  if (std::erase_if(collecting, [](const auto& one) { return !one.second.waits(); })) redraw();
}

// From the back, so that those in front keep their places.
void FactoryManager::endSweep() {
  std::ranges::sort(getIndexList, std::greater());
  for (const int index : std::exchange(getIndexList, {})) requestCollectData(index);
  IndexNumDic.clear();
  bagMax = false;
}

void FactoryManager::collected(const BuildingSynthesisCollectRes& result) {
  if (result.buildingid() == buildingId) collecting.erase(result.index() - 1);
}

void FactoryManager::showItemGet(int index) {
  HOTFIX(this, index);
  const FactoryOverItem* product = onShelf(index);
  if (!product) return;
  fly(*product, product->itemId, product->itemNum);
  fly(*product, ItemId::experience, product->rewardExp);
  MusicManager::play(Sound::collect);
}

void FactoryManager::ShowFlyItem(int itemId, int itemNum, int posId) {
  HOTFIX(this, itemId, itemNum, posId);
  const FactoryOverItem* product = onShelf(posId - 1);
  if (product && object().active()) fly(*product, itemId, itemNum);
}
