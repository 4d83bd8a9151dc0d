/*
 * Keeps one group's goods and shows its tab as chosen or not. The manager's currentButton is
 * shared by all tabs: Select() takes it over from the one before, shows the goods already known
 * and asks for fresh prices.
 */
#include "market/MarketButton.h"

#include "core/utils.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "market/MarketManager.h"
#include "net/messageValue.h"

MEMBERS(MarketButton, Component, groupid, priceChange, Init, UpdatePriceChangeList, Select, UnSelect, typeTxt,
        marketBoard, marketSpr)

void MarketButton::Init(const MarketGroup& group) {
  HOTFIX(this, group);
  typeTxt->setText(group.groupname());
  groupid = group.groupid();
  UpdatePriceChangeList(group);
  // Init can run again for the tab that is open, which must keep its chosen look.
  if (MarketManager::instance->currentButton != this) UnSelect();
}

void MarketButton::UpdatePriceChangeList(const MarketGroup& group) {
  HOTFIX(this, group);
  priceChange = goodsOf(group);
}

void MarketButton::Select() {
  HOTFIX(this);
  Ref<MarketButton>& current = MarketManager::instance->currentButton;
  // Comes before look(0): if this tab is already the current one, the other order would leave it
  // looking not chosen.
  if (current) current->UnSelect();
  current = this;
  look(0, "#ffffff", "#ef301b");
  MarketManager::instance->UpdateGoodsContent(priceChange);  // until the latest prices come
  MarketManager::instance->RequsetChangePriceButton(groupid);
}

void MarketButton::UnSelect() {
  HOTFIX(this);
  look(1, "#f4fff1", "#247929");
}

void MarketButton::look(int state, const char* color, const char* outline) {
  // The sprite list needs both entries, since at() throws for a state without one.
  marketBoard->sprite = marketSpr.at(size_t(state));
  typeTxt->color = utils::getColorFromString(color);
  typeTxt->outline = utils::getColorFromString(outline);
}
