// The list of the pass' levels, and how the player's progress moves in it.
#include "activity/ActiveTicket.h"

#include <algorithm>
#include <map>

#include "activity/FinalItem.h"
#include "activity/NormalItem.h"
#include "activity/SignManager.h"
#include "activity/TicketEffectManager.h"
#include "activity/WelfareManager.h"
#include "core/DataDicConventer.h"
#include "core/tables/activity.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/layoutGroup.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "game/ActivityMsg.pb.h"
#include "main/MainMenuManager.h"
#include "net/messageValue.h"

void ActiveTicket::updateItemList(Shared<const ActiveBaseShowRes> res) {
  HOTFIX(this, res);
  activeId = res->acitiveid();
  const bool unlocks = !toshow && res->isvip() && !vipUnlock;
  vipUnlock = vipStaticUnLock = res->isvip();
  if (WelfareManager::instance) WelfareManager::instance->signManager->initPass();
  if (res->rewards().empty()) return;

  fileRows(*res);
  const Places places = fillList(*res, unlocks);
  if (const Ref<MainMenuManager> menu = MainMenuManager::instance)
    menu->btnActiveTicket->findDeep("badge")->setActive(bool(rightItem));
  const float middle = places.first / 2;
  levelText->setText(str(toshow ? res->prelevel() : res->level()));
  levelProgress->fillAmount = res->level() >= maxLevel ? 1 : partOfLevel(res->prelevel(), res->preexp());
  listProgress->fillAmount = (places.seen - middle) / places.whole;
  showOffers(*res);

  const float forward = scrollTo(places.reached - middle, places.reached, places.whole);
  if (std::exchange(toshow, false)) {
    srTargetPos = scrollTo(places.seen, places.seen, places.whole);
    bool begun = false;
    guarded([&] {
      const bool moves = showUpgradeLevel(res->preexp(), res->exp(), res->prelevel(), res->level(),
                                          (places.reached - middle) / places.whole, forward);
      if (moves) requestShowLevel();
      begun = moves;
    });
    waitforanime = begun;  // else nothing would end the waiting
  }
  if (unlocks) showItemUnlock();
  onRectValChanged();
}

void ActiveTicket::fileRows(const ActiveBaseShowRes& state) {
  maxLevel = 0;
  ActiveTicketJsonData::clear();
  for (const ActiveRewardInfo& info : state.rewards()) {
    const auto row = DataDicConventer::convertData<ActiveTicketJsonData>(info.leveldata());
    if (!row) continue;
    row->normalGetOver = info.getreward();
    row->vipGetOver = info.getrewardvip();
    row->nowLevel = state.level();
    row->locked = !state.isvip();
    row->init();
    maxLevel = std::max(maxLevel, row->level);
  }
}

ActiveTicket::Places ActiveTicket::fillList(const ActiveBaseShowRes& state, bool unlocks) {
  Places places;
  leftItem = rightItem = nullptr;
  int count = 0;
  const auto& rows = ActiveTicketJsonData::dataDic;
  for (const auto& [level, row] : std::map(rows.begin(), rows.end())) {
    const bool final = row->RewardNormal().empty();
    SceneObject& item = itemAt(count, final);
    if (final)
      item.get<FinalItem>()->init(row);
    else
      item.get<NormalItem>()->init(row, unlocks);
    const bool waits = final ? item.get<FinalItem>()->waits() : item.get<NormalItem>()->waits();
    if (waits) rightItem = item;
    if (waits && !final && !leftItem) leftItem = item;

    const float width = item.size().x;
    if (!count++) places.first = width;
    places.whole += width;
    if (level <= state.level()) places.reached += width;
    if (level <= std::min(state.level(), state.prelevel())) places.seen += width;
  }
  while (itemContent->childCount() > count) itemContent->child(count).destroy();
  for (const Ref<SceneObject>& part :
       {Ref(itemContent->parent()), Ref<SceneObject>(listProgressBoard), Ref(&listProgress->object())})
    part->setSize({places.whole, part->size().y});
  return places;
}

SceneObject& ActiveTicket::itemAt(int place, bool final) {
  if (place < itemContent->childCount()) {
    SceneObject& old = itemContent->child(place);
    if (bool(old.get<FinalItem>()) == final) return old;
    old.destroy();
  }
  SceneObject& item = copy(*itemTemplates.at(final), &*itemContent);
  item.setSiblingIndex(place);
  item.setActive(true);
  return item;
}

void ActiveTicket::showOffers(const ActiveBaseShowRes& state) {
  ticketObj->setActive(true);
  vipBuyOver->setActive(state.isvip());
  btnVipBuy->setActive(!state.isvip());
  btnBuyLevel->setActive(state.isvip() && state.level() < state.moneylevel());
  btnToGetScore->setActive(state.level() < maxLevel);
  maxLevelTip->setActive(state.level() >= maxLevel);
}

