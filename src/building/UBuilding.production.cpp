// What a building makes, and what grows on a field.
#include "building/UBuilding.h"

#include <algorithm>
#include <unordered_map>

#include "building/UBuildingManager.h"
#include "building/UbuildingSpineManager.h"
#include "building/objtext.h"
#include "building/workshops.h"
#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "core/MusicManager.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/tables/general.h"
#include "core/tables/production.h"
#include "core/timeText.h"
#include "core/tip.h"
#include "engine/hotfix.h"
#include "engine/time.h"
#include "game/BuildingMsg.pb.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "net/NetManager.h"
#include "net/awaited.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "net/send.h"
#include "production/PlantIconManager.h"
#include "production/PlantManager.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"
#include "ui/BaseWindow.h"

using Code = Tarn::CommonVariable::BUILDING_CODE;
using Type = BuildingType;

namespace {

// An idle building gets a hint after a while.
void setIdle(OrderedMap<int, Ref<UBuilding>>& list, UBuilding& building, bool idle) {
  if (idle)
    list[building.id] = building;
  else
    list.erase(building.id);
}

// What each building was last asked for, by its id: a second stroke or tap may come before the answer.
std::unordered_map<int, Net::Awaited> asked;

// Until when each building that has asked how its work stands lets the others ask.
std::unordered_map<int, double> looked;

// The bubble with what can be fetched. Visitors can't.
void offer(UBuilding& building, int item) {
  // Item 0 and visitors get an empty icon, and the empty icon hides the bubble below.
  const Sprite icon = item && !Tarn::UserData::IsVisitor ? AssetsManager::LoadItemIcon(item) : Sprite{};
  // An answer has come, so a new collect request may go out and the wait set by ask ends early.
  asked[building.id].answered();
  looked.erase(building.id);
  building.producticon->sprite = icon;
  building.producttip->setActive(bool(icon));
}

// This notes how long updateMakingParticle has to hold back: asked at 100, the building may ask
// again from 103 on, or sooner if offer clears the entry.
void ask(int building) {
  constexpr double patience = 3;  // seconds, which an answer may take
  looked[building] = Time::now + patience;
  BuildingSynthesisShowReq request;
  request.set_id(building);
  Net::send(request);
}

// The same request fetches products from a workshop and reaps a field.
BuildingSynthesisCollectReq collecting(int building) {
  BuildingSynthesisCollectReq request;
  request.set_index(1);
  request.set_buildingid(building);
  return request;
}

// --- Fields ---

void sow(UBuilding& field, const SynthesisData& job) {
  const auto recipe = SynthesisJsonData::getSynthesisData(job.synthesisid());
  const SceneObject* prefab = AssetsManager::LoadPrefab("Prefab/Map/Crop.prefab");
  // Without the recipe or the prefab the field stays as it was, with isGrowed unset.
  if (!recipe || !prefab) return;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (main && !main->covers()) MusicManager::play(Sound::plant);
  field.animate(AnimationType::Slect);
  SceneObject& object = copy(*prefab, &field.object());
  object.name = str(field.id);
  // The crop and isGrowed are set together; harvest relies on this when it uses the crop after a
  // test of isGrowed alone.
  field.crop = object.get<CropManager>();
  field.isGrowed = true;
  asked[field.id].answered();
  PlantManager::cropList.push_back(object);
  field.crop->init(recipe->F_item_id, std::string(recipe->F_name), job);
  // One above the field's picture, as in setSortOrder.
  field.crop->updateSortOrder(field.picture().sortingOrder + 1);
  field.crop->showSpeedUpSpine();
  // This comes last, because it chooses the figure by the crop that has just been set up.
  field.UpdateCropSpine();
}

void grow(UBuilding& field, const SynthesisData& job) {
  // It may have been harvested and sown anew since it was last heard of.
  const auto recipe = SynthesisJsonData::getSynthesisData(job.synthesisid());
  // If another item grows now, the old crop goes. The next test counts on field.crop being empty
  // once its object is destroyed, and so leads to sow.
  if (field.crop && recipe && field.crop->baseId != recipe->F_item_id) field.crop->object().destroy();
  if (field.crop) {
    // harvest later shows these two numbers as the player's gain, so they are renewed with each
    // message.
    field.crop->nowGetNum = int(job.nownum());
    field.crop->nowGetExp = job.exp();
    // The times are passed on as they come, not divided by 1000 as in updateMakingState.
    field.crop->updateState(job.starttime(), job.endtime());
  } else {
    sow(field, job);
  }
  // The answer is here, so the next stroke may act on this field.
  field.cropDragLock = false;
  UBuildingManager& manager = *UBuildingManager::Instance();
  if (!Tarn::UserData::IsVisitor) manager.TryAddSteal(field.id, int(job.nownum()));
  // This has to follow sow, since CheckHelpGengDi is false without a crop.
  if (!std::ranges::count(manager.helpBuilding, Ref(field)) && field.CheckHelpGengDi())
    manager.helpBuilding.push_back(field);
  if (PlantManager::allSown() && Guide::awaits(Act::Sowed)) {
    if (MainButtonUi::_instance) MainButtonUi::_instance->closePlant();
    Guide::asked(Act::Sowed);
  }
}

// The field must have a crop. The gains are read from it before it is destroyed, and the figure is
// updated after that, so that it finds the land empty.
void harvest(UBuilding& field) {
  const CropManager& crop = *field.crop;
  const bool own = !Tarn::UserData::IsVisitor;  // a friend keeps what he harvests
  if (own && ToastManager::Instance) {
    ToastManager::Instance->createGetItem(field.object(), ItemId::experience, crop.nowGetExp);
    ToastManager::Instance->createGetItem(field.object(), crop.id, crop.nowGetNum);
  }
  if (own) MusicManager::play(Sound::harvest);
  crop.object().destroy();
  field.isGrowed = field.cropDragLock = false;
  asked[field.id].answered();
  field.UpdateCropSpine();
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  // The guide is told only when cropList is empty, not after each field.
  if (own && PlantManager::cropList.empty() && Guide::did(Act::Harvested) && main) main->CloseOtherWnd();
}

}  // namespace

