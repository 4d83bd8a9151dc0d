#pragma once

#include <memory>

#include "engine/vec.h"

class Texture;

// The screen as it is now, or a rectangle of it in pixels from the bottom left. Draws by itself, so it works
// without a window too. A routine that shall see the finished frame waits for endOfFrame() before.
std::shared_ptr<Texture> captureScreen();
std::shared_ptr<Texture> captureScreen(const Rect& part);
