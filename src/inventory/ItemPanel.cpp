#include "inventory/ItemPanel.h"

#include "core/tables/item.h"
#include "core/timeText.h"
#include "engine/hotfix.h"
#include "engine/slider.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "inventory/InventoryManager.h"
#include "net/NetManager.h"
#include "ui/ExtendButton.h"

MEMBERS(ItemPanel, ServerView, itemId, exchangeNum, totalNum, expireTime, updateSellNum, OnValueChanged,
        Close, title, desc, btnAdd, btnDec, btnUse, exchangeProgress, limitTime, timeNode)

void ItemPanel::open(int item) {
  constexpr float small = 0.6f, time = 0.25f;
  itemId = item;
  const auto row = ItemJsonData::getItemData(item);
  title->setText(row ? std::string(row->F_name) : "");
  desc->setText(row ? std::string(row->F_describe) : "");
  const int64_t* expiry = InventoryManager::itemLimitTime.get(item);
  expireTime = expiry ? *expiry : 0;
  if (timeNode) timeNode->setActive(expireTime > 0);
  showTime();
  object().setActive(true);
  const Ref<SceneObject> board = object().find("board");
  Tween::stop(board);
  board->setScale(small);
  Tween::scale(board, 1, time).ease(Ease::OutBack);
}

void ItemPanel::Close() {
  HOTFIX(this);
  object().setActive(false);
}

// --- How many ---

void ItemPanel::offer(int chosen, int most) {
  exchangeNum = chosen;
  totalNum = most;
  exchangeProgress->interactable = most > 0;
  updateSellNum(0);
}

void ItemPanel::updateSellNum(int delta) {
  HOTFIX(this, delta);
  exchangeNum = std::clamp(exchangeNum + delta, 0, std::max(totalNum, 0));
  showButtons();
  exchangeProgress->setValue(totalNum > 0 ? float(exchangeNum) / float(totalNum) : 1);
  showNumbers();
}

void ItemPanel::showButtons() {
  btnDec->interactable = exchangeNum > 0;
  btnAdd->interactable = exchangeNum < totalNum;
  btnUse->interactable = exchangeNum > 0 && ready && !asked.waits();
}

void ItemPanel::OnValueChanged() {
  HOTFIX(this);
  exchangeNum = int(exchangeProgress->value() * float(totalNum));
  updateSellNum(0);
}

// --- How long it lasts ---

void ItemPanel::frame(float) {
  showButtons();
  showTime();
}

void ItemPanel::showTime() {
  if (expireTime < 1 || !limitTime) return;
  const int64_t left = expireTime - Net::Connection::now();
  limitTime->setText(left < 1 ? "" : largestPart(left, {" 天", "小时", "分", "秒"}));
}
