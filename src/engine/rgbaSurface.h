#pragma once

#include <SDL.h>

#include <memory>

#include "engine/pixels.h"

// Takes over a surface and has it in four bytes a pixel: red, green, blue, alpha.
class RgbaSurface {
 public:
  explicit RgbaSurface(SDL_Surface* given) {
    if (given) surface.reset(SDL_ConvertSurfaceFormat(given, SDL_PIXELFORMAT_RGBA32, 0));
    SDL_FreeSurface(given);
  }
  explicit operator bool() const { return bool(surface); }
  const SDL_Surface* operator->() const { return surface.get(); }
  const uint8_t* at(int x, int y) const {
    return static_cast<const uint8_t*>(surface->pixels) + size_t(y) * surface->pitch + size_t(x) * 4;
  }
  Pixels pixels() const {
    Pixels all(surface->w, surface->h);
    all.write(all.area(), surface->pixels, surface->pitch);
    return all;
  }

 private:
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface{nullptr, &SDL_FreeSurface};
};
