#include "engine/pixels.h"

#include <SDL_image.h>
#include <png.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "engine/lanes.h"
#include "engine/rgbaSurface.h"

PixelArea operator&(const PixelArea& a, const PixelArea& b) {
  const int x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::min(a.x + a.width, b.x + b.width) - x, std::min(a.y + a.height, b.y + b.height) - y};
}

PixelArea operator|(const PixelArea& a, const PixelArea& b) {
  if (a.empty()) return b;
  if (b.empty()) return a;
  const int x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.x + a.width, b.x + b.width) - x, std::max(a.y + a.height, b.y + b.height) - y};
}

void Pixels::write(PixelArea where, const void* rgba, int bytesPerRow) {
  const PixelArea inside = where & area();
  const auto* bytes = static_cast<const uint8_t*>(rgba);
  for (int y = inside.y; y < inside.y + inside.height; ++y) {
    const uint8_t* from = bytes + size_t(y - where.y) * bytesPerRow + size_t(inside.x - where.x) * 4;
    for (int x = inside.x; x < inside.x + inside.width; ++x, from += 4) {
      const uint32_t opaque = from[0] | from[1] << 8 | from[2] << 16 | 0xff000000u;
      at(x, y) = from[3] == 255 ? opaque : Lanes::scale(opaque, from[3]);
    }
  }
}

std::vector<uint8_t> Pixels::rgba() const {
  std::vector<uint8_t> bytes;
  bytes.reserve(all.size() * 4);
  for (uint32_t pixel : all) {
    const uint32_t alpha = pixel >> 24;
    for (int shift : {0, 8, 16}) {
      const uint32_t channel = pixel >> shift & 255;
      bytes.push_back(alpha ? uint8_t(std::min(255u, (channel * 255 + alpha / 2) / alpha)) : 0);
    }
    bytes.push_back(uint8_t(alpha));
  }
  return bytes;
}

Pixels Pixels::cut(PixelArea part) const {
  Pixels out(std::max(0, part.width), std::max(0, part.height));
  const PixelArea inside = part & area();
  for (int y = inside.y; y < inside.y + inside.height && inside.width > 0; ++y)
    std::copy_n(&all[size_t(y) * width + inside.x], inside.width, &out.at(inside.x - part.x, y - part.y));
  return out;
}

// --- PNG ---

namespace {

void startImages() {
  static const int started = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
  (void)started;
}

constexpr uint32_t widest = 4096;  // phones show none that is larger

uint32_t number(std::string_view bytes, size_t at, size_t width) {
  uint32_t value = 0;
  for (const unsigned char byte : bytes.substr(at, width)) value = value << 8 | byte;
  return value;
}

// What a picture says of itself before memory is taken for it.
struct Head {
  bool png = false;
  uint32_t width = 0, height = 0;  // 0 where it is neither PNG nor JPEG
};

// Its sections tell their own length. Whoever reads past the last one never comes back.
bool isWholePng(std::string_view bytes) {
  constexpr size_t frame = 12;  // length, name and checksum
  for (size_t at = 8; at + frame <= bytes.size();) {
    const std::string_view name = bytes.substr(at + 4, 4);
    at += frame + number(bytes, at, 4);
    if (name == "IEND") return at <= bytes.size();
  }
  return false;
}

Head pngHead(std::string_view bytes) {
  if (bytes.size() < 24 || bytes.substr(12, 4) != "IHDR" || !isWholePng(bytes)) return {};
  return {true, number(bytes, 16, 4), number(bytes, 20, 4)};
}

// The size stands in the first of the frames C0 to CF, behind sections that tell their own length.
Head jpegHead(std::string_view bytes) {
  size_t at = 2;
  while (at + 9 <= bytes.size() && number(bytes, at, 1) == 0xFF) {
    const uint32_t kind = number(bytes, at + 1, 1);
    const bool frame = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
    if (frame) return {false, number(bytes, at + 7, 2), number(bytes, at + 5, 2)};
    at += kind == 0xFF ? 1 : 2 + number(bytes, at + 2, 2);
  }
  return {};
}

Head headOf(std::string_view bytes) {
  if (bytes.starts_with("\x89PNG\r\n\x1a\n")) return pngHead(bytes);
  return bytes.starts_with("\xFF\xD8") ? jpegHead(bytes) : Head{};
}

}  // namespace

Pixels Pixels::fromPng(std::string_view bytes) {
  const Head head = headOf(bytes);
  if (!head.width || !head.height) throw std::invalid_argument("it is neither PNG nor JPEG");
  if (std::max(head.width, head.height) > widest) throw std::invalid_argument("it is too large");
  startImages();
  SDL_RWops* in = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
  const RgbaSurface read(head.png ? IMG_LoadPNG_RW(in) : IMG_LoadJPG_RW(in));
  SDL_RWclose(in);
  if (!read) throw std::invalid_argument(SDL_GetError());
  return read.pixels();
}

PixelArea Pixels::sizeOf(std::string_view bytes) {
  constexpr size_t widthAt = 16, heightAt = 20, end = 24;
  if (bytes.size() < end || !bytes.starts_with("\x89PNG\r\n")) return {};
  const auto number = [&](size_t at) {
    int read = 0;
    for (size_t i = at; i < at + 4; ++i) read = read << 8 | uint8_t(bytes[i]);
    return read;
  };
  return {0, 0, number(widthAt), number(heightAt)};
}

// Without filters, with which pictures of few colours take longer to write and to read, and more room.
std::string Pixels::png() const {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = png_uint_32(width), image.height = png_uint_32(height);
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string png(size, '\0');
  if (!png_image_write_to_memory(&image, png.data(), &size, 0, rgba().data(), 0, nullptr))
    throw std::runtime_error(image.message);
  png.resize(size);
  return png;
}

// --- Smaller pictures ---

namespace {

uint32_t average(const Pixels& from, int left, int top, int right, int bottom) {
  uint64_t sum = 0;
  for (int y = top; y < bottom; ++y)
    for (int x = left; x < right; ++x) sum += Lanes::spread(from.at(x, y));
  const uint32_t count = uint32_t((right - left) * (bottom - top));
  if (count == 4) return Lanes::pack((sum + Lanes::ones * 2) >> 2 & Lanes::bytes);
  uint64_t lanes = 0;
  for (int shift = 0; shift < 64; shift += 16)
    lanes |= uint64_t(((sum >> shift & 0xffff) + count / 2) / count) << shift;
  return Lanes::pack(lanes);
}

// Where a pixel of the smaller picture begins in the larger one; a little earlier than half for odd sizes.
int source(int at, int large, int small) {
  return int(int64_t(at) * large / small);
}

}  // namespace

PixelArea shrink(const Pixels& from, Pixels& to, PixelArea changed) {
  const int left = changed.x * to.width / from.width, top = changed.y * to.height / from.height;
  const int right = ((changed.x + changed.width) * to.width + from.width - 1) / from.width;
  const int bottom = ((changed.y + changed.height) * to.height + from.height - 1) / from.height;
  const PixelArea part = PixelArea{left, top, right - left, bottom - top} & to.area();
  for (int y = part.y; y < part.y + part.height; ++y) {
    const int first = source(y, from.height, to.height), last = source(y + 1, from.height, to.height);
    for (int x = part.x; x < part.x + part.width; ++x)
      to.at(x, y) =
          average(from, source(x, from.width, to.width), first, source(x + 1, from.width, to.width), last);
  }
  return part;
}
