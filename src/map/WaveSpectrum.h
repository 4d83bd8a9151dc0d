#pragma once

#include <vector>

#include "engine/component.h"

// The waves that the wind raises on a square of sea. Its copies go on from it without a seam.
class WaveSpectrum : public Component {
 public:
  int N = 64;                  // points along a side; a power of two
  float L = 26;                // a side, in world units
  float amplitude = 1;         // of the waves' height, on average
  Vec2 windDir{32, -28};       // on the ground
  float windVelocity = 0.95f;  // world units a second; more of it raises longer waves

  struct Point {
    float lean = 0;  // towards the light
    float height = 0;
  };
  // The sea at a time, row by row.
  const std::vector<Point>& at(double time);

  void started() override;
  static void members(Class&);

 private:
  using Number = Vec2;  // a complex one
  struct Wave {
    size_t index, opposite;  // in `field`
    Number start;
    float lean;  // for its height
    float speed;
  };
  void raise();
  void transform();
  void alongRows();

  std::vector<Wave> waves;
  std::vector<Number> field;
  std::vector<Number> turns;     // of half a circle, in N / 2 steps
  std::vector<size_t> mirrored;  // the rows' numbers with their bits in reverse
  std::vector<Point> points;
};
