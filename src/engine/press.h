#pragma once

#include "engine/pointer.h"

// Everything below it counts as one thing, so that quick taps are taken however it changes: the board of a
// mini game, but nothing where a tap has a price or leads away.
class Playground : public Component {
 public:
  static void members(Class&);
};

// What has a price, and comes by itself where the player taps in a hurry: it waits until he has paused.
class Priced : public Component {
 public:
  static void members(Class&);
};

// Seconds in which the player could see something, since the start: a frame that takes long shows nothing new
// meanwhile. Who has to be given time to look is given this one.
double watched();

// What is touched here does something else from now on, though it looks the same, such as a button that has
// gone on to the next order. A finger that was on its way already doesn't press it.
void meansAnew(SceneObject& changed);

// The object that was hit, or the nearest one above it that takes presses.
Ref<SceneObject> pressTaker(const Ref<SceneObject>& hit);

// The touch has had its effect: whatever it holds gets no click when it ends.
void withholdClick(int touch);

// Tells the components under the touches and the wheel what the player does, once a frame.
void sendPointerEvents(std::vector<Touch>& touches);
