#include "engine/rasteriser.h"

#include <algorithm>
#include <cmath>

#include "engine/lanes.h"

namespace {

constexpr int unit = 256;  // places are reckoned in this part of a pixel, as graphics chips do
constexpr int64_t one = 1 << 16;

int64_t floorDiv(int64_t a, int64_t b) {
  return a / b - (a % b != 0 && (a < 0) != (b < 0));
}

struct Point {
  int64_t x, y;
};

Point fine(Vec2 at) {
  constexpr float far = 1 << 20;
  return {std::lround(std::clamp(at.x, -far, far) * unit), std::lround(std::clamp(at.y, -far, far) * unit)};
}

int64_t cross(Point a, Point b, Point c) {
  return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

// Narrows the columns [left, right) of a row to those whose middle lies inside the edge from a to b. A middle
// on the edge itself belongs to the triangle right of or below it, so that neighbours never share a pixel.
void narrow(Point a, Point b, int64_t rowMiddle, int64_t& left, int64_t& right) {
  const int64_t dx = b.x - a.x, dy = b.y - a.y;
  const int64_t along = dx * (rowMiddle - a.y) + dy * a.x;  // inside: along - dy * x >= 0
  if (dy == 0) {
    if (along < 0 || (along == 0 && dx < 0)) right = left;
  } else if (dy > 0) {  // a right edge: x < along / dy
    right = std::min(right, floorDiv(along - 1 - unit / 2 * dy, unit * dy) + 1);
  } else {  // a left edge: x >= along / dy
    left = std::max(left, -floorDiv(along - unit / 2 * dy, -unit * dy));
  }
}

// A value that grows evenly over a triangle.
struct Slope {
  double at = 0, x = 0, y = 0;

  Slope(const Point (&p)[3], double area, double a, double b, double c) : at(a) {
    x = ((b - a) * double(p[2].y - p[0].y) - (c - a) * double(p[1].y - p[0].y)) / area;
    y = ((c - a) * double(p[1].x - p[0].x) - (b - a) * double(p[2].x - p[0].x)) / area;
  }
  double operator()(int64_t dx, int64_t dy) const { return at + x * double(dx) + y * double(dy); }
  int64_t step() const { return int64_t(x * unit * one); }
};

// Reads between the pixels of a texture. Places are in 1/65536 pixels, from the middle of the first.
struct Sampler {
  const Pixels& texture;

  uint32_t pixel(int64_t x, int64_t y) const {
    return texture.at(int(std::clamp<int64_t>(x, 0, texture.width - 1)),
                      int(std::clamp<int64_t>(y, 0, texture.height - 1)));
  }
  uint64_t operator()(int64_t u, int64_t v) const {
    u += 128, v += 128;  // to the nearest of 256 steps: what lies on a pixel takes nothing from the next
    const int64_t x = u >> 16, y = v >> 16;
    const uint32_t fx = uint32_t(u >> 8 & 255), fy = uint32_t(v >> 8 & 255);
    if (uint64_t(x) < uint64_t(texture.width - 1) && uint64_t(y) < uint64_t(texture.height - 1)) {
      const uint32_t* row = &texture.all[size_t(y) * texture.width + size_t(x)];
      return between(row[0], row[1], row[texture.width], row[texture.width + 1], fx, fy);
    }
    return between(pixel(x, y), pixel(x + 1, y), pixel(x, y + 1), pixel(x + 1, y + 1), fx, fy);
  }
  static uint64_t between(uint32_t a, uint32_t b, uint32_t c, uint32_t d, uint32_t fx, uint32_t fy) {
    if (a == b && a == c && a == d) return Lanes::spread(a);
    return Lanes::mix(Lanes::mix(Lanes::spread(a), Lanes::spread(b), fx),
                      Lanes::mix(Lanes::spread(c), Lanes::spread(d), fx), fy);
  }
};

// The same along one row of a texture that lies upright, as most do.
class RowSampler {
 public:
  RowSampler(const Pixels& texture, int64_t v) : last(texture.width - 1) {
    v += 128;
    const int64_t bottom = texture.height - 1, y = v >> 16;
    upper = &texture.all[size_t(std::clamp<int64_t>(y, 0, bottom)) * texture.width];
    lower = &texture.all[size_t(std::clamp<int64_t>(y + 1, 0, bottom)) * texture.width];
    down = uint32_t(v >> 8 & 255);
  }
  uint64_t operator()(int64_t u) const {
    u += 128;
    const int64_t x = u >> 16;
    const uint32_t right = uint32_t(u >> 8 & 255);
    if (uint64_t(x) < uint64_t(last)) [[likely]]
      return Lanes::mix(Lanes::mix(Lanes::spreadTwo(upper + x), Lanes::spreadTwo(lower + x), down), right);
    const int64_t edge = x < 0 ? 0 : last;
    return Lanes::mix(Lanes::spread(upper[edge]), Lanes::spread(lower[edge]), down);
  }

 private:
  const uint32_t *upper, *lower;
  const int64_t last;
  uint32_t down;
};

void blend(uint32_t& target, uint64_t color) {
  const uint32_t alpha = uint32_t(color >> 48);
  if (alpha == 255)
    target = Lanes::pack(color);
  else if (color)
    target = Lanes::pack(color + Lanes::scale(Lanes::spread(target), 255 - alpha));
}

// Each channel of the one by that of the other.
uint64_t multiply(uint64_t a, uint64_t b) {
  uint64_t product = 0;
  for (int shift = 0; shift < 64; shift += 16) {
    const uint32_t both = uint32_t(a >> shift & 255) * uint32_t(b >> shift & 255) + 128;
    product |= uint64_t((both + (both >> 8)) >> 8) << shift;
  }
  return product;
}

class Triangle {
 public:
  Triangle(const Corner& a, const Corner& b, const Corner& c, const Pixels* texture)
      : points{fine(a.at), fine(b.at), fine(c.at)},
        area(cross(points[0], points[1], points[2])),
        texture(texture),
        corners{&a, &b, &c} {
    if (area >= 0) return;
    std::swap(points[1], points[2]);
    std::swap(corners[1], corners[2]);
    area = -area;
  }

  void draw(Pixels& target, int top, int bottom) const {
    if (area == 0) return;
    const auto [low, high] = std::minmax({points[0].y, points[1].y, points[2].y});
    top = int(std::max<int64_t>(top, floorDiv(low, unit)));
    bottom = int(std::min<int64_t>(bottom, floorDiv(high, unit) + 1));
    if (top >= bottom) return;
    if (corners[0]->color != corners[1]->color || corners[0]->color != corners[2]->color)
      return shaded(target, top, bottom);
    const uint64_t color = Lanes::spread(corners[0]->color);
    if (!texture)
      rows(target, top, bottom, [&](uint32_t* pixel, uint32_t* end, int64_t, int64_t) {
        if (corners[0]->color >> 24 == 255) return std::fill(pixel, end, corners[0]->color);
        for (; pixel != end; ++pixel) blend(*pixel, color);
      });
    else if (corners[0]->color == 0xffffffff)
      textured(target, top, bottom, [](uint32_t& pixel, uint64_t texel) { blend(pixel, texel); });
    else
      textured(target, top, bottom,
               [=](uint32_t& pixel, uint64_t texel) { blend(pixel, multiply(texel, color)); });
  }

 private:
  // Calls paint(first pixel, end, dx, dy) for the pixels inside each row, with the way from the first corner
  // to the first of them.
  template <class Paint>
  void rows(Pixels& target, int top, int bottom, Paint paint) const {
    for (int y = top; y < bottom; ++y) {
      const int64_t middle = int64_t(y) * unit + unit / 2;
      int64_t left = 0, right = target.width;
      for (int i = 0; i < 3; ++i) narrow(points[i], points[(i + 1) % 3], middle, left, right);
      uint32_t* row = &target.all[size_t(y) * target.width];
      if (left < right)
        paint(row + left, row + right, left * unit + unit / 2 - points[0].x, middle - points[0].y);
    }
  }

  template <class Paint>
  void textured(Pixels& target, int top, int bottom, Paint paint) const {
    const Sampler sample{*texture};
    const Slope u = along(texture->width, &Vec2::x), v = along(texture->height, &Vec2::y);
    const int64_t du = u.step(), dv = v.step();
    rows(target, top, bottom, [&](uint32_t* pixel, uint32_t* end, int64_t dx, int64_t dy) {
      int64_t atU = int64_t(u(dx, dy) * one), atV = int64_t(v(dx, dy) * one);
      if (dv == 0) {
        RowSampler inRow(*texture, atV);
        for (; pixel != end; ++pixel, atU += du) paint(*pixel, inRow(atU));
      } else {
        for (; pixel != end; ++pixel, atU += du, atV += dv) paint(*pixel, sample(atU, atV));
      }
    });
  }

  // Colours that change from corner to corner: rare, so plain rather than fast.
  void shaded(Pixels& target, int top, int bottom) const {
    auto channel = [&](int shift) {
      auto of = [&](int i) { return double(corners[i]->color >> shift & 255); };
      return Slope(points, double(area), of(0), of(1), of(2));
    };
    const Slope channels[] = {channel(0), channel(8), channel(16), channel(24)};
    auto colorAt = [&](int64_t dx, int64_t dy) {
      uint64_t color = 0;
      for (int i = 0; i < 4; ++i)
        color |= uint64_t(std::clamp(channels[i](dx, dy) + 0.5, 0.0, 255.0)) << 16 * i;
      return color;
    };
    if (!texture)
      return rows(target, top, bottom, [&](uint32_t* pixel, uint32_t* end, int64_t dx, int64_t dy) {
        for (; pixel != end; ++pixel, dx += unit) blend(*pixel, colorAt(dx, dy));
      });
    const Sampler sample{*texture};
    const Slope u = along(texture->width, &Vec2::x), v = along(texture->height, &Vec2::y);
    rows(target, top, bottom, [&](uint32_t* pixel, uint32_t* end, int64_t dx, int64_t dy) {
      for (; pixel != end; ++pixel, dx += unit)
        blend(*pixel, multiply(sample(int64_t(u(dx, dy) * one), int64_t(v(dx, dy) * one)), colorAt(dx, dy)));
    });
  }

  Slope along(int texels, float Vec2::*axis) const {
    auto of = [&](int i) { return double(corners[i]->uv.*axis) * texels - 0.5; };
    return Slope(points, double(area), of(0), of(1), of(2));
  }

  Point points[3];
  int64_t area;
  const Pixels* texture;
  const Corner* corners[3];
};

}  // namespace

void rasterise(Pixels& target, int top, int bottom, const Filling& filling) {
  for (size_t i = 0; i + 2 < filling.indices.size(); i += 3) {
    const Corner& a = filling.corners[filling.indices[i]];
    const Corner& b = filling.corners[filling.indices[i + 1]];
    const Corner& c = filling.corners[filling.indices[i + 2]];
    const auto [high, low] = std::minmax({a.at.y, b.at.y, c.at.y});
    if (low >= float(top) && high < float(bottom))
      Triangle(a, b, c, filling.texture).draw(target, top, bottom);
  }
}
