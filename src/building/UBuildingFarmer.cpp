#include "building/UBuildingFarmer.h"

MEMBERS(UBuildingFarmer, PathWalk)

static const Gait farmer{
    {"animation/idle", "animation/walk", {"animation/free01", "animation/free02"}},
    {"animation/idle_back", "animation/walk_back", {"animation/free01_back", "animation/free02_back"}},
    {0.3f, 2.5f},
    {1, 2.5f},
    4};

UBuildingFarmer::UBuildingFarmer() : PathWalk(farmer) {}
