#include "engine/device.h"

#include <SDL.h>

#include <algorithm>
#include <utility>

#include "engine/class.h"

namespace {

bool hasFocus = true, isCovered = false, inBackground = false;
std::string copied;  // without a window there is no clipboard
std::function<void(const std::string&)> opener;

void change(bool& part, bool now) {
  const bool before = Device::focused();
  part = now;
  if (Device::focused() != before) Device::focusChanged(!before);
}

bool isWebAddress(const std::string& address) {
  const bool web = address.starts_with("https://") || address.starts_with("http://");
  return web && std::none_of(address.begin(), address.end(), [](unsigned char c) { return c <= ' '; });
}

}  // namespace

bool Device::focused() {
  return hasFocus && !isCovered;
}

void Device::setFocused(bool focused) {
  change(hasFocus, focused);
}

void Device::setCovered(bool covered) {
  change(isCovered, covered);
}

void Device::setPaused(bool paused) {
  if (std::exchange(inBackground, paused) != paused) pauseChanged(paused);
}

void Device::copyText(const std::string& text) {
  copied = text;
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

std::string Device::copiedText() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return copied;
  const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), &SDL_free);
  return text ? text.get() : "";
}

bool Device::openAddress(const std::string& address) {
  if (!isWebAddress(address)) return Log::error("not an address to open: ", address), false;
  if (opener) return opener(address), true;
  if (SDL_OpenURL(address.c_str()) == 0) return true;
  return Log::error("can't open ", address, ": ", SDL_GetError()), false;
}

void Device::openAddressesBy(std::function<void(const std::string&)> other) {
  opener = std::move(other);
}
