#include "engine/rasteriser.h"

#include <algorithm>
#include <cmath>
#include <utility>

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

// The same along one row of a texture that lies upright, as most do: for two pixels at once.
class RowSampler {
 public:
  RowSampler(const Sampler& sample, int64_t v) : sample(sample), v(v), last(sample.texture.width - 1) {
    const Pixels& texture = sample.texture;
    const int64_t bottom = texture.height - 1, y = (v + 128) >> 16;
    upper = &texture.all[size_t(std::clamp<int64_t>(y, 0, bottom)) * texture.width];
    lower = &texture.all[size_t(std::clamp<int64_t>(y + 1, 0, bottom)) * texture.width];
    down = parts(v + 128, v + 128);
  }
  Lanes::Two operator()(int64_t u, int64_t nextU) const {
    const int64_t a = u + 128, b = nextU + 128, x = a >> 16, nextX = b >> 16;
    if (uint64_t(x) >= uint64_t(last) || uint64_t(nextX) >= uint64_t(last)) [[unlikely]]
      return Lanes::both(sample(u, v), sample(nextU, v));
    const Lanes::Two one = between(x), next = between(nextX);
    return Lanes::mix(__builtin_shufflevector(one, next, 0, 1, 2, 3, 8, 9, 10, 11),
                      __builtin_shufflevector(one, next, 4, 5, 6, 7, 12, 13, 14, 15), parts(a, b));
  }

 private:
  // How far two places are on their way to the next pixel.
  static Lanes::Two parts(int64_t a, int64_t b) {
    const Lanes::Two places = Lanes::both(uint64_t(a), uint64_t(b));
    return __builtin_shufflevector(places, places, 0, 0, 0, 0, 4, 4, 4, 4) >> 8;
  }
  Lanes::Two between(int64_t x) const {
    return Lanes::mix(Lanes::spreadTwo(upper + x), Lanes::spreadTwo(lower + x), down);
  }

  const Sampler& sample;
  const int64_t v, last;
  const uint32_t *upper, *lower;
  Lanes::Two down;
};

// Lays colours over two pixels.
constexpr auto blend = [](uint32_t* two, Lanes::Two colors) {
  const auto each = std::bit_cast<Lanes::Pair>(colors);
  if ((each[0] & each[1]) >> 48 == 255) return Lanes::packTwo(colors, two);
  if (!(each[0] | each[1])) return;
  const Lanes::Two alpha = __builtin_shufflevector(colors, colors, 3, 3, 3, 3, 7, 7, 7, 7);
  Lanes::packTwo(colors + Lanes::multiply(Lanes::spreadTwo(two), 255 - alpha), two);
};

