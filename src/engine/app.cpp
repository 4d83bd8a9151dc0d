#include "engine/app.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <thread>

#include "engine/camera.h"
#include "engine/device.h"
#include "engine/drawing.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/pointer.h"
#include "engine/settings.h"

namespace {

SDL_Window* window = nullptr;
std::unique_ptr<Renderer> drawing;
bool running = false;

void takeWindowSize() {
  int width = 0, height = 0;
  SDL_GetWindowSize(window, &width, &height);
  Screen::resize({float(width), float(height)});
}

void takeWindowEvent(int event) {
  if (event == SDL_WINDOWEVENT_SIZE_CHANGED) takeWindowSize();
  if (event == SDL_WINDOWEVENT_MINIMIZED) Device::setPaused(true);
  if (event == SDL_WINDOWEVENT_RESTORED) Device::setPaused(false);
}

void takeEvents() {
  if (!window) return;
  for (SDL_Event event; SDL_PollEvent(&event);) {
    if (event.type == SDL_QUIT) App::quit();
    if (event.type == SDL_WINDOWEVENT) takeWindowEvent(event.window.event);
    guarded([&] { Input::feed(event); });
  }
}

void drawWindow() {
  if (window && !(SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED)) drawScreen(*drawing);
}
const bool drawn = Loop::at(Phase::Draw, &drawWindow);

void close() {
  drawing = nullptr;
  if (!window) return;
  SDL_DestroyWindow(window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  window = nullptr;
}

// Xlib ends the program when the screen has gone, wherever the window is in use, and then nothing can be
// closed in order. What belongs to a thread is the first to go.
struct Ending {
  ~Ending() {
    if (!window) return;
    guarded(Settings::save);
    std::_Exit(1);
  }
};

bool toldHeadless() {
  const char* told = std::getenv("HEADLESS");
  return told && std::string_view(told) == "1";
}

}  // namespace

void App::open(const Options& options) {
  if (options.headless || toldHeadless()) return;
  // Fingers and the mouse are told apart by Input; with SDL's own translation each touch would count twice.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  // Input methods: long words come whole, and the choices are shown.
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO)) throw std::runtime_error(SDL_GetError());
  // What SDL draws on by itself where there is no screen.
  if (!std::getenv("SDL_VIDEODRIVER") && SDL_GetCurrentVideoDriver() == std::string_view("offscreen"))
    Log::warning("there is no screen: the game runs where nobody can see it");
  window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                            int(options.size.x), int(options.size.y), SDL_WINDOW_RESIZABLE);
  if (!window) throw std::runtime_error(SDL_GetError());
  drawing = graphicsRenderer(window);
  if (!drawing) drawing = softwareRenderer(window);
  takeWindowSize();
}

// After a pause everything goes on where it stood, so that no frame is longer than this.
constexpr float longest = 1 / 3.f;  // seconds

void App::run() {
  using Clock = std::chrono::steady_clock;
  static thread_local Ending ending;
  running = true;
  for (auto last = Clock::now(), next = last; running;) {
    takeEvents();
    const auto now = Clock::now();
    Loop::frame(std::min(std::chrono::duration<float>(now - last).count(), longest));
    last = now;
    const std::chrono::nanoseconds pace{1'000'000'000 / framesPerSecond};
    next = std::max(next + pace, Clock::now() - pace);  // what was late is not made up for
    std::this_thread::sleep_until(next);
  }
  Device::quitting();
  close();
}

void App::quit() {
  running = false;
}

void App::tell(const std::string& text) {
  if (!toldHeadless()) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "", text.c_str(), window);
}

bool App::headless() {
  return !window;
}

Renderer& App::renderer() {
  if (!drawing) drawing = softwareRenderer();
  return *drawing;
}