// The figure does what the building does.
void UBuilding::UpdateSpine() {
  HOTFIX(this);
  showWork(nullptr);
}

void UBuilding::showWork(Shared<const BuildingHusbandryRes> farm) {
  enum { idle, works, output };
  if (!spineObj || isField()) return;
  // Work under way goes before products that wait, and a building that isn't a workshop is always
  // idle. The bubble is read here, so offer has to run before this.
  const int work = !isWorkshop(buildingType) ? idle : making ? works : producttip->active() ? output : idle;
  figure()->SwitchAnimation(work, ModelLevel, std::move(farm));
}

// --- Factories and farms ---

void UBuilding::updateMakingState(Shared<const BuildingFactoryRes> factory) {
  HOTFIX(this, factory);
  factoryData = factory;
  UBuildingManager::Instance()->UpdateRedDotSynthesisDataTips();
  making = factory->has_synthesisdata();
  if (isWorkshop(buildingType)) setIdle(UBuildingManager::buildingRedDotIdle, *this, !making);
  if (making) {
    // The server sends milliseconds; startTime and endTime are in seconds.
    startTime = factory->synthesisdata().starttime() / 1000;
    endTime = factory->synthesisdata().endtime() / 1000;
  }
  FinishCount = factory->finishlist_size();
  // The bubble shows the first finished product; 0 stands for none and hides it.
  offer(*this, FinishCount ? factory->finishlist(0).itemid() : 0);
  UpdateSpine();
}

void UBuilding::updateMakingState(Shared<const BuildingHusbandryRes> farm) {
  HOTFIX(this, farm);
  farmData = farm;
  UBuildingManager::Instance()->UpdateRedDotSynthesisDataTips();
  if (isWorkshop(buildingType))
    setIdle(UBuildingManager::buildingRedDotIdle, *this, farm->synthesisdata().empty());
  making = false;
  // It starts from 0 so that the loop can find the latest end among the jobs it looks at.
  endTime = 0;
  int ready = 0;
  for (const SynthesisData& job : farm->synthesisdata()) {
    startTime = job.starttime() / 1000;
    endTime = std::max<int64_t>(endTime, job.endtime() / 1000);
    if (Net::Connection::now() < job.endtime() / 1000) {
      making = true;
    } else if (const auto recipe = SynthesisJsonData::getSynthesisData(job.synthesisid())) {
      ready = recipe->F_item_id;
      // The first finished job with a known recipe ends the search. At time 100, jobs that end at
      // 200 and 90 give making = true, endTime 200 and the second one's item; in the reverse order
      // the loop stops at once with endTime 90 and making false.
      break;
    }
  }
  offer(*this, ready);
  // The figure gets the farm's message here, while UpdateSpine passes none.
  showWork(farm);
}

// What has come from the server is shown with the next frame.
void UBuilding::produce() {
  // Both methods take the message out of husbandryRes, so each one is handled once.
  if (husbandryRes) isField() ? updateSynthesisData() : updateHusbandryData();
  // This holds in each frame until an answer changes making or endTime; updateMakingParticle keeps
  // the requests apart.
  if (making && Net::Connection::now() > endTime) updateMakingParticle();
  // A fishing place gets its bubble here, without waiting for news of any product.
  if (buildingType == Type::fishing && !producttip->active()) {
    producticon->sprite = AssetsManager::LoadFishingIcon("ycyu");
    producttip->setActive(true);
  }
}

void UBuilding::updateHusbandryData() {
  HOTFIX(this);
  // The member is emptied before the message is handled, and an empty one changes nothing.
  if (const auto news = std::exchange(husbandryRes, nullptr)) updateMakingState(news);
  if (manager) manager->get<BaseWindow>()->resetCheckFlag();
}

