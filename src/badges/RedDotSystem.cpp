#include "badges/RedDotSystem.h"

#include "badges/RedDotDataMgr.h"
#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "game/General.pb.h"
#include "main/MainButtonUi.h"
#include "net/MsgManager.h"
#include "net/event.h"

MEMBERS(Pim::RedDotTreeNode, void, redDotType, parentNode, node, redDotActive, redDotCount, logicHander,
        RefreshRedDotState, RefreshRedDotCount)
MEMBERS(Pim::RedDotSystem, void, InitlizateRedDotTree, clearListener, UpdateRedDotState,
        GetChildNodeRedDotCount, ComputeChildRedDotCount, RegisterRedDotChangeEvent,
        UnRegisterRedDotChangeEvent, GetmRedDotLogicDic, onDataRes)

namespace Pim {

bool RedDotTreeNode::RefreshRedDotState() {
  HOTFIX_VALUE(this);
  if (redDotType == RedDotType::RedDotNodeNum) {
    redDotCount = RedDotSystem::GetChildNodeRedDotCount(node);
    redDotActive = redDotCount > 0;
  } else {
    redDotCount = RefreshRedDotCount();
  }
  if (logicHander) logicHander(this);
  if (redDotType == RedDotType::RedDotDataNum) redDotActive = redDotCount > 0;
  OnRedDotActiveChange(redDotType, redDotActive, redDotCount);
  return redDotActive;
}

int RedDotTreeNode::RefreshRedDotCount() {
  HOTFIX_VALUE(this);
  return 1;
}

// The badges outlive their scene: those of an earlier one stay in force.
void RedDotSystem::InitlizateRedDotTree(std::vector<RedDotTreeNode> nodelist) {
  HOTFIX(nodelist);
  for (RedDotTreeNode& node : nodelist) mRedDotLogicDic.insert({node.node, std::move(node)});
  Tarn::MsgManager::AddListener(MSG::RedPointRes, &onDataRes);
}

void RedDotSystem::clearListener() {
  HOTFIX();
  Tarn::MsgManager::RemoveListener(MSG::RedPointRes, &onDataRes);
}

OrderedMap<RedDotDefine, RedDotTreeNode*> RedDotSystem::GetmRedDotLogicDic() {
  HOTFIX_VALUE();
  OrderedMap<RedDotDefine, RedDotTreeNode*> all;
  for (auto& [key, node] : mRedDotLogicDic) all[key] = &node;
  return all;
}

void RedDotSystem::UpdateRedDotState(RedDotDefine redkey) {
  HOTFIX(redkey);
  RedDotTreeNode* node = mRedDotLogicDic.get(redkey);
  if (!node) return;
  node->RefreshRedDotState();
  UpdateRedDotState(node->parentNode);
}

namespace {

// None for a key without a badge, which is a mistake unless a button just has no badge.
RedDotTreeNode* known(RedDotDefine key) {
  RedDotTreeNode* node = RedDotSystem::mRedDotLogicDic.get(key);
  if (!node && key != RedDotDefine::None)
    OrlDebug::LogError(str("key:", enumName(key), " not exits,plase check key define is error!"));
  return node;
}

}  // namespace

void RedDotSystem::RegisterRedDotChangeEvent(RedDotDefine redKey, onChange changeEvent) {
  HOTFIX(redKey, changeEvent);
  if (RedDotTreeNode* node = known(redKey)) node->OnRedDotActiveChange.add(changeEvent);
}

void RedDotSystem::UnRegisterRedDotChangeEvent(RedDotDefine redKey, onChange changeEvent) {
  HOTFIX(redKey, changeEvent);
  if (RedDotTreeNode* node = known(redKey)) node->OnRedDotActiveChange.remove(changeEvent);
}

int RedDotSystem::GetChildNodeRedDotCount(RedDotDefine redKey) {
  HOTFIX_VALUE(redKey);
  int count = 0;
  ComputeChildRedDotCount(redKey, count);
  return count;
}

// A number that a rule has counted stands for everything below it.
void RedDotSystem::ComputeChildRedDotCount(RedDotDefine redKey, int& childRedDotCount) {
  HOTFIX(redKey, childRedDotCount);
  for (auto& [key, node] : mRedDotLogicDic) {
    if (node.parentNode != redKey || !node.RefreshRedDotState()) continue;
    childRedDotCount += node.redDotCount;
    if (node.redDotType != RedDotType::RedDotDataNum) ComputeChildRedDotCount(key, childRedDotCount);
  }
}

// What the server says is waiting. Most kinds have a badge whose number is theirs plus 100.
void RedDotSystem::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  enum { mail = 1, notice, task, shop, welfare, dailyProgress, friends };
  enum { dailyTask = 11, achievement = 12, recommendedTask = 15 };  // of a task
  constexpr int signIn = 3, progressReward = 5, lastWithBadge = 999;

  using Data = RedDotDataMgr;
  const auto reply = messageEvent.as<RedPointRes>();
  if (reply->infos().empty()) return UpdateRedDotState(RedDotDefine::MainBaseBtn);
  const auto tell = [](bool& flag, bool read, RedDotDefine badge) {
    flag = read;
    UpdateRedDotState(badge);
  };
  for (const RedPointInfo& info : reply->infos()) {
    const bool read = !info.show();
    switch (info.type()) {
      case mail:
        Data::Main_Mail_isRead = read;
        break;
      case notice:
        Data::Main_Notice_isRead = read;
        break;
      case task:
        if (info.id() == dailyTask) tell(Data::Main_Task_isRead, read, RedDotDefine::MainTask);
        if (info.id() == achievement)
          tell(Data::Main_AchievementTask_isRead, read, RedDotDefine::MainAchieve);
        if (info.id() == recommendedTask && MainButtonUi::_instance)
          MainButtonUi::_instance->CheckRedDotCommTask();
        continue;
      case shop:
        Data::Main_Shop_isRead = read;
        break;
      case welfare:
        if (info.id() != signIn) Data::Main_Welfare_isRead = read;
        break;
      case dailyProgress:
        if (info.id() == progressReward) tell(Data::Main_DailyProgress_isRead, read, RedDotDefine::MainTask);
        break;
      case friends:
        tell(Data::Main_FriendApply_isRead, read, RedDotDefine::MainNewFriend);
        continue;
    }
    if (info.type() <= lastWithBadge) UpdateRedDotState(RedDotDefine(info.type() + 100));
  }
}

}  // namespace Pim
