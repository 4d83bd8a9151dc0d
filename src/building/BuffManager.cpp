/*
 * Keeps the list of buffs in force and fires changed when it is altered. A GlobalBuffsRes message
 * goes through onDataRes to updateBuffList, which replaces the whole list; updateBuffTime and end
 * only take buffs out.
 */
#include "building/BuffManager.h"

#include "core/tables/building.h"
#include "engine/hotfix.h"
#include "game/Buff.pb.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"

MEMBERS(BuffManager::Buff, void, id, name, des, buildingList, endTime)
MEMBERS(BuffManager, void, buffList, changed, updateBuffTime, end, initListener, clearListener, onDataRes,
        updateBuffList)

void BuffManager::initListener() {
  HOTFIX();
  // Removed first, so that a second call does not leave the handler registered twice.
  clearListener();
  Tarn::MsgManager::AddListener(MSG::GlobalBuffsRes, &onDataRes);
}

void BuffManager::clearListener() {
  HOTFIX();
  Tarn::MsgManager::RemoveListener(MSG::GlobalBuffsRes, &onDataRes);
}

void BuffManager::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(msg, messageEvent);
  if (msg == MSG::GlobalBuffsRes) updateBuffList(*messageEvent.as<GlobalBuffsRes>());
}

void BuffManager::updateBuffList(const GlobalBuffsRes& buffs) {
  HOTFIX(buffs);
  constexpr int noVideos = 2001;  // helps no building
  buffList.clear();
  for (const BuildingBuffsInfo& info : buffs.buffs()) {
    const auto row = BuffJsonData::getItemData(info.buffid());
    if (!row || info.buffid() == noVideos) continue;
    // The message's end time is divided by 1000 and rounded down: 5999 becomes 5.
    buffList.push_back(std::make_shared<Buff>(
        Buff{info.buffid(), row->name, row->des, row->BuildingList(), info.endtime() / 1000}));
  }
  changed(buffList);
}

bool BuffManager::updateBuffTime() {
  HOTFIX_VALUE();
  const int64_t now = Net::Connection::now();
  // A buff whose endTime equals now still stays; it goes a second later.
  const bool any = std::erase_if(buffList, [&](const auto& buff) { return buff->endTime < now; }) > 0;
  if (any) changed(buffList);
  return any;
}

void BuffManager::end(const Shared<Buff>& buff) {
  HOTFIX(buff);
  // Compares pointers, so a copy with the same id takes nothing out.
  if (std::erase(buffList, buff)) changed(buffList);
}
