#include "ui/IconDrag.h"

#include "engine/camera.h"
#include "engine/hotfix.h"

MEMBERS(IconDrag, Component, basePos, dragFlag, pointerdown, SetDraggedPosition, updateDragPosition, shown,
        OnPointerDown, OnPointerUp, OnPointerExit, OnBeginDrag, OnDrag, OnEndDrag)

void IconDrag::shown() {
  HOTFIX(this);
  basePos = object().worldPosition();
}

void IconDrag::OnPointerDown(const PointerEvent& event) {
  HOTFIX(this, event);
  pointerdown = true;
}

void IconDrag::OnPointerUp(const PointerEvent& event) {
  HOTFIX(this, event);
  pointerdown = false;
}

void IconDrag::OnPointerExit(const PointerEvent& event) {
  HOTFIX(this, event);
  pointerdown = false;
}

void IconDrag::OnBeginDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  if (pointerdown) dragFlag = true;
}

void IconDrag::OnDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  if (dragFlag) SetDraggedPosition(event);
}

void IconDrag::OnEndDrag(const PointerEvent& event) {
  HOTFIX(this, event);
  if (!std::exchange(dragFlag, false)) return;
  pointerdown = false;
  object().setWorldPosition(basePos);
}

void IconDrag::SetDraggedPosition(const PointerEvent& eventData) {
  HOTFIX(this, eventData);
  const Vec2 finger = Input::placeFor(object(), eventData.at);
  object().setWorldPosition({finger.x, finger.y, object().worldPosition().z});
}

void IconDrag::updateDragPosition(const PointerEvent& eventData) {
  HOTFIX(this, eventData);
  SetDraggedPosition(eventData);
}

bool IconDrag::onScreen(Vec2 at) {
  const Vec2 screen = Screen::size();
  return at.x > 0 && at.y > 0 && at.x < screen.x && at.y < screen.y;
}
