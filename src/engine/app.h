#pragma once

#include <string>

#include "engine/vec.h"

class Renderer;

// The program's window and its main loop.
namespace App {

struct Options {
  std::string title;
  Vec2 size{1280, 720};   // of the window, in pixels
  bool headless = false;  // no window; HEADLESS=1 says the same
};
void open(const Options& options);
void run();   // frames, until quit() or until the player closes the window
void quit();  // after the frame
// Before there is a window, or when there can be none: a text that the player must close.
void tell(const std::string& text);
inline int framesPerSecond = 60;  // that run() aims at
bool headless();

Renderer& renderer();  // of the window, or on the processor without one

}  // namespace App
