#include "building/UBuildingWorker.h"

MEMBERS(UBuildingWorker, PathWalk)

static const Gait worker{{"animation/idle", "animation/walk", {"animation/free"}},
                         {"animation/back_idle", "animation/back_walk", {"animation/back_free"}},
                         {0.3f, 2.5f},
                         {0.3f, 2.5f},
                         4};

UBuildingWorker::UBuildingWorker() : PathWalk(worker) {}
