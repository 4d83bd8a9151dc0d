/*
 * Lets the player pick presents for a hero and shows the level and experience they would bring
 * before the server confirms anything. Each pick is added to selectItems, and the preview is
 * worked out again from the hero's stored favor. Use() sends only what hasn't been sent yet, so
 * picking and sending can alternate. Init() drops the choice and starts from the stored values;
 * callers check isAhead() first if they don't want to lose a choice in progress.
 */
#include "hero/HeroLevelUp.h"

#include <algorithm>

#include "core/coloured.h"
#include "core/tables/hero.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/heroMsg.pb.h"
#include "hero/heroLevelCell.h"
#include "hero/skills.h"
#include "net/send.h"
#include "ui/EffectsManager.h"
#include "ui/itemCell.h"

MEMBERS(HeroLevelUp, Component, Show, Init, Close, addItemDic, Use, computeLevel, computeExp, nextExp, Title,
        level, expText, currSkillText, nextSkillText, expFill, addFill, effect, content, btnUse, UpdateLevel)

namespace {

constexpr const char* better = "#17BF53";

// Null if the table has no such level for the model.
Row<HeroFavorJsonData> levelRow(int model, int level) {
  return HeroFavorJsonData::getItemData(tableKey(model, level));
}

}  // namespace

void HeroLevelUp::Show() {
  HOTFIX(this);
  object().setActive(true);
  effect->Open(nullptr, true, nullptr);
  Init();
}

void HeroLevelUp::Close() {
  HOTFIX(this);
  effect->Close(nullptr, false);
  // Presents not yet sent are dropped. Those already sent are not called back.
  selectItems.clear();
}

void HeroLevelUp::Init() {
  HOTFIX(this);
  selectItems.clear();
  curryObj = object().inParents<HeroBaseUpdate>()->curryHeroMessage;
  const HeroFavor& favor = *curryObj->favor;
  computeLevel = favor.level();
  computeExp = favor.exp();
  btnUse->interactable = true;
  // Answers to earlier sendings may still arrive after this; taken() copes with that.
  underWay = 0;
  Title->setText(str("等级提升(", HeroStarJsonData::star(favor.modelid(), 1)->F_hero_name, ")"));
  level->setText(str(computeLevel));

  // A model without an entry takes no presents and gets an empty list.
  const auto* presents = HeroItemExpJsonData::dataDic.get(favor.modelid());
  const int count = presents ? int(presents->size()) : 0;
  for (int i = 0; i < count; ++i)
    cellAt(*content, i).get<heroLevelCell>()->Init(presents->at(size_t(i)), this);
  endCells(*content, count);

  const auto row = levelRow(favor.modelid(), favor.level());
  // The top level is known by a missing row or by a cost of 0.
  const bool full = !row || row->f_hero_favor_exp <= 0;
  currSkillText->setText(row ? skillText(*row) : "");
  nextSkillText->setText(full ? "已达到最高等级" : currSkillText->text());  // until the presents are enough
  // A full level has no cost, so 1 serves as the divisor for the bars.
  nextExp = full ? 1 : float(row->f_hero_favor_exp);
  expText->setText(full ? "已满" : str(coloured("#F6FF9D", favor.exp()), "/", nextExp));
  // 30 of 120 sets both bars to 0.25; later picks move only addFill until a level is passed.
  expFill->fillAmount = addFill->fillAmount = full ? 1 : float(favor.exp()) / nextExp;
}

// --- The choice ---

bool HeroLevelUp::isFull() const {
  // Tests the previewed level, so picks that haven't been sent count as well. A model without a
  // known top level takes nothing more.
  const int* top = HeroFavorJsonData::maxLevelDataDic.get(curryObj->info->modelid());
  return !top || computeLevel >= *top;
}

int HeroLevelUp::chosen(int itemId) const {
  // Only looks the item up; asking about it mustn't create an entry.
  const ItemMessageExp* item = selectItems.get(itemId);
  return item ? item->num : 0;
}

