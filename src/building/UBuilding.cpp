#include "building/UBuilding.h"

MEMBERS(UBuilding, Component, dx, dy, width, height, locked, center)
