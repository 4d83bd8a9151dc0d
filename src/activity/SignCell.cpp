#include "activity/SignCell.h"

#include "activity/SignManager.h"
#include "activity/WelfareManager.h"
#include "core/parse.h"
#include "core/tip.h"
#include "core/utils.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Welfare.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "toast/ToastManager.h"
#include "toast/ask.h"
#include "ui/itemCell.h"

MEMBERS(SignCell, Component, InitLastTimer, press, btnGet, btnSigNature, OpenItemMessage, shade, check,
        canReceive, signature, btnDouble, btnSign, day, InitSignCell)

using State = WelfareManager::WELFARE_STATE;
using Repay = WelfareManager::Repay;

void SignCell::InitSignCell(const SignInfo& signInfo) {
  HOTFIX(this, signInfo);
  info = std::make_shared<SignInfo>(signInfo);
  const Item reward = info->reward_size() ? info->reward(0) : Item();
  showItem(object(), reward.itemid(), reward.num() > 1 ? str(reward.num()) : "");
  const int state = info->state();
  check->setActive(state == State::hasSign);
  shade->setActive(state == State::hasSign || state == State::timeOver);
  canReceive->setActive(state == State::canSign);
  signature->setActive(false);
  btnDouble->setActive(info->rewardredio() > 1);
  btnSign->setEnabled(state == State::canSign);

  const Color brown = utils::getColorFromString("#99470D"), white = utils::getColorFromString("#FFFFFF");
  const bool ahead = state == State::canSign || state == State::canNotSign;
  day->setText(str("第", info->num(), "天"));
  day->color = ahead ? white : brown;
  day->outline = ahead ? brown : white;
}

void SignCell::InitLastTimer() {
  HOTFIX(this);
  signature->setActive(true);
  btnSign->setEnabled(true);
}

void SignCell::press() {
  if (info->state() == State::canSign)
    btnGet();
  else
    btnSigNature();
}

void SignCell::btnGet() {
  HOTFIX(this);
  if (!WelfareManager::mayClaim(MSG::SginBaseRewardReq)) return;
  const int group = WelfareManager::instance->accruedMonthBaseInfo->signgroup();
  WelfareManager::claimDay(group, info->num(), Repay::None, group);
}

void SignCell::btnSigNature() {
  HOTFIX(this);
  const RepairSign& repair = SignManager::instance->sginBaseMessage->repairsign();
  if (repair.numuse() >= repair.numall() || !repair.cost_size()) return ToastManager::tip("已无补签次数");
  const Item& price = repair.cost(0);
  const std::string question =
      str("是否消耗", price.num(), InventoryManager::getItemNameByID(price.itemid()), "进行补签");
  askPlayer(question, mine([this] { makeUp(); }));
}

void SignCell::OpenItemMessage() {
  HOTFIX(this);
  if (MainButtonUi::_instance && info->reward_size())
    MainButtonUi::_instance->openItemMessage(info->reward(0).itemid(), object(), 0);
}

void SignCell::makeUp() {
  const RepairSign& repair = SignManager::instance->sginBaseMessage->repairsign();
  const Item& price = repair.cost(0);
  if (InventoryManager::inquireAmount(price.itemid()) < price.num()) return ToastManager::tip(Tip::notEnough);
  const int group = WelfareManager::instance->accruedMonthBaseInfo->signgroup();
  WelfareManager::claimDay(group, info->num(), Repay::Items, group);
}
