/*
 * Fills one row of the sales record with how long ago the sale was, the item, the number and the
 * income, measured against the server's clock.
 */
#include "market/MarketLogCell.h"

#include <algorithm>

#include "core/parse.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "net/NetManager.h"
#include "net/messageValue.h"

MEMBERS(MarketLogCell, Component, nowTime, afterTime, time, itemName, num, price, init)

namespace {

std::string ago(int64_t seconds) {
  // 200000 seconds read as 2 days, 7500 as 2 hours 5 minutes. Below a minute, or for a date ahead
  // of the clock, it says 1 minute.
  constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
  if (seconds >= day) return str(seconds / day, "天前");
  if (seconds >= hour) return str(seconds / hour, "小时", seconds / minute % 60, "分前");
  return str(std::max<int64_t>(seconds / minute, 1), "分钟前");
}

}  // namespace

void MarketLogCell::init(const MarketSellItem& item) {
  HOTFIX(this, item);
  nowTime = Net::Connection::now();
  afterTime = nowTime - uint32_t(item.selldate());  // else it would end in 2038
  const auto row = ItemJsonData::getItemData(item.sellitemid());
  time->setText(ago(afterTime));
  // An item missing from the table leaves the name empty; the rest of the row is still shown.
  itemName->setText(row ? std::string(row->F_name) : "");
  num->setText(str(item.sellitemnum()));
  price->setText(digits(item.sellitemscore()));
}
