// The pens of a farm, as the server tells them.
#include "production/BreedManager.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "core/MusicManager.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "game/BuildingMsg.pb.h"
#include "net/NetManager.h"
#include "net/messageValue.h"
#include "production/BreedItemManager.h"
#include "production/workplace.h"
#include "toast/ToastManager.h"

using Pen = BreedItemManager;

namespace {

// In half their usual size, out of the pen.
void fly(const Pen& pen, int item, int count) {
  if (ToastManager::Instance)
    ToastManager::Instance->createGetItem(pen.object().worldPosition(), item, count, 0.5f);
}

}  // namespace

// Trusts its index, which counts from 0: whoever takes it from a message has to check it against
// childCount first, as showItemGet and ShowFlyItem do.
Pen& BreedManager::pen(int index) const {
  return *breedBoxes->child(index).child(0).get<Pen>();
}

void BreedManager::updateBreed(Shared<const BuildingHusbandryRes> res) {
  HOTFIX(this, res);
  // An answer for another farm than the open one is dropped, or its animals would be drawn in the
  // wrong pens.
  if (!operaBuilding || operaBuilding->id != res->buildingid()) return;
  told(res->synthesisdata_size());
  state = res;
  draw();
}

void BreedManager::draw() {
  recheckLevelInfo = false;
  checkLevelInfo();
  breedDic.clear();
  const int type = operaBuilding->buildingType;
  for (int i = 0; i < breedBoxes->childCount(); ++i) {
    // Messages count pens from 1, so box 0 looks for the job with index 1.
    const auto isHere = [i](const SynthesisData& job) { return job.index() == i + 1; };
    const SynthesisData* job = nullptr;
    // Until the first answer there is no state: no job is found, and each pen is drawn idle or
    // locked by nowcount alone.
    if (state)
      if (const auto found = std::ranges::find_if(state->synthesisdata(), isHere);
          found != state->synthesisdata().end())
        job = &*found;
    // The end is in milliseconds and the clock in seconds. The division drops the rest: an end of
    // 5900 counts as 5, so the pen is done as soon as the clock shows 5.
    const bool done = job && Net::Connection::now() >= job->endtime() / 1000;
    if (job)
      updateBreedItem(productOf(job->synthesisid()), i, done ? Pen::Done : Pen::Making, *job);
    else
      pen(i).init(-1, i < nowcount ? Pen::Idle : Pen::Locked, type, -1);
    // Just the first locked pen shows a price. With nowcount 3 and maxcount 6 that is box 3, while
    // 4 and 5 are merely locked.
    if (!job && i == nowcount && i < maxcount) pen(i).updateUnlockdata(upgradeUnit, upgradePrice);
  }
}

void BreedManager::updateBreedItem(int itemId, int index, int state, const SynthesisData& synthesisData) {
  HOTFIX(this, itemId, index, state, synthesisData);
  breedDic[index + 1] = 1;
  pen(index).init(itemId, state, operaBuilding->buildingType, operaBuilding->id);
  pen(index).initState(index, state, itemId, synthesisData);
  // The erase has to stay on the left: a fed pen is struck off the list whatever its state. The
  // text about saved time follows only if the pen was on the list and comes back done.
  if (!std::erase(requestList, index + 1) || state != Pen::Done) return;
  if (const std::string text = savedTimeText(synthesisData); !text.empty()) pen(index).addTipCall(text);
}

void BreedManager::onBuildingUpgrade(bool islevelUp) {
  HOTFIX(this, islevelUp);
  // Redraws from the last answer, without asking the server again.
  draw();
  if (islevelUp && ToastManager::Instance) ToastManager::Instance->CreatToast("拓展成功", nullptr, 0, false);
}

// --- What the animals give ---

void BreedManager::showItemGet(Shared<const BuildingSynthesisCollectRes> res) {
  HOTFIX(this, res);
  // An index of 0 becomes -1 here and is turned away by the range check below.
  const int index = res->index() - 1;
  if (operaBuilding->id != res->buildingid() || index < 0 || index >= breedBoxes->childCount()) return;
  // The answer names the recipe, but the amounts are those that the pen itself holds.
  fly(pen(index), productOf(res->synthesisid()), pen(index).itemNum);
  fly(pen(index), ItemId::experience, pen(index).rewardExp);
  MusicManager::play(Sound::collect);
}

void BreedManager::ShowFlyItem(int itemId, int itemNum, int posId) {
  HOTFIX(this, itemId, itemNum, posId);
  // Positions count from 1, so 0 is ignored, and nothing flies while the window is hidden.
  if (object().active() && posId >= 1 && posId <= breedBoxes->childCount())
    fly(pen(posId - 1), itemId, itemNum);
}
