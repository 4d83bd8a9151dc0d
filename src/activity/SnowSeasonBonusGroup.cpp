#include "activity/SnowSeasonBonusGroup.h"

#include <algorithm>
#include <map>

#include "activity/ActivityManager.h"
#include "activity/SnowSeasonRankCell.h"
#include "activity/SnowSeasonShop.h"
#include "activity/snowNodes.h"
#include "core/AssetsManager.h"
#include "core/UserData.h"
#include "core/tables/item.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ActivityMsg.pb.h"
#include "inventory/InventoryManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "ui/itemCell.h"

MEMBERS(SnowSeasonBonusGroup, ServerView, currentPage, scoreName, currentActivityNodeId, show, hide,
        onClickChangePage, onChangePage, onClickExchangShop, updateFunctionInfo, updateExchangeInfo,
        updateRankList, bonusGroup, rankGroup, rankContent, btnExchange, btnRank, recommendIcon, tokenIcon,
        scoretip, textExchangeTip, rankTip, textExchange, shop, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

const std::string SnowSeasonBonusGroup::bonusUiId = "exchangebonus";
const std::string SnowSeasonBonusGroup::rankUiId = "rankbonus";

std::string SnowSeasonBonusGroup::tag() const {
  return str(object().number());
}

void SnowSeasonBonusGroup::created() {
  MsgManager::AddListener(MSG::ActivityNodeFunctionRes, this);
}

void SnowSeasonBonusGroup::destroyed() {
  MsgManager::RemoveListener(MSG::ActivityNodeFunctionRes, this);
}

void SnowSeasonBonusGroup::show(Shared<const ActivityNodeInfo> info) {
  HOTFIX(this, info);
  object().setActive(true);
  endCells(*rankContent, 0);
  currentPage = bonusUiId;
  guarded([&] {
    if (!info->tokens_size()) throw std::runtime_error(str("node ", info->id(), " has no token"));
    const auto item = ItemJsonData::getItemData(info->tokens(0).itemid());
    if (!item) throw std::runtime_error(str("there is no item ", info->tokens(0).itemid()));
    token = item->id;
    scoreName = item->F_name;
    tokenIcon->sprite = AssetsManager::LoadItemIcon(token);
    textExchangeTip->setText(scoreName + "兑换");
    for (const Ref<Text>& text : textExchange) text->setText(scoreName + "兑换");
    showAmount(info->tokens(0).num());
    subInfos.clear();
    subInfos = childrenByPage(*info);
    onChangePage(bonusUiId, false);
  });
}

void SnowSeasonBonusGroup::hide() {
  HOTFIX(this);
  object().setActive(false);
}

void SnowSeasonBonusGroup::showAmount(int amount) {
  shownAmount = amount;
  scoretip->setText(str("当前", scoreName, " ", amount));
}

// Tasks and the shop change it while the panel is open. What tasks bring counts for the ranking, too.
void SnowSeasonBonusGroup::frame(float) {
  const int held = InventoryManager::inquireAmount(token);
  if (held == shownAmount) return;
  showAmount(held);
  askAgain();
}

// --- Pages ---

void SnowSeasonBonusGroup::onClickChangePage(int index) {
  HOTFIX(this, index);
  if (index == 0) onChangePage(bonusUiId, false);
  if (index == 1) onChangePage(rankUiId, false);
}

void SnowSeasonBonusGroup::onChangePage(std::string pageName, bool force) {
  HOTFIX(this, pageName, force);
  enum Look { chosen, normal };
  if (pageName == bonusUiId || pageName == rankUiId) currentPage = pageName;
  bonusGroup->setActive(pageName == bonusUiId);
  rankGroup->setActive(pageName == rankUiId);
  const bool ranking = currentPage == rankUiId;
  btnExchange->child(chosen).setActive(!ranking);
  btnExchange->child(normal).setActive(ranking);
  btnRank->child(chosen).setActive(ranking);
  btnRank->child(normal).setActive(!ranking);
  if (ranking) endCells(*rankContent, 0);
  const auto* node = subInfos.get(currentPage);
  if (!node) return;
  currentActivityNodeId = (*node)->id();
  askAgain();
}

void SnowSeasonBonusGroup::askAgain() {
  if (currentActivityNodeId >= 0) ActivityManager::requestActivityNodeFunc(currentActivityNodeId, tag());
}

void SnowSeasonBonusGroup::onClickExchangShop() {
  HOTFIX(this);
  shop->show(currentActivityNodeId);
}

void SnowSeasonBonusGroup::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  const auto reply = messageEvent.as<ActivityNodeFunctionRes>();
  if (reply->msghash() != tag() || !reply->activitynodes_size()) return;
  const auto node = std::ranges::find_if(reply->activitynodes(), [this](const auto& one) {
    return one.activitynodeid() == currentActivityNodeId;
  });
  if (node != reply->activitynodes().end()) updateFunctionInfo(*node);
}

void SnowSeasonBonusGroup::updateFunctionInfo(const ActivityNodeFunctionInfo& info) {
  HOTFIX(this, info);
  if (currentPage == bonusUiId)
    updateExchangeInfo(info.shop());
  else
    updateRankList(info.scorerank());
}

void SnowSeasonBonusGroup::updateExchangeInfo(const ActivityNodeShopGoodsRes& shop) {
  HOTFIX(this, shop);
  const auto item = shop.goods_size() ? ItemJsonData::getItemData(shop.goods(0).itemid()) : nullptr;
  recommendIcon->object().setActive(bool(item));
  if (item) recommendIcon->sprite = AssetsManager::LoadItemIcon(item->id);
}

void SnowSeasonBonusGroup::updateRankList(const ScoreRankRes& rank) {
  HOTFIX(this, rank);
  std::map<int, Item> rewards;  // by the last place that gets them
  for (const ScoreRankReward& band : rank.rewards())
    if (band.rewards_size()) rewards[band.rankmax()] = band.rewards(0);
  for (int i = 0; i < rank.infos_size(); ++i) {
    const ScoreRankInfo& info = rank.infos(i);
    SceneObject& cell = cellAt(*rankContent, i);
    cell.setActive(info.num() > 0);
    if (info.num() <= 0) continue;
    const auto found = rewards.lower_bound(info.rank());
    const Item reward = found == rewards.end() ? Item() : found->second;
    SnowSeasonRankCell& row = *cell.get<SnowSeasonRankCell>();
    row.init(info, reward.itemid(), scoreName);
    row.itemNum->setText(reward.num() > 1 ? str("x", reward.num()) : "");
  }
  endCells(*rankContent, rank.infos_size());
  const bool ranked = std::ranges::any_of(rank.infos(), [](const ScoreRankInfo& info) {
    return info.player().playerid() == Tarn::UserData::userId;
  });
  rankTip->setText(ranked ? "活动结束后，奖励会用邮件寄来"
                          : str("本期得到", rank.rankneedminscore(), "个", scoreName, "就能上榜"));
}
