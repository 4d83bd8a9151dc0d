#include "activity/passReward.h"

#include "activity/ActiveTicket.h"
#include "core/AssetsManager.h"
#include "core/tables/item.h"
#include "engine/image.h"
#include "game/ActivityMsg.pb.h"
#include "net/msg.h"
#include "net/sendOnce.h"

void PassReward::show(Image& icon, const ItemCounts& reward, const std::string& picture) {
  enum { heroItem = 21, pieceItem = 24 };
  const auto item = reward.empty() ? nullptr : ItemJsonData::getItemData(reward.begin()->first);
  const int kind = item && reward.size() == 1 ? int(item->F_type) : 0;
  icon.sprite =
      kind == pieceItem ? AssetsManager::LoadItemIcon(item->id) : AssetsManager::LoadItemIcon(picture, 0);
  icon.setEnabled(kind != heroItem && icon.sprite);
  icon.object().findDeep("heroPiece")->setActive(kind == pieceItem);
  if (kind != heroItem)
    hero.putAway();
  else if (hero.model() != item->F_parameter)
    hero.show(item->F_parameter, *icon.object().findDeep("hero"), 1);
}

std::string countOf(const ItemCounts& reward) {
  return reward.size() == 1 ? str("x", reward.begin()->second) : "";
}

void claimPassReward(int level, int type) {
  if (!ActiveTicket::instance || ActiveTicket::instance->IsWaiting()) return;
  ActiveGetRewardReq request;
  request.set_acitiveid(ActiveTicket::getActiveId());
  request.set_rewardlevel(level);
  request.set_rewardtype(type);
  Net::sendOnce(request, {MSG::ActiveBaseShowRes});
}
