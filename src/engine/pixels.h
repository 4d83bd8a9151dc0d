#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// A part of a picture in whole pixels, from the top left.
struct PixelArea {
  int x = 0, y = 0, width = 0, height = 0;

  bool empty() const { return width <= 0 || height <= 0; }
  bool operator==(const PixelArea&) const = default;
  friend PixelArea operator&(const PixelArea& a, const PixelArea& b);  // what both share
  friend PixelArea operator|(const PixelArea& a, const PixelArea& b);  // around both
};

// Rows from the top. Red is in the lowest byte, and colours are multiplied by their alpha.
struct Pixels {
  int width = 0, height = 0;
  std::vector<uint32_t> all;

  Pixels() = default;
  Pixels(int width, int height) : width(width), height(height), all(size_t(width) * height) {}
  uint32_t& at(int x, int y) { return all[size_t(y) * width + x]; }
  uint32_t at(int x, int y) const { return all[size_t(y) * width + x]; }
  PixelArea area() const { return {0, 0, width, height}; }

  // From and to four bytes a pixel: red, green, blue and alpha, colours not multiplied.
  void write(PixelArea where, const void* rgba, int bytesPerRow);
  std::vector<uint8_t> rgba() const;
  Pixels cut(PixelArea part) const;  // transparent where the part reaches beyond

  static Pixels fromPng(std::string_view bytes);       // throws for what is no picture
  static PixelArea sizeOf(std::string_view pngBytes);  // as its head says; empty for anything but a PNG
  std::string png() const;
};

// Averages `from` into the part of the smaller picture `to` that shows `changed`; answers that part.
PixelArea shrink(const Pixels& from, Pixels& to, PixelArea changed);
