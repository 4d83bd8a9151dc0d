#pragma once

#include <string>
#include <vector>

#include "engine/class.h"

// How a movement speeds up and slows down.
ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
     InExpo, OutExpo, InOutExpo, InBack, OutBack, InOutBack)

float eased(Ease ease, float part);  // from 0 to 1

// A line through key points, drawn by a designer. In templates a time and a value for each point, which a
// smooth line joins: "0 0  0.7 1.1  1 1". With a slope, or one before and one after, points are separated: "0
// 0; 0.7 1.1 0; 1 1 -2 0".
class Curve {
 public:
  struct Key {
    float time = 0, value = 0;
    float before = 0, after = 0;  // slopes
  };

  Curve() = default;
  explicit Curve(std::vector<Key> keys) : keys(std::move(keys)) {}
  static Curve smooth(std::vector<Vec2> points);
  static std::optional<Curve> parse(const std::string& text);

  bool empty() const { return keys.empty(); }
  float operator()(float time) const;  // beyond its ends it stays at their values
  std::string text() const;

 private:
  std::vector<Key> keys;
};

template <>
struct Read<Curve> {
  static void into(Curve& out, const Source& source);
};
template <>
struct Convert<Curve> {
  static Value to(const Curve& curve) { return {curve.text()}; }
  static Curve from(const Value& value) { return Curve::parse(value.text()).value_or(Curve()); }
};