// How far the list must be scrolled to have a level in its middle: 0 to 1.
float ActiveTicket::scrollTo(float end, float middle, float whole) const {
  const float window = viewRect->size().x;
  if (end <= window) return 0;
  return whole - middle <= window / 2 ? 1 : (middle - window / 2) / (whole - window);
}

// --- Rewards out of sight, and what they are ---

void ActiveTicket::onRectValChanged() {
  HOTFIX(this);
  const Rect window = viewRect->worldRect();
  tipL->setActive(leftItem && leftItem->worldRect().right() < window.x);
  tipR->setActive(rightItem && rightItem->worldRect().x > window.right());
}

void ActiveTicket::showDetail(Row<ActiveTicketJsonData> info, Ref<SceneObject> anchor, int type) {
  HOTFIX(this, info, anchor, type);
  constexpr int paid = 1;
  constexpr float above = 80;
  tipDetail->setActive(true);
  tipDetail->setWorldPosition(anchor->worldPosition());
  tipDetail->setPosition(tipDetail->position() + Vec3{0, above});
  const auto write = [this](const char* place, const std::string& text) {
    tipDetail->find(place)->get<Text>()->setText(text);
  };
  write("title", type == paid ? info->name2 : info->name1);
  write("tip", type == paid ? info->describe2 : info->describe1);
  write("levelBoard/num", str(info->level));
}

void ActiveTicket::hideDetail() {
  HOTFIX(this);
  tipDetail->setActive(false);
}

// --- Movements ---

float ActiveTicket::partOfLevel(int level, int exp) const {
  const auto row = ActiveTicketJsonData::getItemData(level);
  return !row || row->exp <= 0 ? 0 : std::clamp(float(exp) / float(row->exp), 0.0f, 1.0f);
}

void ActiveTicket::moveLevelBar(float to, Action then) {
  const float from = levelProgress->fillAmount, width = levelProgress->object().size().x;
  Tween::run(levelProgress, 1, [=, this](float part) {
    levelProgress->fillAmount = std::lerp(from, to, part);
    levelExptip->object().setPosition({(levelProgress->fillAmount - 0.5f) * width, 0});
  }).then(std::move(then));
}

bool ActiveTicket::showUpgradeLevel(int preExp, int nowExp, int preLevel, int nowLevel, float listNowrate,
                                    float toSrRate) {
  HOTFIX_VALUE(this, preExp, nowExp, preLevel, nowLevel, listNowrate, toSrRate);
  const bool rises = nowLevel != preLevel;
  if (preLevel >= maxLevel || !ActiveTicketJsonData::getItemData(preLevel) || (!rises && nowExp <= preExp))
    return false;
  waitforanime = true;
  levelProgress->fillAmount = partOfLevel(preLevel, preExp);
  levelExptip->show(nullptr, 0);
  const Action arrived = mine([=, this] {
    levelExptip->hide();
    if (rises) return showListLevelUpgrade(listNowrate, toSrRate);
    comeToRest();
  });
  moveLevelBar(rises ? 1 : partOfLevel(preLevel, nowExp),
               mine([=, this] { showLevel(nowLevel, nowExp, rises, arrived); }));
  return true;
}

// The bar is full: the number leaps, and the bar begins anew.
void ActiveTicket::showLevel(int level, int exp, bool rises, Action then) {
  if (levelText->text() != str(level)) {
    levelEffect->setActive(true);
    later(1, [this] { levelEffect->setActive(false); });
  }
  levelText->setText(str(level));
  if (!rises) return then();
  SceneObject& number = levelText->object();
  Tween::stop(number);
  Sequence(number).append(Tween::scale(number, 2.5f, 0.2f)).append(Tween::scale(number, 1, 0.3f));
  const float rest = level >= maxLevel ? 1 : partOfLevel(level, exp);
  levelProgress->fillAmount = 0;
  if (rest <= 0) return then();
  moveLevelBar(rest, std::move(then));
}

void ActiveTicket::showListLevelUpgrade(float procrate, float disrate) {
  HOTFIX(this, procrate, disrate);
  listExptip->show(nullptr, 0);
  const float from = listProgress->fillAmount, width = listProgress->object().size().x;
  Tween::run(listProgress, 1, [=, this](float part) {
    listProgress->fillAmount = std::lerp(from, procrate, part);
    listExptip->object().setPosition({width * listProgress->fillAmount, 0});
  });
  Tween::scroll(srItemList, {disrate, 0}, 3).then(mine([=, this] {
    listExptip->hide();
    srTargetPos = disrate;
    comeToRest();
  }));
}

void ActiveTicket::comeToRest() {
  waitforanime = false;
  if (askAtRest) requestActiveState();
}

// One lock after the other.
void ActiveTicket::showItemUnlock() {
  HOTFIX(this);
  constexpr float pause = 0.05f;
  for (int i = 0; i < itemContent->childCount(); ++i)
    if (NormalItem* item = itemContent->child(i).get<NormalItem>()) item->showUnlock(pause * float(i));
}
