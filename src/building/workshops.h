#pragma once

// What a building type is for, as its row says.

bool isWorkshop(int buildingType);  // a factory, a farm, a field or the waterworks
bool isFactory(int buildingType);   // one with a window in which it is told what to make
bool isFarm(int buildingType);      // one with a window in which its animals are fed
