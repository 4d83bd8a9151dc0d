#pragma once

#include <initializer_list>

// Tells the guide that the player has done what one of these steps asks for, if it is shown.
void guideStepsDone(int group, std::initializer_list<int> steps);
