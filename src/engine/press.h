#pragma once

// Tells the components under the touches and the wheel what the player does, once a frame.
void sendPointerEvents();

// The touch has had its effect: whatever it holds gets no click when it ends.
void withholdClick(int touch);
