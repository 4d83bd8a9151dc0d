/*
 * Lets the polygon collider on the same object decide whether a touch counts; without a collider,
 * no place does.
 */
#include "spare/CustomImage.h"

#include "core/OrlDebug.h"
#include "engine/collider.h"
#include "engine/hotfix.h"

MEMBERS(CustomImage, Image, IsRaycastLocationValid)

bool CustomImage::IsRaycastLocationValid(Vec2 place) {
  HOTFIX_VALUE(this, place);
  const PolygonCollider* polygon = get<PolygonCollider>();
  const bool inside = polygon && polygon->contains(place);
  OrlDebug::Log(str("=========> onclick image :", inside, " ", place.x, ",", place.y));
  return inside;
}
