#include "building/UBuildingFarmer.h"

#include "engine/hotfix.h"

MEMBERS(UBuildingFarmer, MarkedWalk, mvtrans, mvpointlist, init, Show, Hide)

static const Gait farmer{
    {"animation/idle", "animation/walk", {"animation/free01", "animation/free02"}},
    {"animation/idle_back", "animation/walk_back", {"animation/free01_back", "animation/free02_back"}},
    {0.3f, 2.5f},
    {1, 2.5f},
    4};

UBuildingFarmer::UBuildingFarmer() : MarkedWalk(farmer) {}

void UBuildingFarmer::init() {
  HOTFIX(this);
  mvpointlist = pointsOf(mvtrans);
  if (!spine || mvpointlist.size() < 2) return object().setActive(false);
  begin(mvpointlist, object());
}

void UBuildingFarmer::shown() {
  init();
}

void UBuildingFarmer::Show() {
  HOTFIX(this);
  if (object().active())
    init();
  else
    object().setActive(true);
}

void UBuildingFarmer::Hide() {
  HOTFIX(this);
  object().setActive(false);
}
