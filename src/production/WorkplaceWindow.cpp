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
#include "core/tables/production.h"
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
#include "net/NetManager.h"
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
  if (!doubted || verdict.waits()) return;
  orders.erase(orders.begin(), orders.begin() + std::exchange(doubted, 0));
  recheckLevelInfo = true;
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
  doubted = 0;  // what the server has said of them may be lost
  doubtOrders();
  ask();
  requestSiteList();
}

void WorkplaceWindow::show(Ref<UBuilding> building) {
  endDrag();
  if (building != operaBuilding) forgetOrders();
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
  if (!operaBuilding || upgradeOf(*operaBuilding).waits() || !mayAsk(MSG::BuildingUpgradeReq)) return;
  if (InventoryManager::inquireAmount(upgradeUnit) < upgradePrice) return ToastManager::tip(Tip::notEnough);
  const auto item = ItemJsonData::getItemData(upgradeUnit);
  const std::string question = str("是否消耗", upgradePrice, item ? std::string(item->F_name) : "", "拓展");
  askPlayer(question, mine([this, building = operaBuilding] { expand(building); }));
}

void WorkplaceWindow::expand(Ref<UBuilding> building) {
  if (!building) return OrlDebug::LogError("operate building data error!");
  BuildingUpgradeReq request;
  request.set_id(building->id);
  upgradeOf(*building).send(request);
}

Net::Awaited& WorkplaceWindow::upgradeOf(const UBuilding& building) {
  return upgrades[{building.id, building.ModelLevel}];
}

// --- How the work stands ---

void WorkplaceWindow::ask() {
  if (!operaBuilding) return OrlDebug::LogError("operate building data error!");
  outdated = !mayAsk(MSG::BuildingSynthesisShowReq);
  if (outdated) return;
  BuildingSynthesisShowReq request;
  request.set_id(operaBuilding->id);
  Net::send(request);
}

// What the player begins is shown at once, without its materials. The server may refuse, or say nothing.
void WorkplaceWindow::begun(int recipe) {
  constexpr float patience = 3;  // seconds
  if (SynthesisJsonData::getSynthesisData(recipe)) orders.push_back({recipe, Net::Connection::now()});
  cancel(&WorkplaceWindow::doubtOrders);
  later(patience, &WorkplaceWindow::doubtOrders);
}

void WorkplaceWindow::collected(const BuildingSynthesisCollectRes& result) {
  if (result.buildingid() == buildingId) ++fetched;
}

// No report says to what it answers. But whatever is more than before are the first orders.
int WorkplaceWindow::told(int things) {
  const int gone = std::exchange(fetched, 0);
  const int more = std::clamp(things + gone - std::exchange(known, things), 0, int(orders.size()));
  const auto rest = orders.begin() + more;
  // Their materials have been counted anew, with those that the others are still to take.
  const ItemCounts counted = materialsOf({orders.begin(), rest});
  orders.erase(orders.begin(), rest);
  doubted -= std::min(doubted, size_t(more));
  ItemCounts due;
  for (const auto& [item, count] : materialsOf(orders))
    if (counted.contains(item)) due[item] = count;
  takeMaterials(due);
  return gone;
}

void WorkplaceWindow::refused(int, std::string) {
  doubtOrders();
}

// The server answers to one thing after the other: when it has told what is left, it has decided on all that
// it was asked for before.
void WorkplaceWindow::doubtOrders() {
  if (std::exchange(doubted, orders.size()) == orders.size()) return;
  for (const auto& [item, count] : materialsOf(orders)) {
    ItemNumReq request;
    request.set_itemid(item);
    verdict.answered();
    verdict.send(request, {MSG::ItemNumRes});
  }
}

void WorkplaceWindow::forgetOrders() {
  doubtOrders();
  orders.clear();
  doubted = 0;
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
