#include "production/workplace.h"

#include <algorithm>

#include "building/UBuilding.h"
#include "building/buffIcons.h"
#include "building/buildingLevel.h"
#include "core/AssetsManager.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/hero.h"
#include "core/tables/item.h"
#include "engine/image.h"
#include "game/BuildingMsg.pb.h"
#include "game/heroMsg.pb.h"
#include "hero/HeroManagerPlus.h"
#include "main/MainMenuManager.h"
#include "market/InventoryManager.h"
#include "net/send.h"
#include "toast/ToastManager.h"

// --- Its places ---

Places placesOf(const UBuilding& building) {
  const auto level = levelOf(building);
  if (!level) return {};
  Places places;
  places.most = topCapacity(*level);
  places.now = level->F_upgrade_cost.empty() ? places.most : level->F_capacity;
  ItemCounts cost;
  readCostWithoutFailures(level->F_upgrade_cost, cost);
  if (!cost.empty()) std::tie(places.unit, places.price) = *cost.begin();
  return places;
}

void askForMore(const Ref<UBuilding>& building, int unit, int price) {
  if (InventoryManager::inquireAmount(unit) < price) return ToastManager::tip(Tip::notEnough);
  const auto item = ItemJsonData::getItemData(unit);
  const std::string question = str("是否消耗", price, item ? std::string(item->F_name) : "", "拓展");
  const auto expand = [building] {
    if (!building) return OrlDebug::LogError("operate building data error!");
    BuildingUpgradeReq request;
    request.set_id(building->id);
    Net::send(MSG::BuildingUpgradeReq, request);
  };
  ToastManager::GetInstance()->showMsgBox(MessageBox::OK_OR_CANCEL, "", question, expand, nullptr, "", false);
}

void speedUp(int building, int place, bool video, bool vouchers, int item) {
  enum { currency = 0, watched = 1, voucher = 2 };
  BuildingAccelerateReq request;
  request.set_id(building);
  request.set_index(place);
  request.set_repaytype(video ? watched : vouchers ? voucher : currency);
  request.set_repayoption(item);
  Net::send(MSG::BuildingAccelerateReq, request);
}

// --- What is made ---

int productOf(int recipe) {
  const auto row = SynthesisJsonData::getSynthesisData(recipe);
  return row ? int(row->F_item_id) : -1;
}

void takeMaterials(const SynthesisJsonData& recipe) {
  for (const auto& [item, count] : recipe.Cost())
    if (double* held = InventoryManager::itemDic.get(item)) *held = std::max(0.0, *held - count);
}

std::string savedTimeText(const SynthesisData& job) {
  const auto recipe = SynthesisJsonData::getSynthesisData(job.synthesisid());
  const int64_t takes = job.endtime() / 1000 - job.starttime() / 1000;
  if (!recipe || takes >= recipe->F_time - 1) return "";
  return job.starttime() >= job.endtime() ? "生产立即完成"
                                          : str("生产时间减少", recipe->F_time - takes, "秒");
}

// --- Who works there, and what helps ---

void askForWorkers(const Ref<UBuilding>& building) {
  if (!building || Tarn::UserData::level < MainMenuManager::HeroUnlockLevel()) return;
  if (!mayAsk(MSG::HeroRelationBuildingReq)) return;
  HeroRelationBuildingReq request;
  request.set_buildingid(building->id);
  Net::send(MSG::HeroRelationBuildingReq, request);
}

void showWorker(Image& picture, const HeroRelationBuildingRes& workers, const Sprite& nobody) {
  if (workers.heroid().empty()) return void(picture.sprite = nobody);
  const auto* hero = HeroManagerPlus::heroInfos.get(workers.heroid(0));
  const auto stars = hero ? HeroStarJsonData::getItemData((*hero)->modelid()) : nullptr;
  if (const auto* first = stars ? stars->get(1) : nullptr)
    picture.sprite = AssetsManager::LoadHeroHeadSprite(std::string((*first)->F_hero_icon));
}

void showBuffs(SceneObject& row, const BuffManager::Buffs& list, const UBuilding& building) {
  showBuffs(row, list, [type = building.buildingType](const BuffJsonData& buff) {
    return std::ranges::count(buff.BuildingList(), type) > 0;
  });
}
