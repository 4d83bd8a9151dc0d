/*
 * Supplies the small value types for places, rectangles, colours and flat transforms, with their
 * arithmetic. They are passed and returned by value, and apart from the assigning operators their
 * functions change nothing in place. Affine carries Vec2 points and whole Rects from one space to
 * another, and its product and inverse chain such steps or undo them.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <span>
#include <string_view>

struct Vec2 {
  float x = 0, y = 0;

  friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
  // Part by part, as for a scale; dot() gives the scalar product.
  friend Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  friend Vec2 operator*(Vec2 a, float f) { return {a.x * f, a.y * f}; }
  friend Vec2 operator/(Vec2 a, float f) { return {a.x / f, a.y / f}; }
  Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  bool operator==(const Vec2&) const = default;

  float length() const { return std::hypot(x, y); }
  static float distance(Vec2 a, Vec2 b) { return (a - b).length(); }
  static float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
  // Positive when b lies counterclockwise of a, with y upwards: (1, 0) and (0, 1) give 1.
  static float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
};

struct Vec3 {
  float x = 0, y = 0, z = 0;

  Vec3() = default;
  Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  // Not explicit, so a Vec2 can be passed wherever a Vec3 is wanted and then lies at z = 0.
  Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

  friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend Vec3 operator-(Vec3 a) { return {-a.x, -a.y, -a.z}; }
  friend Vec3 operator*(Vec3 a, float f) { return {a.x * f, a.y * f, a.z * f}; }
  friend Vec3 operator/(Vec3 a, float f) { return {a.x / f, a.y / f, a.z / f}; }
  Vec3& operator+=(Vec3 b) { return *this = *this + b; }
  Vec3& operator-=(Vec3 b) { return *this = *this - b; }
  bool operator==(const Vec3&) const = default;

  Vec2 xy() const { return {x, y}; }
  float length() const { return std::hypot(x, y, z); }
  static float distance(Vec3 a, Vec3 b) { return (a - b).length(); }
};

using std::lerp;
// t isn't clamped: 0 gives a, 1 gives b, and 1.5 goes half the way further.
inline Vec2 lerp(Vec2 a, Vec2 b, float t) {
  return a + (b - a) * t;
}
inline Vec3 lerp(Vec3 a, Vec3 b, float t) {
  return a + (b - a) * t;
}

// An upright rectangle; y grows upwards, as everywhere in the engine.
struct Rect {
  float x = 0, y = 0, w = 0, h = 0;

  bool operator==(const Rect&) const = default;
  float right() const { return x + w; }
  float top() const { return y + h; }
  Vec2 center() const { return {x + w / 2, y + h / 2}; }
  Vec2 size() const { return {w, h}; }
  // The left and bottom edges belong to the rectangle, the right and top ones don't. With x = 0
  // and w = 10, 0 is inside and 10 is not, so a point on a shared edge hits only one of two
  // neighbours.
  bool contains(Vec2 p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < top(); }
  // Rectangles that merely touch at an edge don't overlap.
  bool overlaps(const Rect& o) const { return x < o.right() && o.x < right() && y < o.top() && o.y < top(); }
  static Rect around(std::span<const Vec2> points);  // the smallest; nothing for no points
};

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  bool operator==(const Color&) const = default;
  Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
  // Tints one colour with another; white leaves it as it is.
  friend Color operator*(Color x, Color y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }

  // "#rgb", "#rgba", "#rrggbb", "#rrggbbaa" or a name such as "red"; false leaves `out` as it was.
  static bool parse(std::string_view text, Color& out);
};

// The calls for the single channels find std::lerp through the using declaration above.
inline Color lerp(Color a, Color b, float t) {
  return {lerp(a.r, b.r, t), lerp(a.g, b.g, t), lerp(a.b, b.b, t), lerp(a.a, b.a, t)};
}

// The flat part of a position, rotation and scale: x' = a·x + c·y + tx, y' = b·x + d·y + ty.
struct Affine {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  Vec2 operator()(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  // Applies q first and then p, so (p * q)(v) equals p(q(v)). The order matters: a parent's
  // transform belongs on the left of its child's.
  friend Affine operator*(const Affine& p, const Affine& q) {
    return {p.a * q.a + p.c * q.b, p.b * q.a + p.d * q.b,          p.a * q.c + p.c * q.d,
            p.b * q.c + p.d * q.d, p.a * q.tx + p.c * q.ty + p.tx, p.b * q.tx + p.d * q.ty + p.ty};
  }
  Affine inverse() const {
    const float det = a * d - b * c;
    // A transform that flattens everything can't be undone. The result then sends each point to
    // the origin instead of dividing by zero.
    if (det == 0) return {0, 0, 0, 0, 0, 0};
    const float i = 1 / det;
    // Scale 2 with a shift of (6, 4) has det 4 and gives scale 0.5 with a shift of (-3, -2): (1,
    // 1) goes to (8, 6) and back to (1, 1).
    return {d * i, -b * i, -c * i, a * i, (c * ty - d * tx) * i, (b * tx - a * ty) * i};
  }
  // Needs all four corners, since a rotation changes which of them lie outermost. A quarter turn
  // counterclockwise takes x 0, y 0, w 4, h 2 to x -2, y 0, w 2, h 4.
  Rect bounds(const Rect& r) const {
    const Vec2 p[] = {(*this)({r.x, r.y}), (*this)({r.right(), r.y}), (*this)({r.right(), r.top()}),
                      (*this)({r.x, r.top()})};
    const auto [x0, x1] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
    const auto [y0, y1] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
    return {x0, y0, x1 - x0, y1 - y0};
  }
};
