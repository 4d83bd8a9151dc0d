#include "production/WorkplaceWindow.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "building/buffIcons.h"
#include "core/AssetsManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/tables/hero.h"
#include "core/tables/item.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/BuildingMsg.pb.h"
#include "game/Item.pb.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/news.h"
#include "net/send.h"
#include "production/workplace.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "toast/ask.h"

MEMBERS(WorkplaceWindow, BaseWindow, operaBuilding, buildingId, draging, onClose, onClickClose,
        checkLevelInfo, resetCheckFlag, requestUpgrade, requestSiteList, onClickWorkingSite, onDataRes,
        UpdateBtnWorkSite, updateBuffList, maxcount, nowcount, upgradeUnit, upgradePrice, recheckLevelInfo,
        btnClose, btnWorkSite, buffListContent)

using Tarn::MsgManager;

void WorkplaceWindow::created() {
  MsgManager::AddListener(MSG::HeroRelationBuildingRes, this);
  BuffManager::changed.add({this, &WorkplaceWindow::updateBuffList});
  Net::News::tip.add({this, &WorkplaceWindow::refused});
}

void WorkplaceWindow::destroyed() {
  MsgManager::RemoveListener(MSG::HeroRelationBuildingRes, this);
  BuffManager::changed.remove({this, &WorkplaceWindow::updateBuffList});
  Net::News::tip.remove({this, &WorkplaceWindow::refused});
}

void WorkplaceWindow::frame(float) {
  if (outdated) ask();
}

// --- Opening and closing ---

bool WorkplaceWindow::opens(Ref<UBuilding> building) {
  coming = building;
  return bool(building);
}

void WorkplaceWindow::appears() {
  init(coming);
}

void WorkplaceWindow::askAgain() {
  ask();
  requestSiteList();
}

void WorkplaceWindow::show(Ref<UBuilding> building) {
  endDrag();
  if (operaBuilding) operaBuilding->manager = nullptr;
  operaBuilding = building;
  buildingId = building->id;
  building->manager = object();  // hears of its upgrades
  const auto row = building->row();
  title()->setText(row ? std::string(row->F_name) : "");
  btnWorkSite->setActive(Tarn::UserData::level >= MainMenuManager::HeroUnlockLevel());
  worker()->sprite = nobody();
  updateBuffList(BuffManager::buffList);
}

void WorkplaceWindow::onClickClose() {
  HOTFIX(this);
  close();
}

void WorkplaceWindow::onClose() {
  HOTFIX(this);
  endDrag();
  if (operaBuilding) operaBuilding->manager = nullptr;
}

// --- Its places ---

void WorkplaceWindow::checkLevelInfo() {
  HOTFIX(this);
  if (!operaBuilding) return;
  const Places places = placesOf(*operaBuilding);
  nowcount = places.now;
  maxcount = places.most;
  upgradeUnit = places.unit;
  upgradePrice = places.price;
}

void WorkplaceWindow::resetCheckFlag() {
  HOTFIX(this);
  recheckLevelInfo = true;
}

void WorkplaceWindow::requestUpgrade() {
  HOTFIX(this);
  if (upgrade.waits() || !mayAsk(MSG::BuildingUpgradeReq)) return;
  if (InventoryManager::inquireAmount(upgradeUnit) < upgradePrice) return ToastManager::tip(Tip::notEnough);
  const auto item = ItemJsonData::getItemData(upgradeUnit);
  const std::string question = str("是否消耗", upgradePrice, item ? std::string(item->F_name) : "", "拓展");
  askPlayer(question, mine([this, building = operaBuilding] { expand(building); }));
}

void WorkplaceWindow::expand(Ref<UBuilding> building) {
  if (!building) return OrlDebug::LogError("operate building data error!");
  BuildingUpgradeReq request;
  request.set_id(building->id);
  upgrade.send(request);
}

// --- How the work stands ---

void WorkplaceWindow::ask() {
  if (!operaBuilding) return OrlDebug::LogError("operate building data error!");
  outdated = !mayAsk(MSG::BuildingSynthesisShowReq);
  if (outdated) return;
  BuildingSynthesisShowReq request;
  request.set_id(operaBuilding->id);
  if (Net::send(request)) ++unanswered;
}

// What the player begins is shown at once, without its materials. The server may refuse, or say nothing.
void WorkplaceWindow::begun(int recipe) {
  constexpr float patience = 3;  // seconds
  if (const auto row = SynthesisJsonData::getSynthesisData(recipe))
    for (const auto& cost : row->Cost()) materials.insert(cost.first);
  ++unanswered;
  cancel(&WorkplaceWindow::recheck);
  later(patience, &WorkplaceWindow::recheck);
}

void WorkplaceWindow::told() {
  if (unanswered > 0) --unanswered;
  if (unanswered == 0) materials.clear();
}

void WorkplaceWindow::refused(int, std::string) {
  recheck();
}

void WorkplaceWindow::recheck() {
  if (std::exchange(unanswered, 0) == 0) return;
  for (const int item : std::exchange(materials, {})) {
    ItemNumReq request;
    request.set_itemid(item);
    Net::send(request);
  }
  ask();
}

// --- Who works here, and what helps ---

void WorkplaceWindow::requestSiteList() {
  HOTFIX(this);
  if (!operaBuilding || Tarn::UserData::level < MainMenuManager::HeroUnlockLevel()) return;
  if (!mayAsk(MSG::HeroRelationBuildingReq)) return;
  HeroRelationBuildingReq request;
  request.set_buildingid(operaBuilding->id);
  Net::send(request);
}

void WorkplaceWindow::onClickWorkingSite() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->openWorkingSite(operaBuilding);
}

void WorkplaceWindow::onDataRes(MSG id, const MessageEvent& event) {
  HOTFIX(this, id, event);
  UpdateBtnWorkSite(event.as<HeroRelationBuildingRes>());
}

void WorkplaceWindow::UpdateBtnWorkSite(Shared<const HeroRelationBuildingRes> workers) {
  HOTFIX(this, workers);
  if (!operaBuilding || operaBuilding->id != workers->buildingid()) return;
  if (workers->heroid().empty()) return void(worker()->sprite = nobody());
  const auto* hero = HeroManagerPlus::heroInfos.get(workers->heroid(0));
  const auto star = hero ? HeroStarJsonData::star((*hero)->modelid(), 1) : nullptr;
  if (star) worker()->sprite = AssetsManager::LoadHeroHeadSprite(std::string(star->F_hero_icon));
}

void WorkplaceWindow::updateBuffList(const BuffManager::Buffs& list) {
  HOTFIX(this, list);
  if (!operaBuilding) return;
  showBuffs(*buffListContent, list, [type = operaBuilding->buildingType](const BuffJsonData& buff) {
    return std::ranges::count(buff.BuildingList(), type) > 0;
  });
}
