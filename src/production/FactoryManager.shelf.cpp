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
  if (bagMax || currentProduce || !Net::mayBegin()) return;
  int taken = product.itemNum;
  for (const auto& [index, count] : IndexNumDic) taken += count;
  for (const Leaving& one : leaving) taken += one.count;
  if (UserData::itemBagNum + UserData::itemBagNumTemp < taken + InventoryManager::nowtotalnum) {
    bagMax = true;
    return ToastManager::tip(Tip::bagFull);
  }
  getIndexList.push_back(product.index);
  IndexNumDic[product.index] = product.itemNum;
  showItemGet(product.index);
  product.object().setActive(false);
}

// Without what the server is still to hand over.
void FactoryManager::drawShelf() {
  std::vector<const BuildingFactoryItem*> products;
  if (currentData)
    for (const BuildingFactoryItem& one : currentData->finishlist()) products.push_back(&one);
  for (const Leaving& one : leaving)
    if (size_t(one.index) < products.size()) products.erase(products.begin() + one.index);
  for (int i = 0; i < OverContent->childCount(); ++i)
    if (size_t(i) < products.size() && !IndexNumDic.contains(i))
      updateFactoryItem(*products[i], i);
    else
      onShelf(i)->object().setActive(false);
}

void FactoryManager::watchSweep() {
  if (!Tarn::UTouchManager::fingerIsDown()) endSweep();
  // What the server hasn't handed over stands on the shelf again.
  if (std::erase_if(leaving, [](const Leaving& one) { return !one.request.waits(); })) drawShelf();
}

// From the back, so that those in front keep their places.
void FactoryManager::endSweep() {
  std::ranges::sort(getIndexList, std::greater());
  for (const int index : std::exchange(getIndexList, {})) {
    IndexNumDic.erase(index);
    requestCollectData(index);
  }
  bagMax = false;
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
