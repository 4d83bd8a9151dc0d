// What has been drawn: wrapped cards that are turned over one by one. Whoever is new introduces himself.
#include "hero/HeroEmploy.h"

#include "core/AssetsManager.h"
#include "core/Loom.h"
#include "core/MusicManager.h"
#include "core/ids.h"
#include "core/tables/hero.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/Item.pb.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroDrawCard.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/messageValue.h"
#include "task/Achievement.h"
#include "task/Guide.h"
#include "ui/EffectsManager.h"
#include "ui/itemCell.h"

void HeroEmploy::showHeroDrawResult(Shared<const HeroDrawRes> heroDrawRes) {
  HOTFIX(this, heroDrawRes);
  // total stays fixed while index counts down to 0, so total - index is the next card to turn.
  const int count = total = index = heroDrawRes->rewards_size();
  // Both nodes must be switched before the loop, because card() asks resultSingle where the cards
  // are.
  resultSingle->setActive(count == 1);
  resultTen->setActive(count != 1);
  for (int i = 0; i < count; ++i) {
    const DrawRewardInfo& reward = heroDrawRes->rewards(i);
    // With several cards the cell is fetched before card(i) reads the child at that place. A
    // single card has its own node and needs no cell.
    if (count > 1) cellAt(*resultTen, i);
    card(i).initCard(reward.rewardid(), reward.rewardnum());
  }
  endCells(*resultTen, count);
  resultNode->setActive(true);
  resultEffMang->Open(nullptr, false, nullptr);
  MusicManager::play(Sound::drawResult);
  // The old routine has to end first: two of them would count down the same index.
  revealing.stop();
  revealing = reveal();
}

HeroDrawCard& HeroEmploy::card(int index) const {
  return *(resultSingle->active() ? *resultSingle : resultTen->child(index)).get<HeroDrawCard>();
}

// Turns the cards in order, waiting for each one and then for the new hero on it. Once isFinish is
// set, the remaining cards turn without a pause and their new heroes follow afterwards. If the
// player presses while the third of ten is turning, that card finishes and its hero is welcomed;
// then the other seven turn at once.
Routine HeroEmploy::reveal() {
  infoPool.clear();
  isFinish = isOpen = false;
  resultText->setText(total > 1 ? "全部打开" : "收下");
  co_await seconds(0.5f);
  while (index > 0) {
    ShowDrawCard();
    // The last card doesn't skip ahead, so heroes gathered during the quick turning still get
    // their introductions below.
    if (isFinish && index > 0) continue;
    if (!isFinish) co_await turning;
    while (!infoPool.empty()) {
      // If OpenShow() finds no row for the hero, isOpen stays false and the loop goes straight on
      // to the next one.
      OpenShow();
      while (isOpen) co_await nextFrame();
    }
  }
  resultText->setText("收下");
  meansAnew(*resultText->object().parent());  // whoever has just opened all cards wants to see them
}

void HeroEmploy::ShowDrawCard() {
  HOTFIX(this);
  if (index <= 0) return;
  // index is lowered after its old value is used: with ten cards, 10 gives card 0 and 1 gives card
  // 9.
  HeroDrawCard& next = card(total - index--);
  turning = next.turnOver();
  // SaveHero() also remembers the hero, so one who is drawn twice in the same ten is queued only
  // once.
  if (next.hero() && !SaveHero(str("hero", next.hero()))) infoPool.push_back(next.hero());
  if (!isFinish) MusicManager::play(Sound::panelOpen);
}

void HeroEmploy::closeResult() {
  HOTFIX(this);
  // One button has two meanings: while cards are still being revealed it only hurries them, and
  // the result closes on a press after reveal() has ended.
  if (revealing.running()) return void(isFinish = true);
  // Counts as seen from here on; otherwise closed() would announce the same rewards again.
  untaken = nullptr;
  resultEffMang->Close(
      [] {
        Guide::did(Act::TookCards);
        Achievement::celebrateNext();
      },
      false);
}

// Whoever has left the window too early hears of it as of any other present.
void HeroEmploy::closed() {
  // Taking the pointer out also empties it, so closing the window a second time announces nothing.
  const auto drawn = std::exchange(untaken, nullptr);
  if (!drawn) return;
  constexpr int gained = 1;
  ItemShowRes present;
  present.set_showtype(gained);
  for (const DrawRewardInfo& reward : drawn->rewards()) {
    ItemInfo& item = *present.add_items();
    item.set_itemid(reward.rewardid());
    item.set_num(reward.rewardnum());
  }
  // The event is built now and kept alive by the queued function, which broadcasts it later, when
  // this method and its locals are gone.
  Loom::QueueOnMainThread([event = std::shared_ptr(Message::eventOf(toValue(present)))] {
    Tarn::MsgManager::BroadcastMsg(MSG::ItemShowRes, *event);
  });
}

bool HeroEmploy::presents() {
  HOTFIX_VALUE();
  return instance && instance->resultNode->activeInScene();
}

void HeroEmploy::OpenShow() {
  HOTFIX(this);
  if (infoPool.empty()) return;
  const int hero = infoPool.front();
  // Removed before the row is looked up, so a hero without one can't keep reveal() in its loop.
  infoPool.pop_front();
  const auto row = HeroStarJsonData::star(hero, 1);
  if (!row) return;
  // Set only when the introduction really starts. reveal() waits until CloseShow() clears it, and
  // without a visible panel nobody could close it.
  isOpen = true;
  newName->setText(row->F_hero_name);
  newRank->sprite = AssetsManager::LoadHeroTitleSprite(row->F_quality);
  heroShow->setActive(true);
  showEffMang->Open(mine([=, this] {
                      heroSpine.show(hero, *heroPlace, 1.7f);
                      // The button stays locked until letGo() runs.
                      newClose->interactable = false;  // nobody is sent away before he was seen
                      later(1, &HeroEmploy::letGo);
                    }),
                    true, nullptr);
}

void HeroEmploy::letGo() {
  newClose->interactable = true;
}

void HeroEmploy::CloseShow() {
  HOTFIX(this);
  // isOpen is cleared only when the closing effect calls back. Doing it at once would let reveal()
  // start the next introduction while this one is still leaving.
  showEffMang->Close(mine([this] {
                       heroSpine.putAway();
                       isOpen = false;
                       Guide::did(Act::Welcomed);
                     }),
                     false);
}
