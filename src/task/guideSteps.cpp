/*
 * Closes the guide's step when it is one of the listed steps of the group, and otherwise leaves
 * the guide alone.
 */
#include "task/guideSteps.h"

#include <algorithm>

#include "task/Guide.h"

void guideStepsDone(int group, std::initializer_list<int> steps) {
  constexpr int whole = 99;
  if (std::ranges::any_of(steps, [=](int step) { return Guide::isAt(group, step); }))
    Guide::instance->onStepOver(false, false, whole);
}
