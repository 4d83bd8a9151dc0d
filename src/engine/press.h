#pragma once

#include "engine/pointer.h"

// A finger that taps on while something else takes the place under it means nothing by that: no press is
// taken there until it has rested for half a second. The whole map counts as one thing, and so does
// everything below this component: what changes on purpose while one taps quickly, such as the board of a
// mini game.
class Playground : public Component {
 public:
  static void members(Class&);
};

// What is touched here does something else from now on, though it looks the same, such as a button that has
// gone on to the next order.
void meansAnew(const SceneObject& changed);

// The touch has had its effect: whatever it holds gets no click when it ends.
void withholdClick(int touch);

// Tells the components under the touches and the wheel what the player does, once a frame.
void sendPointerEvents(std::vector<Touch>& touches);
