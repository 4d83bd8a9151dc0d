/*
 * Carries a seed or the sickle from the panel to the fields. OnBeginDrag notes the cell, the place
 * in it and the finger's start; OnDrag gives the movement to the list until isPulled holds, then
 * hangs the icon on the panel; putBack undoes all of it. The static flags and the panel's draging
 * are shared by the icons, so one drag has to end before another can begin.
 */
#include "production/PlantIconManager.h"

#include <cmath>

#include "engine/app.h"
#include "engine/hotfix.h"
#include "engine/scrollView.h"
#include "engine/text.h"
#include "inventory/InventoryManager.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "production/PlantManager.h"
#include "task/Guide.h"

MEMBERS(PlantIconManager, IconDrag, plantdrag, harvestFlag, currentDragObj, cropID, synthesisId, unlockLevel,
        dragenabled, isSickle, num, lockText, Select, initScrollRect, initDragState, Clear, shown, hidden,
        OnPointerDown, OnPointerUp, OnBeginDrag, OnDrag, OnEndDrag)

namespace {

constexpr float grown = 1.2f;     // under the finger
constexpr float pullingWay = 64;  // until it comes out of the panel

// The map follows the finger again, or leaves it to the icon.
void useInterface(bool use) {
  // While the guide runs this writes false, whatever was asked for.
  if (CameraManager::instance) CameraManager::instance->IsUsingUI = use && !Guide::guiding;
}

// Whether the touch counts as one of the interface, and not of the map.
void keepOffMap(bool keep) {
  if (CameraManager::instance) CameraManager::instance->fromUIArea = keep;
}

// The guide lets through what the player needs for the drag.
void tellGuide(bool dragging) {
  if (Guide::instance) Guide::instance->changeDragingRaycastMode(dragging);
}

}  // namespace

void PlantIconManager::initScrollRect(Ref<ScrollView> list) {
  HOTFIX(this, list);
  scrollRect = list;
}

void PlantIconManager::initDragState(bool enabled) {
  HOTFIX(this, enabled);
  dragenabled = enabled;
}

void PlantIconManager::shown() {
  HOTFIX(this);
  IconDrag::shown();
  object().setScale(1);
}

void PlantIconManager::hidden() {
  HOTFIX(this);
  // An icon hidden in the middle of a drag would otherwise leave the flag set.
  useInterface(false);
  object().setScale(1);
}

void PlantIconManager::showAmount() {
  const int bound = InventoryManager::inquireAmount(boundID);
  // The bound item goes first: 3 bound and 10 plain show 3, while 0 bound and 10 plain show 10.
  num->setText(str(bound >= 1 ? bound : InventoryManager::inquireAmount(cropID)));
}

// The last harvest may still be on its way when the panel opens.
void PlantIconManager::frame(float) {
  if (!isSickle) showAmount();
}

void PlantIconManager::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  IconDrag::OnPointerDown(event);
  object().setScale(grown);
  // plantdrag is shared, so a second finger on another seed brings up no info during a drag.
  if (isSickle || plantdrag) return;
  PlantManager::_instance->showCropInfo(cropID, object(), dragenabled, unlockLevel);
  Select->setActive(false);
}

void PlantIconManager::OnPointerUp(const PointerEvent& event) {
  HOTFIX(this, event);
  IconDrag::OnPointerUp(event);
  object().setScale(1);
  if (!isSickle && PlantManager::_instance) PlantManager::_instance->hideCropInfo();
}

void PlantIconManager::OnBeginDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  PlantManager& panel = *PlantManager::_instance;
  if (panel.draging) return;
  panel.draging = plantdrag = true;
  // A locked seed skips this and notes no cell to return to, but the shared flags above are set
  // for it too.
  if (dragenabled) {
    IconDrag::OnBeginDrag(event);
    currentDragObj = object();
    harvestFlag = PlantManager::finishFlag;
    baseParent = object().parent();
    place = object().anchored();
    // Measured from where the finger went down, so the way before the drag was recognised counts
    // as well.
    beginPos = Input::placeFor(object(), event.pressed);
    outflag = false;
  }
  if (scrollRect) {
    // Noted before the list gets the drag, so that OnDrag can undo its sliding once the icon comes
    // out.
    listPlace = scrollRect->position();
    scrollRect->OnBeginDrag(event);
  }
  if (Guide::pointsAt(object())) tellGuide(true);
  if (Guide::guiding) useInterface(false);
}

// A seed leaves its list upwards; sideways the list is pulled.
bool PlantIconManager::isPulled(const PointerEvent& event) const {
  const Vec2 way = Input::placeFor(object(), event.at) - beginPos;
  // 50 across and 40 up is a way of about 64.03: enough for the sickle, not for a seed, of which
  // just the 40 count.
  return (isSickle ? way.length() : std::abs(way.y)) > pullingWay;
}

void PlantIconManager::OnDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  // Leaving the screen ends the drag. putBack clears dragFlag, so the rest of this movement goes
  // to the list.
  if (dragFlag && !onScreen(event.at)) putBack();
  if (dragFlag && !outflag && isPulled(event)) {
    outflag = true;
    PlantManager::_instance->hideCropInfo();
    if (scrollRect) scrollRect->setPosition(listPlace);
    object().setParent(PlantManager::_instance->object());
  }
  const bool out = dragFlag && outflag;
  // Inside the panel the touch belongs to the interface; once the icon is out, the map has to see
  // it.
  keepOffMap(!out);
  if (!out) return scrollRect ? scrollRect->OnDrag(event) : void();
  useInterface(true);
  IconDrag::OnDrag(event);
  object().setScale(grown);
}

void PlantIconManager::OnEndDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  // Read before putBack clears it; the steps below are meant for a drag that really ran.
  const bool ran = dragFlag;
  putBack();
  if (scrollRect) scrollRect->OnEndDrag(event);
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!ran || !main) return;
  if (Guide::guiding)
    tellGuide(false);
  else if (isSickle)
    main->CloseOtherWnd();
}

void PlantIconManager::putBack() {
  plantdrag = harvestFlag = false;
  // Cleared ahead of the early return, because a locked seed raises these flags without a drag of
  // its own.
  if (PlantManager::_instance) PlantManager::_instance->draging = false;
  // A second call stops here, for instance when the panel is hidden in mid-drag and the finger
  // lifts afterwards.
  if (!std::exchange(dragFlag, false)) return;
  pointerdown = outflag = false;
  useInterface(false);
  object().setParent(*baseParent, Keep::Local);
  object().toBack();
  object().setAnchored(place);
  object().setScale(1);
}

void PlantIconManager::Clear() {
  HOTFIX();
  // Resets the shared state alone. Moving an icon back into its cell is the work of putBack.
  harvestFlag = plantdrag = false;
  currentDragObj = nullptr;
}
