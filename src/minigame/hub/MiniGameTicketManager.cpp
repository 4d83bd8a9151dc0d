/*
 * Shows the ticket tasks that the server sends and lets the player claim those whose goods are in
 * the inventory. Show sends a request, the answer reaches onDataRes, and a job queued for the main
 * thread rebuilds the rows from it. A claim goes out with the task's id, and its answer leads to a
 * new request rather than a local change, so the rows keep following the server's list. Listening
 * starts in created and ends in destroyed.
 */
#include "minigame/hub/MiniGameTicketManager.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/Loom.h"
#include "core/coloured.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/press.h"
#include "engine/text.h"
#include "game/SmallGame.pb.h"
#include "inventory/InventoryManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "net/sendOnce.h"
#include "ui/BonusnodeUIManager.h"
#include "ui/GetItemId.h"
#include "ui/itemCell.h"

MEMBERS(MiniGameTicketManager, ServerView, Show, InitListener, ClearListener, requestList, UpdateTaskList,
        UpdateTaskCell, OnClickGet, content, noneTip, list, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

namespace {

// Shared by listen and unlisten, so that both name the same messages.
constexpr MSG::Id heard[] = {MSG::SmallGameTicketTaskInfoRes, MSG::SmallGameTicketTaskReceiveRes};

// Holding exactly the needed amount is enough: 3 of 3 is met.
bool isMet(const ItemCount& wish) {
  return InventoryManager::inquireAmount(wish.itemid()) >= wish.need();
}

}  // namespace

void MiniGameTicketManager::created() {
  InitListener();
}

void MiniGameTicketManager::destroyed() {
  ClearListener();
}

void MiniGameTicketManager::InitListener() {
  HOTFIX(this);
  MsgManager::listen(heard, this);
}

void MiniGameTicketManager::ClearListener() {
  HOTFIX(this);
  MsgManager::unlisten(heard, this);
}

void MiniGameTicketManager::Show() {
  HOTFIX(this);
  object().setActive(true);
  // Clears the rows of an earlier visit. List and notice both stay hidden until the answer tells
  // which one applies.
  endCells(*content, 0);
  list->setActive(false);
  noneTip->setActive(false);
  askAgain();
}

void MiniGameTicketManager::requestList() {
  HOTFIX(this);
  Net::send(SmallGameTicketTaskInfoReq());
}

void MiniGameTicketManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  // The message is captured along with the job, because the rows are touched later, on the main
  // thread.
  if (msg == MSG::SmallGameTicketTaskInfoRes)
    Loom::QueueOnMainThread(
        mine([this, res = messageEvent.as<SmallGameTicketTaskInfoRes>()] { UpdateTaskList(*res); }));
  else if (msg == MSG::SmallGameTicketTaskReceiveRes)
    Loom::QueueOnMainThread(mine([this] { requestList(); }));
}

void MiniGameTicketManager::UpdateTaskList(const SmallGameTicketTaskInfoRes& sgttiRes) {
  HOTFIX(this, sgttiRes);
  list->setActive(sgttiRes.tasks_size() > 0);
  noneTip->setActive(sgttiRes.tasks_size() == 0);
  // Pointers into the message, good only while sgttiRes lives. The click handler below therefore
  // copies the task's id.
  std::vector<const ShmalGameTaskInfo*> tasks;
  for (const ShmalGameTaskInfo& task : sgttiRes.tasks()) tasks.push_back(&task);
  // Claimable tasks come first and each group keeps the server's order: with B and D met, A B C D
  // becomes B D A C. A task without counts passes as met.
  std::stable_partition(tasks.begin(), tasks.end(),
                        [](const auto* task) { return std::ranges::all_of(task->counts(), isMet); });
  for (int i = 0; i < int(tasks.size()); ++i) {
    const ShmalGameTaskInfo& task = *tasks[size_t(i)];
    SceneObject& row = cellAt(*content, i);
    row.setActive(true);
    Button& get = *row.find("btnGet")->get<Button>();
    get.interactable = UpdateTaskCell(task, row.child(0));
    // Rows are used again for other tasks. Without this, a press would also claim the task that
    // the row showed before.
    get.click.clear();
    get.click.add(mine([this, id = task.taskid()] { OnClickGet(id); }));
    BonusnodeUIManager& rewards = *row.find("btnReward")->get<BonusnodeUIManager>();
    rewards.ClearRewards();
    for (const Item& reward : task.rewards()) rewards.AddRewards(reward.itemid(), reward.num());
    if (task.rewards_size())
      showItem(rewards.object(), task.rewards(0).itemid(), str("x", task.rewards(0).num()));
  }
  endCells(*content, int(tasks.size()));
  meansAnew(*content);  // other goods have moved up
}

bool MiniGameTicketManager::UpdateTaskCell(const ShmalGameTaskInfo& taskInfo, SceneObject& content) {
  HOTFIX_VALUE(this, taskInfo, content);
  // Stays within the slots that the row has: 4 counts on 3 slots fill 3.
  const int shown = std::min(taskInfo.counts_size(), content.childCount());
  bool all = true;
  for (int i = 0; i < shown; ++i) {
    const ItemCount& wish = taskInfo.counts(i);
    SceneObject& slot = content.child(i);
    slot.setActive(true);
    slot.get<GetItemId>()->InitId(wish.itemid());
    slot.child(0).get<Image>()->sprite = AssetsManager::LoadItemIcon(wish.itemid());
    // Green when met, red when not. The colour covers the amount held and not the needed one, as
    // in 7/5.
    slot.child(1).get<Text>()->setText(
        coloured(isMet(wish) ? "#6cbb1d" : "#ea1827", InventoryManager::inquireAmount(wish.itemid())) +
        str("/", wish.need()));
    all &= isMet(wish);
  }
  endCells(content, shown);
  return all;
}

void MiniGameTicketManager::OnClickGet(int taskId) {
  HOTFIX(this, taskId);
  SmallGameTicketTaskReceiveReq request;
  request.set_taskid(taskId);
  // The id given is that of the list: onDataRes answers the claim's own reply with a new request
  // for it.
  Net::sendOnce(request, {MSG::SmallGameTicketTaskInfoRes});
}
