// What a logout takes back of the player who leaves, in this order. A feature that keeps something beyond its
// scene adds its line. The list may run twice in a row, and makes nothing new.
#include "main/Setting.h"

#include "activity/ActiveTicket.h"
#include "activity/ActivityManager.h"
#include "activity/AnnualPassManager.h"
#include "activity/WelfareManager.h"
#include "badges/RedDotDataMgr.h"
#include "building/BuffTip.h"
#include "building/ProgressUIManager.h"
#include "building/UBuildingManager.h"
#include "core/LoadExcelData.h"
#include "core/MusicManager.h"
#include "core/UserData.h"
#include "engine/hotfix.h"
#include "hero/HeroManagerPlus.h"
#include "inventory/InventoryManager.h"
#include "logistics/Express.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "map/LoadingData.h"
#include "map/UPavementManager.h"
#include "map/URoadManager.h"
#include "map/UTerrainManager.h"
#include "map/UTerrainTile.h"
#include "map/UTilePavement.h"
#include "market/MarketScene.h"
#include "net/MsgManager.h"
#include "production/FactoryManager.h"
#include "production/PlantIconManager.h"
#include "production/PlantManager.h"
#include "shop/ExchangeScore.h"
#include "social/EventNotice.h"
#include "social/MailBox.h"
#include "social/StealManager.h"
#include "social/TalkManager.h"
#include "task/Guide.h"
#include "task/TipManager.h"
#include "toast/ToastManager.h"
#include "ui/PoolMgr.h"

namespace {

constexpr void (*resets[])() = {
    &Tarn::UserData::clear,
    // The map's layers
    &Tarn::UPavementManager::Clear,
    &Tarn::UTilePavement::Clear,
    &Tarn::URoadManager::Clear,
    &Tarn::UTerrainManager::Clear,
    &UTerrainTile::Clear,
    // Toasts and pop-ups
    [] {
      if (const auto toasts = ToastManager::GetInstance()) toasts->Clear();
    },
    // Every request may go out at once after the next login, and the replies that its town needs wait for it.
    &LoadExcelData::clearLockMessages,
    [] { Tarn::MsgManager::KeyMsgOver = false; },
    [] { PoolMgr::GetInstance().Clear(); },
    &MusicManager::clear,
    // The main screen and what it shows
    &FactoryManager::Clear,
    &PlantIconManager::Clear,
    &PlantManager::ClearStatic,
    &UBuildingManager::clear,
    &ProgressUIManager::Clear,
    &BuffTip::Clear,
    &InventoryManager::Clear,
    &ActivityManager::Clear,
    &ActiveTicket::Clear,
    &AnnualPassManager::Clear,
    &WelfareManager::Clear,
    &HeroManagerPlus::Clear,
    &Express::Clear,
    &MarketScene::Clear,
    &ExchangeScore::clear,
    &MailBox::Clear,
    &EventNotice::Clear,
    &TalkManager::Clear,
    &StealManager::Clear,
    &LoadingData::Clear,
    &Guide::Clear,
    &TipManager::Clear,
    &RedDotDataMgr::Clear,
    &MainMenuManager::Clear,
    &MainButtonUi::Clear,
};

}  // namespace

void Setting::StaticClear() {
  HOTFIX();
  for (const auto reset : resets) guarded(reset);
}
