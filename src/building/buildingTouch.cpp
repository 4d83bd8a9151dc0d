// What a tap on a building does.
#include "building/UBuilding.h"
#include "building/UBuildingManager.h"
#include "core/LoadExcelData.h"
#include "core/MusicManager.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "engine/time.h"
#include "game/BuildingMsg.pb.h"
#include "map/CameraManager.h"
#include "net/NetManager.h"
#include "net/send.h"
#include "ui/MainButtonUi.h"
#include "ui/ToastManager.h"

using Type = BuildingType;

namespace {

constexpr double tapTime = 0.2;
constexpr int opensSound = 38;

bool mapIsBusy() {
  const Ref<CameraManager> camera = CameraManager::instance;
  return camera && (camera->IsPanning || camera->IsUsingUI);
}

}  // namespace

void UBuilding::OnPointerDown(const PointerEvent&) {
  HOTFIX(this);
  const int key = UBuildingManager::pointerupID + buildingType * 1000 + id;
  if (mapIsBusy() || !LoadExcelData::AddLockMessageDic(key)) return;
  touchFlag = true;
  moveTime = Time::now;
}

void UBuilding::OnPointerUp(const PointerEvent&) {
  HOTFIX(this);
  if (!std::exchange(touchFlag, false) || mapIsBusy() || Tarn::UserData::IsVisitor) return;
  const auto kind = row();
  if (Time::now - moveTime < tapTime && kind && kind->F_can_choose != 0) tapped();
}

void UBuilding::OnPointerClick(const PointerEvent&) {
  HOTFIX(this);
}

void UBuilding::tapped() {
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!main || !main->checkNoneWindow()) return;
  const bool over = Net::Connection::now() >= startTime + buildtime;
  if (state == Broken && NeedFixed()) return main->OpenUnlockBuildingWindow(this);
  if (state == Working && !over) return setSelectState(true);
  if (state == Working && LoadExcelData::AddLockMessageDic(MSG::BuildingGetEndRewardReq)) {
    BuildingGetEndRewardReq request;
    request.set_id(id);
    Net::send(MSG::BuildingGetEndRewardReq, request);
  }
  if (state != Idle) return;
  if (!isPlot()) return openWindow();
  if (!GetCheckCanUnlock()) return ToastManager::tip("请先解锁周围区域");
  main->OpenUnlockBuildingWindow(this);
  main->CloseOtherWnd();
}

void UBuilding::openWindow() {
  MainButtonUi& main = *MainButtonUi::_instance;
  const bool factory = buildingType < Type::gengdi && buildingType != Type::shougongfang;
  if (factory && buildingType != Type::shuichang)
    main.openFactory(this, nullptr);
  else if (buildingType >= Type::danjichang && buildingType <= Type::yangyangchang)
    main.openBreed(this, nullptr);
  else if (buildingType >= Type::binggongjiuzhi && buildingType <= Type::jinianguan02)
    main.openRed(this);
  else
    switch (buildingType) {
      case Type::cangku:
        main.openInventory();
        break;
      case Type::shangdian:
        main.openShop(nullptr);
        break;
      case Type::rencaishichang:
        main.openHeroShop(this);
        break;
      case Type::nongmaoshichang:
        main.OpenMarket(nullptr);
        break;
      case Type::kuaidizhan:
        main.openExpress();
        break;
      case Type::gaotie:
        main.openTrain();
        break;
      case Type::gangkou:
        main.openPort();
        break;
      case Type::fishing:
        main.openFishingPool(this, nullptr);
        break;
      default:
        return setSelectState(true);
    }
  MusicManager::play(opensSound);
}
