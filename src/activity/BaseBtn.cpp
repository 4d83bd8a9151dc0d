/*
 * Shows one day of a sign-in with its reward and claims it when pressed. It serves two layouts:
 * the shorter InitBtns goes with OnClick and onClickVideoCheck, the one with sourceNum goes with
 * OnSourceClick. Both begin with setDay, which stores the group, day and item that the claims and
 * the item methods read later, so InitBtns must run before a press. The claims themselves are made
 * by WelfareManager.
 */
#include "activity/BaseBtn.h"

#include "activity/WelfareManager.h"
#include "core/AssetsManager.h"
#include "core/parse.h"
#include "core/tables/item.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Welfare.pb.h"
#include "main/MainButtonUi.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "startup/AdManager.h"
#include "task/Guide.h"
#include "ui/itemCell.h"

MEMBERS(BaseBtn, Component, signGroup, signNum, itemId, rewardAmount, OnClick, onClickVideoCheck,
        OnSourceClick, OpenItemMessage, GetSprite, GetItemName, spinePause, itemImage, checkImage,
        canReceiveImage, shadeImage, btnGet, btnVideo, itemNameTxt, dateTxt, amountTxt, button, board,
        propcard, (InitBtns, void(const SignInfo&, int, int), void(const SignInfo&, int, int, int)))

using State = WelfareManager::WELFARE_STATE;
using Repay = WelfareManager::Repay;

namespace {

// The seven days ask for the first group on offer.
int firstGroup() {
  // Gives 0 while the groups have not arrived, and also when there are none.
  const auto& groups = WelfareManager::signTypeInfos;
  return groups && groups->signtypes_size() ? groups->signtypes(0).signgroup() : 0;
}

// The first character, which may take several bytes.
size_t firstLength(const std::string& text) {
  // In UTF-8 the further bytes of a character have 10 as their top bits. "A" gives 1, "第" with its
  // bytes E7 AC AC gives 3, and an empty text 0. A cut in between would break the character.
  size_t length = text.empty() ? 0 : 1;
  while (length < text.size() && (text[length] & 0xC0) == 0x80) ++length;
  return length;
}

}  // namespace

void BaseBtn::setDay(const SignInfo& day, int group, int number) {
  signInfo = std::make_shared<SignInfo>(day);
  signGroup = group;
  // The number counts from 0: 6 becomes day 7, which the seven-day layout treats as the last.
  signNum = number + 1;
  // Only the first reward is shown; a day without any gets item 0 and amount 0.
  itemId = day.reward_size() ? day.reward(0).itemid() : 0;
  rewardAmount = day.reward_size() ? day.reward(0).num() : 0;
  showItem(object(), itemId, "");
  checkImage->setActive(day.state() == State::hasSign);
  canReceiveImage->setActive(day.state() == State::canSign);
}

// --- Seven days ---

void BaseBtn::InitBtns(const SignInfo& day, int Group, int Num) {
  HOTFIX(this, day, Group, Num);
  constexpr int last = 7;
  setDay(day, Group, Num);
  // Needs the itemId that setDay has just stored.
  showHero();
  if (btnGet) btnGet->setActive(day.state() == State::canSign);
  if (btnVideo) btnVideo->setActive(day.state() == State::timeOver);

  std::string name = GetItemName();
  if (signNum == last) {
    const size_t first = firstLength(name);
    name = "<size=48><i>" + name.substr(0, first) + "</i></size>" + name.substr(first);
  }
  // A single piece shows the bare name, five pieces add "x5".
  itemNameTxt->setText(name + (rewardAmount > 1 ? str("x", rewardAmount) : ""));
}

void BaseBtn::showHero() {
  constexpr int hero = 21;
  const auto row = ItemJsonData::getItemData(itemId);
  if (!row || row->F_type != hero) return heroSpine.putAway();
  itemImage->setActive(false);
  // A refresh with the same hero leaves the running portrait alone.
  if (heroSpine.model() != row->F_parameter) appear(row->F_parameter);
}

void BaseBtn::appear(int model) {
  // Hangs on the parent, since showHero has hidden the image itself.
  heroSpine.show(model, *itemImage->parent(), 0.8f);
}

// He has stopped to blink when the window closed or another tab was chosen.
void BaseBtn::shown() {
  if (const int model = heroSpine.model()) appear(model);
}

// --- What a day brings ---

Sprite BaseBtn::GetSprite(const SignInfo& info) {
  HOTFIX_VALUE(this, info);
  return info.reward_size() ? AssetsManager::LoadItemIcon(info.reward(0).itemid()) : Sprite();
}

std::string BaseBtn::GetItemName() {
  HOTFIX_VALUE(this);
  const auto row = ItemJsonData::getItemData(itemId);
  return row ? std::string(row->F_name) : "";
}

void BaseBtn::OpenItemMessage() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->openItemMessage(itemId, itemImage, 0);
}

// --- Claims ---

void BaseBtn::OnClick() {
  HOTFIX(this);
  if (WelfareManager::mayClaim(MSG::SginBaseRewardReq))
    WelfareManager::claimDay(signGroup, signNum, Repay::None, firstGroup());
}

void BaseBtn::onClickVideoCheck() {
  HOTFIX(this);
  const int64_t own = object().number();
  // Group and day are copied when the advert is requested, so the claim is for that day even if
  // InitBtns gives the button another one meanwhile. The callback doesn't use the button itself,
  // which may be gone by then.
  AdManager::requestRewardAD(AdManager::AdModule::BuQian, own, {signGroup, signNum},
                             [own, group = signGroup, day = signNum](int64_t watched) {
                               if (watched != own) return;
                               WelfareManager::claimDay(group, day, Repay::Video, firstGroup());
                             });
}

void BaseBtn::spinePause() {
  HOTFIX(this);
  heroSpine.rest();
}

// --- Cumulative ---

void BaseBtn::InitBtns(const SignInfo& day, int Group, int Num, int sourceNum) {
  HOTFIX(this, day, Group, Num, sourceNum);
  setDay(day, Group, Num);
  const bool ready = day.state() == State::canSign;
  // Shades days already claimed and those that were missed: with a sourceNum of 5, day 3 is shaded
  // if it can't be claimed, but day 5 is not.
  shadeImage->setActive(day.state() == State::hasSign ||
                        (day.state() == State::canNotSign && signNum < sourceNum));
  // Index 0 is the ordinary board and 1 the one to claim; at throws if fewer than two sprites are
  // set.
  board->sprite = propcard.at(ready);
  button->setEnabled(ready);
  dateTxt->setText(str("第 ", signNum, " 天"));
  amountTxt->setText(rewardAmount > 1 ? str("*", rewardAmount) : "");
}

void BaseBtn::OnSourceClick() {
  HOTFIX(this);
  if (!WelfareManager::mayClaim(MSG::SginBaseRewardReq)) return;
  // The button's own group goes last here, where the seven days pass the first group on offer.
  WelfareManager::claimDay(signGroup, signNum, Repay::None, signGroup);
  Guide::did(Act::SignedIn);
}