void HeroLevelUp::addItemDic(int itemId) {
  HOTFIX(this, itemId);
  const HeroFavor& favor = *curryObj->favor;
  ItemMessageExp& item = selectItems[itemId];
  ++item.num;
  // The item must be listed for this model, as the list built in Init() is.
  item.exp = HeroItemExpJsonData::HeroItemDic.at(tableKey(favor.modelid(), itemId))->f_exp;
  int total = 0;
  // The sum covers the whole choice, because UpdateLevel() starts again from the stored level on
  // each pick. Adding only the new item would lose the earlier ones.
  for (const auto& [id, one] : selectItems) total += one.exp * one.num;
  // Must run before the texts and the bar, which read the nextExp and computeLevel it sets.
  UpdateLevel(total, favor.level(), favor.exp());
  expText->setText(str(favor.exp(), "/", nextExp, "   ", coloured("#15FF69", "+", total)));
  addFill->fillAmount = float(computeExp) / nextExp;
  level->setText(str(computeLevel));
}

// Adds experience to a level, and what is left over to the next one.
void HeroLevelUp::UpdateLevel(int addExp, int nowLevel, int nowExp) {
  // Climbs one level per call. With 80 of 100 at level 3 and 150 added, the sum is 230: level 4 is
  // reached with 130 left. If level 4 takes 200, the next call stops there with computeExp 130 and
  // nextExp 200.
  HOTFIX(this, addExp, nowLevel, nowExp);
  const int model = curryObj->info->modelid();
  const auto row = levelRow(model, nowLevel);
  if (!row || row->f_hero_favor_exp <= 0) return;
  nextExp = float(row->f_hero_favor_exp);
  const int sum = addExp + nowExp;
  if (sum < row->f_hero_favor_exp) return void(computeExp = sum);
  // The stored experience belongs to a level already passed, so only the added part is drawn.
  expFill->fillAmount = 0;
  computeLevel = nowLevel + 1;
  const auto next = levelRow(model, computeLevel);
  if (!next) return;
  nextSkillText->setText(skillText(*next, better));
  // nextExp still holds the cost of the level below, so the bar comes to exactly 1. What is left
  // over is not carried further.
  if (next->f_hero_favor_exp <= 0) return void(computeExp = row->f_hero_favor_exp);  // a full bar
  UpdateLevel(sum - row->f_hero_favor_exp, computeLevel, 0);
}

void HeroLevelUp::Use() {
  HOTFIX(this);
  HeroLevelUpgradeReq request;
  request.set_id(curryObj->info->modelid());
  for (auto& [id, item] : selectItems) {
    // Sends the difference and marks it as sent in one step: 5 picked and 2 sent before gives 3,
    // and sent becomes 5. A second press without new picks finds nothing to send.
    const int more = item.num - std::exchange(item.sent, item.num);
    if (more <= 0) continue;
    Item& present = *request.add_items();
    present.set_itemid(id);
    present.set_num(more);
  }
  if (request.items().empty()) return;
  btnUse->interactable = false;  // until the server has answered
  uses.answered();               // what was sent before is on its way, too
  underWay += uses.send(request);
}

void HeroLevelUp::taken() {
  // Stops at 0, since an answer can arrive after Init() has reset the count.
  underWay = std::max(underWay - 1, 0);
}

// True while a sending is unanswered or a pick is unsent. In either case Init() would wipe a
// preview that the server's list doesn't contain yet.
bool HeroLevelUp::isAhead() const {
  const auto waits = [](const auto& one) { return one.second.num > one.second.sent; };
  return underWay || std::ranges::any_of(selectItems, waits);
}

// The last answer shows the hero anew. Without one he has got nothing, and the player chooses again.
void HeroLevelUp::frame(float) {
  // A locked button with no request waiting means that the wait is over. Init() unlocks it, so
  // this doesn't repeat on each frame.
  if (!btnUse->interactable && !uses.waits()) Init();
}