// Calls paint(two pixels, the next two colours) along a row.
template <class Paint, class Next>
void inTwos(uint32_t* pixel, uint32_t* end, Paint paint, Next next) {
  for (; end - pixel > 1; pixel += 2) paint(pixel, next());
  if (pixel == end) return;
  uint32_t last[2] = {*pixel};
  paint(last, next());
  *pixel = last[0];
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

  void draw(const Stripe& stripe) const {
    if (area == 0) return;
    const auto [low, high] = std::minmax({points[0].y, points[1].y, points[2].y});
    const int top = int(std::max<int64_t>(stripe.top, floorDiv(low, unit)));
    const int bottom = int(std::min<int64_t>(stripe.bottom, floorDiv(high, unit) + 1));
    if (top >= bottom) return;
    const Stripe part{stripe.row(top), stripe.width, top, bottom};
    if (corners[0]->color != corners[1]->color || corners[0]->color != corners[2]->color) return shaded(part);
    const uint64_t one = Lanes::spread(corners[0]->color);
    const Lanes::Two color = Lanes::both(one, one);
    if (!texture)
      rows(part, [&](uint32_t* pixel, uint32_t* end, int64_t, int64_t) {
        if (corners[0]->color >> 24 == 255) return std::fill(pixel, end, corners[0]->color);
        inTwos(pixel, end, blend, [&] { return color; });
      });
    else if (corners[0]->color == 0xffffffff)
      textured(part, blend);
    else
      textured(part, [=](uint32_t* two, Lanes::Two texels) { blend(two, Lanes::multiply(texels, color)); });
  }

 private:
  // Calls paint(first pixel, end, dx, dy) for the pixels inside each row, with the way from the first corner
  // to the first of them.
  template <class Paint>
  void rows(const Stripe& part, Paint paint) const {
    for (int y = part.top; y < part.bottom; ++y) {
      const int64_t middle = int64_t(y) * unit + unit / 2;
      int64_t left = 0, right = part.width;
      for (int i = 0; i < 3; ++i) narrow(points[i], points[(i + 1) % 3], middle, left, right);
      uint32_t* row = part.row(y);
      if (left < right)
        paint(row + left, row + right, left * unit + unit / 2 - points[0].x, middle - points[0].y);
    }
  }

  template <class Paint>
  void textured(const Stripe& part, Paint paint) const {
    const Sampler sample{*texture};
    const Slope u = along(texture->width, &Vec2::x), v = along(texture->height, &Vec2::y);
    const int64_t du = u.step(), dv = v.step();
    rows(part, [&](uint32_t* pixel, uint32_t* end, int64_t dx, int64_t dy) {
      int64_t atU = int64_t(u(dx, dy) * one), atV = int64_t(v(dx, dy) * one);
      if (dv == 0) {
        const RowSampler inRow(sample, atV);
        inTwos(pixel, end, paint, [&] {
          const int64_t at = std::exchange(atU, atU + 2 * du);
          return inRow(at, at + du);
        });
      } else {
        inTwos(pixel, end, paint, [&] {
          const int64_t x = std::exchange(atU, atU + 2 * du), y = std::exchange(atV, atV + 2 * dv);
          return Lanes::both(sample(x, y), sample(x + du, y + dv));
        });
      }
    });
  }

  // Colours that change from corner to corner: rare, so plain rather than fast.
  void shaded(const Stripe& part) const {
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
    const int width = texture ? texture->width : 1, height = texture ? texture->height : 1;
    const Slope u = along(width, &Vec2::x), v = along(height, &Vec2::y);
    auto texelAt = [&](int64_t dx, int64_t dy) {
      return texture ? Sampler{*texture}(int64_t(u(dx, dy) * one), int64_t(v(dx, dy) * one)) : Lanes::bytes;
    };
    rows(part, [&](uint32_t* pixel, uint32_t* end, int64_t dx, int64_t dy) {
      inTwos(pixel, end, blend, [&] {
        const int64_t at = std::exchange(dx, dx + 2 * unit), next = at + unit;
        return Lanes::multiply(Lanes::both(texelAt(at, dy), texelAt(next, dy)),
                               Lanes::both(colorAt(at, dy), colorAt(next, dy)));
      });
    });
  }

  Slope along(int texels, float Vec2::* axis) const {
    auto of = [&](int i) { return double(corners[i]->uv.*axis) * texels - 0.5; };
    return Slope(points, double(area), of(0), of(1), of(2));
  }

  Point points[3];
  int64_t area;
  const Pixels* texture;
  const Corner* corners[3];
};

}  // namespace

void rasterise(const Stripe& stripe, const Filling& filling) {
  for (size_t i = 0; i + 2 < filling.indices.size(); i += 3) {
    const Corner& a = filling.corners[filling.indices[i]];
    const Corner& b = filling.corners[filling.indices[i + 1]];
    const Corner& c = filling.corners[filling.indices[i + 2]];
    const auto [high, low] = std::minmax({a.at.y, b.at.y, c.at.y});
    if (low >= float(stripe.top) && high < float(stripe.bottom))
      Triangle(a, b, c, filling.texture).draw(stripe);
  }
}
