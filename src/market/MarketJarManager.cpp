/*
 * Runs the cash desk's window: the waiting income with its limit on one page, the cards on the
 * other. Show resets the page and asks the server, and Init later fills in the answer. Collecting
 * income and using a card go out as requests whose answers return through OnDataRes; that queues
 * the display changes on the main thread. Using a card leads to a recount and a new request for
 * the score, so the raised limit arrives through Init again.
 */
#include "market/MarketJarManager.h"

#include <algorithm>

#include "building/BuildingType.h"
#include "building/buffIcons.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/Loom.h"
#include "core/cooldown.h"
#include "core/parse.h"
#include "core/tables/item.h"
#include "core/tip.h"
#include "core/utils.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "game/Market.pb.h"
#include "game/Vedio.pb.h"
#include "inventory/InventoryManager.h"
#include "market/MarketScene.h"
#include "market/amounts.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "startup/AdManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/Help.h"

MEMBERS(MarketJarManager, ServerView, jarNum, nowScore, endScore, menuType, itemIdList, nowNum, endNum,
        scoreLimitTip, videoNumText, jarJinDu, buffListContent, CashDeskBoard, GemStoneBoard, sideBtnList,
        GemIcons, BtnGemUse, GemItemNumText, GemItemNameText, InitListener, ClearListener, Init, Show, Close,
        ShowWnd, InitUI, UpdateGemBoard, OnClickUseGemCard, get, sold, requestVideoSpeedUp, reqVideoNum,
        UpdateGetVideoButton, Help, RequestMallScoreBaseShowReq, updateBuffList, OnDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

namespace {

// One list serves both listening and unlistening, so the two cannot drift apart.
constexpr MSG::Id heard[] = {MSG::ItemUseRes, MSG::MarketGetScoreRes};

}  // namespace

void MarketJarManager::created() {
  InitListener();
  // Must be matched by the removal in destroyed, or the buff list would go on calling a destroyed
  // object.
  BuffManager::changed.add({this, &MarketJarManager::updateBuffList});
}

void MarketJarManager::destroyed() {
  ClearListener();
  BuffManager::changed.remove({this, &MarketJarManager::updateBuffList});
}

void MarketJarManager::frame(float) {
  BuffManager::updateBuffTime();
}

// --- The cash desk ---

void MarketJarManager::Init(Shared<const MarketScoreRes> res) {
  HOTFIX(this, res);
  const int more = res->scorestoragelimitbuff();
  // The buff is added to the basic limit: 1000 and 200 give 1200, shown in green because a buff is
  // at work.
  endScore = float(res->scorestoragelimitmax()) + float(more);
  // Needs endScore set first, since the bar is measured against it. An answer without a reward
  // counts as no income.
  showIncome(res->reward().empty() ? 0 : res->reward(0).num());
  endNum->setText(digits(endScore));
  endNum->color = utils::getColorFromString(more >= 1 ? "#25C088" : "#6671A7");
  scoreLimitTip->setText(usedText(res->scorelimituse(), res->scorelimitmax()));
  updateBuffList(BuffManager::buffList);
}

void MarketJarManager::showIncome(double income) {
  // get tests jarNum, so the amount shown and the amount that allows collecting change together.
  jarNum = nowScore = float(income);
  nowNum->setText(digits(income));
  // 300 of 1200 fills a quarter; income above the limit stays at a full bar, and a limit of 0
  // leaves it empty.
  jarJinDu->fillAmount = endScore > 0 ? std::clamp(nowScore / endScore, 0.f, 1.f) : 0;
}

void MarketJarManager::Show() {
  HOTFIX(this);
  // Blanks the card slots, so nothing from the last opening shows before the cards page fills
  // them.
  InitUI();
  // Without this ShowWnd(0) would return early if the desk was the page last open, and the boards
  // would not be set.
  menuType = -1;
  ShowWnd(0);
  object().setActive(true);
  askAgain();
  Guide::did(Act::CashOpened);
}

void MarketJarManager::askAgain() {
  if (MarketScene::instance) MarketScene::instance->RequestMainMarket();
  reqVideoNum();
}

void MarketJarManager::Close() {
  HOTFIX(this);
  object().setActive(false);
  Guide::did(Act::CashClosed);
}

void MarketJarManager::ShowWnd(int type) {
  HOTFIX(this, type);
  if (type == menuType) return;
  menuType = type;
  if (type != 0 && type != 1) return;
  const bool cards = type == 1;
  // Entries 1 and 2 are on for the cards, 0 and 3 for the desk, so each tab swaps between its open
  // and closed look.
  for (size_t i = 0; i < sideBtnList.size(); ++i) sideBtnList[i]->setActive(cards == (i == 1 || i == 2));
  GemStoneBoard->setActive(cards);
  CashDeskBoard->setActive(!cards);
  // The cards are counted when their page opens, so the numbers are those of that moment.
  if (cards) UpdateGemBoard();
}

void MarketJarManager::get() {
  HOTFIX(this);
  if (!mayAsk(MSG::MarketGetScoreReq)) return;
  // Nothing to collect gives a tip and sends no request.
  if (jarNum <= 0) return ToastManager::tip("收银台暂无收入");
  collects.send(MarketGetScoreReq(), {MSG::MarketGetScoreRes});
}

void MarketJarManager::sold() {
  HOTFIX(this);
  if (MarketScene::instance) MarketScene::instance->RequestMainMarket();
}

void MarketJarManager::RequestMallScoreBaseShowReq() {
  HOTFIX(this);
  if (mayAsk(MSG::MallScoreBaseShowReq)) Net::send(MallScoreBaseShowReq());
  // Not held back by mayAsk: the score is asked for on each call, even when the request above is
  // skipped.
  Net::send(MarketScoreReq());
}

void MarketJarManager::Help() {
  HOTFIX(this);
  showHelp(Tarn::CommonVariable::TipType::helpMarketJar);
}

void MarketJarManager::updateBuffList(const BuffManager::Buffs& list) {
  HOTFIX(this, list);
  offerBuffs(*buffListContent, list, BuildingType::nongmaoshichang);
}

// --- More room for a video ---

void MarketJarManager::requestVideoSpeedUp() {
  HOTFIX(this);
  // The object's number goes along with the video and is compared on return, so a reward asked for
  // elsewhere is ignored.
  const int64_t asked = object().number();
  AdManager::requestRewardAD(AdManager::AdModule::MarketJarEndScoreUp, asked, {}, [asked](int64_t granted) {
    if (granted != asked) return;
    // Captures nothing of this object, so it still works if the desk is gone when the video ends;
    // the scene is tested when it runs.
    Loom::QueueOnMainThread([] {
      if (MarketScene::instance) MarketScene::instance->RequestMainMarket();
    });
  });
}

void MarketJarManager::reqVideoNum() {
  HOTFIX(this);
  constexpr int group = 26;
  RewardAdNumReq request;
  AdId& video = *request.add_adid();
  video.set_moduleid(AdManager::AdModule::MarketJarEndScoreUp);
  video.set_groupid(group);
  Net::send(request);
}

void MarketJarManager::UpdateGetVideoButton(int videoNum) {
  HOTFIX(this, videoNum);
  videoNumText->setText(str(videoNum));
}

// --- The cards ---

void MarketJarManager::InitUI() {
  HOTFIX(this);
  for (const auto& icon : GemIcons) icon->setEnabled(false);
  for (const auto& button : BtnGemUse) button->click.clear();
  for (const auto& texts : {GemItemNumText, GemItemNameText})
    for (const auto& text : texts) text->setText("");
}

void MarketJarManager::UpdateGemBoard() {
  HOTFIX(this);
  // The slots run parallel to itemIdList, so each of the lists set in the scene needs at least as
  // many entries, three by default.
  for (size_t i = 0; i < itemIdList.size(); ++i) {
    const int id = itemIdList[i], held = InventoryManager::inquireAmount(id);
    const auto row = ItemJsonData::getItemData(id);
    // A card without a table row leaves its slot as it was, blank after InitUI.
    if (!row) continue;
    GemIcons[i]->sprite = AssetsManager::LoadItemIcon(id);
    // A slot without a picture keeps its image off.
    GemIcons[i]->setEnabled(bool(GemIcons[i]->sprite));
    GemItemNumText[i]->setText(str(held));
    GemItemNameText[i]->setText(row->F_name);
    BtnGemUse[i]->interactable = held > 0;
    // This runs again after each card used, so without clearing the handlers would pile up on the
    // button.
    BtnGemUse[i]->click.clear();
    BtnGemUse[i]->click.add(mine([this, id] { OnClickUseGemCard(id); }));
  }
}

void MarketJarManager::OnClickUseGemCard(int itemId) {
  HOTFIX(this, itemId);
  if (!mayAsk(MSG::ItemUseReq)) return;
  ItemUseReq request;
  request.set_itemid(itemId);
  request.set_itemnum(1);
  if (uses.send(request, {MSG::ItemUseRes})) ToastManager::tip(Tip::used);
}

void MarketJarManager::InitListener() {
  HOTFIX(this);
  MsgManager::listen(heard, {this, &MarketJarManager::OnDataRes});
}

void MarketJarManager::ClearListener() {
  HOTFIX(this);
  MsgManager::unlisten(heard, {this, &MarketJarManager::OnDataRes});
}

void MarketJarManager::OnDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg == MSG::MarketGetScoreRes)  // what has come since is told later
    return Loom::QueueOnMainThread(mine([this] { showIncome(0); }));
  if (msg != MSG::ItemUseRes) return;
  Loom::QueueOnMainThread(mine([this, item = messageEvent.as<ItemUseRes>()->itemid()] {
    // Other items used elsewhere give the same answer, so the ones not listed here are passed
    // over, as is a hidden window.
    if (!object().activeInScene() || !std::ranges::count(itemIdList, item)) return;
    UpdateGemBoard();
    RequestMallScoreBaseShowReq();
  }));
}
