#pragma once

// Tells the components under the touches and the wheel what the player does, once a frame.
void sendPointerEvents();
