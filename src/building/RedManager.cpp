/*
 * Fills the window with the text, address and photo of a site, chosen by the type of the building
 * it is opened for. Showing it scrolls back to the start. Pages are turned from outside through
 * the static flag and redIndex, which frame picks up.
 */
#include "building/RedManager.h"

#include "building/UBuilding.h"
#include "core/tables/map.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"

MEMBERS(RedManager, BaseWindow, typeId, flag, redIndex, RedTextFlag, biaoti, address, introduceText, photo,
        scrollRect, photos, content, show, quit, InsSrollBar)

namespace {

constexpr struct {
  int story;
  // In the order of the building types from binggongjiuzhi on, as photos must be too.
  const char* address;
} sites[] = {{900005, "地址:雾岭省冰河县"}, {900001, "地址:雾岭省红旗县"}, {900002, "地址:雾岭省莲峰县"},
             {900004, "地址:雾岭省青松市"}, {900007, "地址:雾岭省云上县"}, {900003, "地址:雾岭省丰禾县"},
             {900006, "地址:雾岭省稻香县"}};

}  // namespace

bool RedManager::opens(Ref<UBuilding> building) {
  show(building);
  return true;
}

void RedManager::show(Ref<UBuilding> building) {
  HOTFIX(this, building);
  // Type 704 gives 3, so story 900004. A type below 701 wraps round to a huge number and fails the
  // check below, as does no building; typeId then keeps its value.
  const size_t site =
      building ? size_t(building->buildingType - BuildingType::binggongjiuzhi) : std::size(sites);
  if (site < std::size(sites)) {
    typeId = sites[site].story;
    address->setText(sites[site].address);
    photo->sprite = photos.at(site);
  }
  const auto story = TravelJsonData::getItemData(typeId);
  if (!story) return;
  biaoti->setText(story->F_key);
  introduceText->setText("\n" + story->F_text);
}

void RedManager::shown() {
  InsSrollBar();
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = true;
}

Routine RedManager::InsSrollBar() {
  HOTFIX_ROUTINE(this);
  // Waits out the frame, so that the scroll is reset after the new text is in place.
  co_await endOfFrame();
  scrollRect->toStart();
}

void RedManager::frame(float) {
  // Taken back at once, so that each setting turns one page. redIndex must lie within content, or
  // at() throws.
  if (!std::exchange(flag, false)) return;
  RedTextFlag = true;
  for (size_t i = 0; i < content.size(); ++i) content[i]->setActive(int(i) == redIndex);
  scrollRect->content = content.at(size_t(redIndex));
}

void RedManager::quit() {
  HOTFIX(this);
  RedTextFlag = false;
  if (MainButtonUi::_instance) MainButtonUi::_instance->closeRed();
}
