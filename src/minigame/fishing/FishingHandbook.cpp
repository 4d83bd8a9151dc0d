/*
 * Shows the caught and uncaught fish as a list, the details of the selected one, and a badge when
 * a task reward waits. Show fills the cells and selects the first, and each later click goes
 * through OnSelectFish, which moves the mark and redraws the details from the cell. The badge has
 * its own path: the daily list is stored and the achievements are asked for, and their arrival
 * makes UpdateRedPoint look through both.
 */
#include "minigame/fishing/FishingHandbook.h"

#include <algorithm>

#include "core/Loom.h"
#include "core/ids.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Task.pb.h"
#include "minigame/fishing/FishItem.h"
#include "minigame/fishing/FishingCollectionBonus.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "task/taskGoals.h"
#include "ui/itemCell.h"

MEMBERS(FishingHandbook, ServerView, instance, Show, Hide, OnSelectFish, UpdateFishInfo, OnClickBonus,
        RequestTaskState, RequestTaskList, UpdateRedPoint, InitListener, ClearListener, fishName, fishDesc,
        fishNum, fisCollectNum, fishIcon, rareIcon, rareTags, fishItemPrefab, fishContent, redPoint,
        fishingCollectionBonus, currentFishItem, OnDataRes, dailyList, achieveList)

using Tarn::MsgManager;
using Tarn::Ids::MODEL_ID;

Ref<FishingHandbook> FishingHandbook::instance;

void FishingHandbook::created() {
  instance = this;
  InitListener();
}

void FishingHandbook::destroyed() {
  ClearListener();
}

void FishingHandbook::Show(const OrderedMap<int, int>& fishList, int totalType, int colletType,
                           bool showtask) {
  HOTFIX(this, fishList, totalType, colletType, showtask);
  object().setActive(true);
  redPoint->setActive(false);
  // Forgotten first, so that selecting the first fish does not take the mark from a cell of the
  // last visit.
  currentFishItem = nullptr;
  std::vector<std::pair<int, int>> kinds(fishList.begin(), fishList.end());
  // Best quality first; a negative one marks a fish not yet caught. Those go by id, other ties
  // keep their order: 5 with 3, 9 with -1, 2 with -1 and 7 with 3 become 5, 7, 2, 9.
  std::ranges::stable_sort(kinds, [](const auto& a, const auto& b) {
    return a.second != b.second ? a.second > b.second : a.second < 0 && a.first < b.first;
  });
  int shown = 0;
  for (const auto& [id, quality] : kinds) {
    SceneObject& cell = cellAt(*fishContent, shown, *fishItemPrefab);
    const Ref<FishItem> item = cell.get<FishItem>();
    cell.setActive(true);
    item->Init(id, quality >= 0);
    Button& board = *cell.findDeep("Board")->get<Button>();
    // A cell that was used before would otherwise keep its old handler and run both on a click.
    board.click.clear();
    board.click.add(mine([this, item] { OnSelectFish(item); }));
    // Selected after Init, which turns the mark off.
    if (!shown++) OnSelectFish(item);
  }
  endCells(*fishContent, shown);
  const auto collected = std::ranges::count_if(kinds, [](const auto& kind) { return kind.second > 0; });
  fisCollectNum->setText(str("鱼类收集:( <color=#7dca14>", collected, "</color>/", totalType, " )"));
  fishingCollectionBonus->object().setActive(false);
  if (showtask) OnClickBonus();
  askAgain();
}

void FishingHandbook::Hide() {
  HOTFIX(this);
  object().setActive(false);
}

void FishingHandbook::OnSelectFish(Ref<FishItem> fishItem) {
  HOTFIX(this, fishItem);
  if (currentFishItem) currentFishItem->Select(false);
  currentFishItem = fishItem;
  fishItem->Select(true);
  UpdateFishInfo();
}

void FishingHandbook::UpdateFishInfo() {
  HOTFIX(this);
  if (!currentFishItem) return;
  const FishItem& fish = *currentFishItem;
  // Quality 1 is tag 0. Quality 0 gives -1, which becomes a huge number as size_t, so the checks
  // against rareTags below also keep it out.
  const size_t tag = size_t(fish.Rare() - 1);
  fishIcon->sprite = fish.fishIcon->sprite;
  fishIcon->tint = fish.fishIcon->tint;
  // An uncaught fish is a little darker here than in its cell, where the alpha is 0.5.
  fishIcon->color = fish.Unlocked() ? Color{} : Color{0, 0, 0, 0.6f};
  fishName->setText(fish.Unlocked() ? fish.fishName->text() : "----");
  fishDesc->setText(fish.Desc());
  fishNum->setText(str(fish.FishNum()));
  rareIcon->object().setActive(fish.Unlocked() && tag < rareTags.size());
  if (tag < rareTags.size()) rareIcon->sprite = rareTags[tag];
}

void FishingHandbook::OnClickBonus() {
  HOTFIX(this);
  fishingCollectionBonus->Show();
}

// --- The badge ---

void FishingHandbook::RequestTaskState(int index) {
  HOTFIX(this, index);
  // Nothing is asked for while the handbook is closed; this also ends the chain that a daily
  // answer would go on with.
  if (object().active()) RequestTaskList(index ? MODEL_ID::FishingAchievement : MODEL_ID::FishingDaily);
}

void FishingHandbook::RequestTaskList(int moduleId) {
  HOTFIX(this, moduleId);
  TaskListReq request;
  request.set_moduleid(moduleId);
  Net::send(request);
}

void FishingHandbook::UpdateRedPoint() {
  HOTFIX(this);
  redPoint->setActive(std::ranges::any_of(std::array{dailyList, achieveList}, [](const auto& list) {
    // A list that has not arrived yet is null and counts as having nothing to claim.
    return list &&
           std::ranges::any_of(list->tasks(), [](const auto& one) { return one.state() == toreward; });
  }));
}

void FishingHandbook::InitListener() {
  HOTFIX(this);
  // Removing first keeps a second call from registering the handler twice.
  ClearListener();
  MsgManager::AddListener(MSG::TaskListRes, {this, &FishingHandbook::OnDataRes});
}

void FishingHandbook::ClearListener() {
  HOTFIX(this);
  MsgManager::RemoveListener(MSG::TaskListRes, {this, &FishingHandbook::OnDataRes});
}

void FishingHandbook::OnDataRes(MSG msg, const Message::MessageEvent& event) {
  HOTFIX(this, msg, event);
  if (msg != MSG::TaskListRes) return;
  // Answers to the bonus panel's requests arrive here too, so the badge also follows what happens
  // there. The closure holds the message until the main thread stores it.
  Loom::QueueOnMainThread(mine([this, list = event.as<TaskListRes>()] {
    if (list->moduleid() == MODEL_ID::FishingDaily) {
      dailyList = list;
      RequestTaskState(1);
    } else if (list->moduleid() == MODEL_ID::FishingAchievement) {
      achieveList = list;
      UpdateRedPoint();
    }
  }));
}
