// What the player fishes with, and the handbook of what came of it.
#include "minigame/fishing/FishingWindow.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/parse.h"
#include "engine/button.h"
#include "engine/figure.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/Fishing.pb.h"
#include "game/Item.pb.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "minigame/fishing/FishingCollectionBonus.h"
#include "minigame/fishing/FishingHandbook.h"
#include "minigame/fishing/FishingRodManager.h"
#include "net/messageValue.h"
#include "net/send.h"
#include "ui/itemCell.h"

namespace {

double held(int item) {
  const double* count = InventoryManager::itemDic.get(item);
  return count ? *count : 0;
}

}  // namespace

void FishingWindow::readGear() {
  constexpr int rod = 62, bait = 64;
  baitDataList.clear();
  rodDataList.clear();
  std::vector<Row<ItemJsonData>> baits;
  for (const auto& [id, row] : ItemJsonData::dataDic) {
    if (row->F_type == bait) baits.push_back(row);
    if (row->F_type == rod) rodDataList[id] = row;
  }
  std::ranges::stable_sort(baits, std::greater(), [](const auto& row) { return row->quality; });
  for (const auto& row : baits) baitDataList[row->id] = row;
  InitBaitList();
}

// --- Baits ---

void FishingWindow::InitBaitList() {
  HOTFIX(this);
  constexpr double mostShown = 99;
  baitNumTextList.clear();
  int shown = 0;
  for (const auto& [id, row] : baitDataList) {
    SceneObject& cell = cellAt(*baitContent, shown++);
    Image& icon = *cell.findDeep("icon")->get<Image>();
    Text& number = *cell.findDeep("num")->get<Text>();
    cell.setActive(true);
    icon.sprite = AssetsManager::LoadFishingIcon(row->F_picture);
    number.setText(digits(std::trunc(std::min(held(id), mostShown))));
    baitNumTextList[id] = number;
    Button& button = *cell.get<Button>();
    button.click.clear();
    button.click.add(mine([this, id = id, icon = icon.sprite] { chooseBait(id, icon); }));
  }
}

void FishingWindow::chooseBait(int bait, const Sprite& icon) {
  currentBaitId = chosenBait = bait;
  showBait(icon, held(bait), held(bait));
  baitList->setActive(false);
}

void FishingWindow::showBait(const Sprite& icon, double count, double shown) {
  baitIcon->sprite = icon;
  currentBaitNum = int(std::clamp(count, 0.0, 2e9));
  currentBaitNumText->setText(digits(std::trunc(shown)));
}

void FishingWindow::OnClickBait() {
  HOTFIX(this);
  baitList->setActive(!baitList->active());
}

void FishingWindow::UpdateNum(Shared<const ItemChangeRes> icRes) {
  HOTFIX(this, icRes);
  for (const ItemInfo& item : icRes->items()) {
    const Ref<Text>* number = baitNumTextList.get(item.itemid());
    if (!number) continue;
    (*number)->setText(digits(std::trunc(item.num())));
    if (item.itemid() == currentBaitId) showBait(baitIcon->sprite, item.num(), item.num());
  }
}

// --- Rods ---

void FishingWindow::OnClickRod() {
  HOTFIX(this);
  baitList->setActive(false);
  fishingRodManager->Show(rodDataList, currentRodId);
}

void FishingWindow::RequestUseRod(int rodId) {
  HOTFIX(this, rodId);
  FishingChangeRodReq request;
  request.set_rodid(rodId);
  Net::send(request);
}

void FishingWindow::UpdateRod(int rodId) {
  HOTFIX(this, rodId);
  const auto row = ItemJsonData::getItemData(rodId);
  if (!row) return;
  currentRodId = rodId;
  showRod(*row);
  playPhase();
}

// A float that is out already stays there.
void FishingWindow::playPhase() {
  if (fishingState == FishingState::Waiting) return currentRodSpine->play("a_yugan/wait");
  currentRodSpine->play(fishingState > FishingState::Idle ? "a_yugan/pull" : "a_yugan/idle", true);
}

void FishingWindow::showRod(const ItemJsonData& rod) {
  constexpr int glassRod = 7007;
  const bool glass = rod.id == glassRod;
  rodSpine->object().setActive(!glass);
  rodSpineGlass->object().setActive(glass);
  currentRodSpine = glass ? rodSpineGlass : rodSpine;
  currentRodSpine->skin = rod.F_spine;
  rodIcon->sprite = AssetsManager::LoadFishingIcon(rod.F_picture);
  if (fishingRodManager->object().active()) fishingRodManager->UpdateRod(rod.id);
}

// --- The handbook ---

void FishingWindow::OnClickHandBook() {
  HOTFIX(this);
  OnClickHandBook(false);
}

void FishingWindow::OnClickHandBook(bool showtask) {
  HOTFIX(this, showtask);
  baitList->setActive(false);
  fishingHandbook->Show(fishList, totalType, collectType, showtask);
}

void FishingWindow::CloseHandBook() {
  HOTFIX(this);
  fishingHandbook->Hide();
  fishingCollectionBonus->Hide();
}
