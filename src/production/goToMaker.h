#pragma once

// Leads the player to the building of a type, ready to make the item: its window opens, a seed lies over the
// first free field, or it is told what has to be built.
void goToMaker(int buildingType, int item);
