// What has been drawn: wrapped cards that are turned over one by one. Whoever is new introduces himself.
#include "hero/HeroEmploy.h"

#include "core/AssetsManager.h"
#include "core/MusicManager.h"
#include "core/ids.h"
#include "core/tables/hero.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroDrawCard.h"
#include "net/messageValue.h"
#include "task/Achievement.h"
#include "ui/EffectsManager.h"
#include "ui/itemCell.h"

void HeroEmploy::showHeroDrawResult(std::shared_ptr<const HeroDrawRes> heroDrawRes) {
  HOTFIX(this, heroDrawRes);
  const int count = heroDrawRes->rewards_size();
  resultSingle->setActive(count == 1);
  resultTen->setActive(count != 1);
  for (int i = 0; i < count; ++i) {
    const DrawRewardInfo& reward = heroDrawRes->rewards(i);
    if (count > 1) cellAt(*resultTen, i);
    card(i).initCard(reward.rewardid(), reward.rewardnum());
  }
  endCells(*resultTen, count);
  resultNode->setActive(true);
  resultEffMang->Open(nullptr, false, nullptr);
  MusicManager::play(Sound::drawResult);
  revealing.stop();
  revealing = reveal(count);
}

HeroDrawCard& HeroEmploy::card(int index) const {
  return *(resultSingle->active() ? *resultSingle : resultTen->child(index)).get<HeroDrawCard>();
}

Routine HeroEmploy::reveal(int count) {
  std::vector<int> waiting;
  skipped = isOpen = false;
  resultText->setText(count > 1 ? "全部打开" : "收下");
  co_await seconds(0.5f);
  for (int i = 0; i < count; ++i) {
    const Tween turning = card(i).turnOver();
    const int hero = card(i).hero();
    if (hero && !SaveHero(str("hero", hero))) waiting.push_back(hero);
    if (skipped) continue;
    MusicManager::play(Sound::panelOpen);
    co_await turning;
    for (const int one : std::exchange(waiting, {})) {
      introduce(one);
      while (isOpen) co_await nextFrame();
    }
  }
  for (const int one : waiting) {
    introduce(one);
    while (isOpen) co_await nextFrame();
  }
  resultText->setText("收下");
}

void HeroEmploy::closeResult() {
  HOTFIX(this);
  if (revealing.running()) return void(skipped = true);
  resultEffMang->Close(&Achievement::celebrateNext, false);
}

bool HeroEmploy::presents() {
  HOTFIX_VALUE();
  return instance && instance->resultNode->activeInScene();
}

void HeroEmploy::introduce(int hero) {
  const auto row = HeroStarJsonData::star(hero, 1);
  if (!row) return;
  isOpen = true;
  newName->setText(row->F_hero_name);
  newRank->sprite = AssetsManager::LoadHeroTitleSprite(row->F_quality);
  heroShow->setActive(true);
  showEffMang->Open(mine([=, this] {
                      heroSpine.show(hero, *heroPlace, 1.7f);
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
  showEffMang->Close(mine([this] {
                       heroSpine.putAway();
                       isOpen = false;
                     }),
                     false);
}
