/*
 * Shows the list of past sales with their totals. Open clears the old list and starts the opening
 * effect, whose callback sends the request; init then fills the rows when the window that holds
 * this one passes on the answer.
 */
#include "market/MarketLogsManager.h"

#include "core/CommonVariable.h"
#include "core/cooldown.h"
#include "core/parse.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Market.pb.h"
#include "market/MarketLogCell.h"
#include "market/MarketScene.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "net/send.h"
#include "task/Guide.h"
#include "ui/EffectsManager.h"
#include "ui/Help.h"
#include "ui/itemCell.h"

MEMBERS(MarketLogsManager, ServerView, effect, content, marketLogPrefab, noneTip, saleNum, saleScore, Open,
        RequestMarketSellRecord, init, HelpShuoMing)

void MarketLogsManager::Open() {
  HOTFIX(this);
  endCells(*content, 0);
  noneTip->setActive(false);  // until the server has answered
  // The request waits for the effect's callback, so the rows are not built before that.
  effect->Open(nullptr, false, mine([this] {
                 askAgain();
                 Guide::did(Act::LogsOpened);
               }));
}

void MarketLogsManager::RequestMarketSellRecord() {
  HOTFIX(this);
  if (mayAsk(MSG::MarketSellRecordReq)) Net::send(MarketSellRecordReq());
}

void MarketLogsManager::init(Shared<const MarketSellRecordRes> marketSellRes) {
  HOTFIX(this, marketSellRes);
  int shown = 0;
  for (const MarketSellItem& sale : marketSellRes->marketsellitem()) {
    SceneObject& row = cellAt(*content, shown, *marketLogPrefab);
    // A row taken over from an earlier list may be hidden, so it is switched on again.
    row.setActive(true);
    row.get<MarketLogCell>()->init(sale);
    ++shown;
  }
  // Ends the list after the rows just filled: if 5 were shown before and 3 now, the last 2 must
  // not stay.
  endCells(*content, shown);
  noneTip->setActive(!shown);
  // Count and sum come from the server as they are and are not added up from the rows.
  saleNum->setText(str(marketSellRes->count()));
  saleScore->setText(digits(marketSellRes->sum()));
}

void MarketLogsManager::HelpShuoMing() {
  HOTFIX(this);
  showHelp(Tarn::CommonVariable::TipType::helpMarketLogs);
}
