#include "building/UBuildingWorker.h"

#include "engine/hotfix.h"

MEMBERS(UBuildingWorker, MarkedWalk, mvtrans, mvpointlist, init, Show, Hide)

static const Gait worker{{"animation/idle", "animation/walk", {"animation/free"}},
                         {"animation/back_idle", "animation/back_walk", {"animation/back_free"}},
                         {0.3f, 2.5f},
                         {0.3f, 2.5f},
                         4};

UBuildingWorker::UBuildingWorker() : MarkedWalk(worker) {}

void UBuildingWorker::init() {
  HOTFIX(this);
  mvpointlist = pointsOf(mvtrans);
  if (!spine || mvpointlist.size() < 2) return object().setActive(false);
  begin(mvpointlist, object());
}

void UBuildingWorker::shown() {
  init();
}

void UBuildingWorker::Show() {
  HOTFIX(this);
  if (object().active())
    init();
  else
    object().setActive(true);
}

void UBuildingWorker::Hide() {
  HOTFIX(this);
  object().setActive(false);
}
