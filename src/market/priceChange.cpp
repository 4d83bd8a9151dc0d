#include "market/priceChange.h"

#include <algorithm>

#include "core/tables/production.h"
#include "game/Market.pb.h"

MEMBERS(priceChange, void, itemId, price)

std::vector<priceChange> goodsOf(const MarketGroup& group) {
  std::vector<priceChange> goods;
  for (int i = 0; i < group.itemid_size(); ++i)
    goods.push_back({group.itemid(i), i < group.pricechange_size() ? float(group.pricechange(i)) : 0});
  std::ranges::stable_sort(goods, {}, [](const priceChange& good) {
    const auto recipe = SynthesisJsonData::getItemData(good.itemId);
    return recipe ? int(recipe->F_unlocking) : 0;
  });
  return goods;
}