// A factory with many products waits until they are fetched. Visitors get no answer.
void UBuilding::updateMakingParticle() {
  HOTFIX(this);
  constexpr int many = 5;
  // More than 5 means from the sixth product on, and it holds for factories alone; farms go on
  // asking.
  const bool stands = FinishCount > many && row()->F_code_type == Code::FACTORY;
  // A building that hasn't asked yet gets an entry of 0 here and so needn't wait.
  if (stands || Tarn::UserData::IsVisitor || Time::now < looked[id]) return;
  // The key is the same for all buildings, so they share one limit. The wait in looked keeps one
  // of them from taking each turn.
  if (mayAsk(MSG::BuildingSynthesisShowReq)) ask(id);
}

void UBuilding::RequestCollect() {
  HOTFIX(this);
  // With a bubble there is something to fetch; without one the tap tells how long the work still
  // takes.
  if (producttip->active()) return void(asked[id].send(collecting(id)));
  const int64_t left = endTime - Net::Connection::now();
  const auto tip = TipJsonData::getItemData(Tip::timeLeft);
  // Less than a second left, or no work at all with endTime 0, shows no tip.
  if (left < 1 || !tip) return;
  std::string text(tip->F_explain);
  // The first %s gives way to the time; a text without one is shown as it is.
  if (const size_t at = text.find("%s"); at != text.npos) text.replace(at, 2, countdown(left));
  ToastManager::tip(text);
}

// --- Fields ---

void UBuilding::updateSynthesisData() {
  HOTFIX(this);
  const auto news = std::exchange(husbandryRes, nullptr);
  if (!news) return;
  constexpr int collected = 2;
  const bool empty = news->synthesisdata().empty();
  // A crop goes when no job is left or when the change is a harvest. Any other message with a job
  // sows or updates, and an empty one for bare land changes nothing.
  if (isGrowed && (empty || news->changetype() == collected))
    harvest(*this);
  else if (!empty)
    grow(*this, news->synthesisdata(0));
  // This reads isGrowed after harvest or grow has set it.
  setIdle(UBuildingManager::GengDiRedDotIdle, *this, !isGrowed);
  UBuildingManager::Instance()->UpdateRedDotSynthesisDataTips();
}

// Rice has a figure in place of the field's picture, and a farmer walks over empty land.
void UBuilding::UpdateCropSpine() {
  HOTFIX(this);
  // Without a figure this stays false, or the picture would be hidden with nothing in its place.
  const bool paddy = spineObj && crop && crop->baseId == CropManager::paddy;
  picture().setEnabled(!paddy);
  if (spineObj) figure()->ShowSpineNode(paddy, !crop);
}

// --- Under a seed or a sickle that the player drags ---

void UBuilding::plantCrop() {
  HOTFIX(this);
  // The lock lasts from the request until grow or harvest has the answer, or until the drag ends.
  if (!PlantIconManager::plantdrag) return void(cropDragLock = false);
  const Ref<PlantManager> panel = PlantManager::_instance;
  if (cropDragLock || !panel || CameraManager::instance->fromUIArea) return;
  const Vec3 finger = CameraManager::ScreenPosToGround(Input::pointer());
  // On the ground, the finger's z is the y of the map's cells.
  if (!covers(int(finger.x), int(finger.z))) return;

  const bool reaps = PlantIconManager::harvestFlag;
  bool& allowed = reaps ? panel->canharvest : panel->canSow;
  // The field from which the panel was opened allows the action for the whole panel, so the stroke
  // can go on to other fields.
  if (panel->fromBuilding == this) allowed = true;  // whatever has become of it meanwhile
  // A sickle needs a field with a ripe crop, a seed one without any: reaps = true and isGrowed =
  // false ends here.
  if (!allowed || reaps != isGrowed || (isGrowed && !crop->canHarvest)) return;
  cropDragLock = true;
  if (isGrowed) {
    // The guide's count rises only if the request really went out.
    if (asked[id].send(collecting(id))) ++Guide::operanum;
    return;
  }
  BuildingSynthesisReq request;
  request.set_index(1);
  request.set_buildingid(id);
  request.set_synthesisid(PlantIconManager::currentDragObj->get<PlantIconManager>()->synthesisId);
  const bool sent = asked[id].send(request);
  if (sent && Guide::pointsAt(PlantIconManager::currentDragObj)) ++Guide::operanum;
}

void UBuilding::UpdateCropTime(std::string time, std::string name, int unitid, int price, float rate,
                               float progress, int64_t lefttime) {
  HOTFIX(this, time, name, unitid, price, rate, progress, lefttime);
  // A label that is hidden isn't updated.
  if (!timerText || !timerText->object().active()) return;
  // A price below 1 hides the label instead of showing it.
  if (price < 1)
    timerText->hide();
  else
    timerText->updateTime(time, name, unitid, price, rate, progress, lefttime);
}
