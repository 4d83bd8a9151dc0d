#pragma once

#include <functional>

#include "engine/ref.h"

class UBuilding;

// A window that appears only with the server's answer is wanted from the player's tap on, for some seconds,
// unless he has gone on by then. Whatever he opens is wanted instead.
void want(int window);
bool isWanted(int window);
bool isAwaited();           // what he wants hasn't come yet
void answered(int window);  // it has, or there is nothing to show

// The same for what opens at a building, once the camera has come there.
void wantAt(const Ref<UBuilding>& building, std::function<void()> open);
