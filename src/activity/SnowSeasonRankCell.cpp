/*
 * Fills one line of a ranking from a player's entry: the rank, the score behind a label the caller
 * gives, the name, the head and the icon of an item.
 */
#include "activity/SnowSeasonRankCell.h"

#include "core/AssetsManager.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "net/messageValue.h"

MEMBERS(SnowSeasonRankCell, Component, init, itemNum, itemIcon, headIcon, rankNum, scoreTip, userName)

void SnowSeasonRankCell::init(const ScoreRankInfo& info, int rewardId, std::string scoreName) {
  HOTFIX(this, info, rewardId, scoreName);
  // A reward id of 0 empties the sprite, and the next line then hides the icon, so a reused cell
  // doesn't keep the picture of its former entry.
  itemIcon->sprite = rewardId ? AssetsManager::LoadItemIcon(rewardId) : Sprite();
  itemIcon->object().setActive(bool(itemIcon->sprite));
  rankNum->setText(str(info.rank()));
  scoreTip->setText(str(scoreName, ":", info.num()));
  const auto head = DefaultHeadJsonData::getItemData(info.player().head());
  headIcon->sprite = AssetsManager::LoadHeroHeadSprite(head ? std::string(head->F_url) : "");
  userName->setText(info.player().name());
}
