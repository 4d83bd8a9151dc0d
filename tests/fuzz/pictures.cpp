// Pictures come from wherever a notice or a shop says.
#include <SDL_image.h>

#include <stdexcept>
#include <vector>

#include "engine/pixels.h"
#include "samples.h"

namespace {

Pixels small() {
  Pixels drawn(24, 16);
  for (size_t i = 0; i < drawn.all.size(); ++i) drawn.all[i] = 0xff000000u | uint32_t(i * 2654435761u) >> 8;
  return drawn;
}

std::string jpeg() {
  std::vector<uint8_t> rgba = small().rgba();
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(rgba.data(), 24, 16, 32, 24 * 4, SDL_PIXELFORMAT_RGBA32);
  std::string bytes(20'000, '\0');
  SDL_RWops* out = SDL_RWFromMem(bytes.data(), int(bytes.size()));
  IMG_SaveJPG_RW(surface, out, 0, 80);
  bytes.resize(size_t(SDL_RWtell(out)));
  SDL_RWclose(out);
  SDL_FreeSurface(surface);
  return bytes;
}

}  // namespace

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t most, unsigned seed) {
  static const std::string samples[] = {small().png(), jpeg()};
  return harm(samples[seed % 2], data, size, most);
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  try {
    Pixels::fromPng({reinterpret_cast<const char*>(data), size}).rgba();
  } catch (const std::invalid_argument&) {
  }
  return 0;
}
