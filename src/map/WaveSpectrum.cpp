#include "map/WaveSpectrum.h"

#include <bit>
#include <cmath>
#include <numbers>
#include <random>

MEMBERS(WaveSpectrum, Component, N, L, amplitude, windDir, windVelocity)

namespace {

constexpr float circle = 2 * std::numbers::pi_v<float>;
constexpr float gravity = 2.2f;       // world units; the sea is seen from high above, where it seems slow
constexpr Vec2 light{-0.55f, 0.83f};  // where it comes from

Vec2 turned(float angle) {
  return {std::cos(angle), std::sin(angle)};
}
Vec2 product(Vec2 a, Vec2 b) {  // of complex numbers
  return {a.x * b.x - a.y * b.y, a.x * b.y + a.y * b.x};
}

// How much of the sea's movement is in waves like this one. Most of them have the length that suits the wind,
// and few run across it.
float share(Vec2 wave, Vec2 wind, float speed) {
  const float along = Vec2::dot(wave, wind) / wave.length();
  if (along <= 0) return 0;
  const float off = std::log(wave.length() * speed * speed / gravity);
  return std::exp(-off * off / 0.28f) / Vec2::dot(wave, wave) * std::pow(along, 6.0f);
}

}  // namespace

void WaveSpectrum::started() {
  N = int(std::bit_ceil(unsigned(std::max(N, 4))));
  const size_t side = size_t(N);
  field.resize(side * side);
  points.resize(side * side);
  for (size_t i = 0; i < side / 2; ++i) turns.push_back(turned(circle * float(i) / float(side)));
  for (size_t i = 0; i < side; ++i) {
    mirrored.push_back(0);
    for (size_t bit = 1; bit < side; bit *= 2)
      if (i & bit) mirrored[i] |= side / 2 / bit;
  }
  raise();
}

void WaveSpectrum::raise() {
  const float length = windDir.length();
  const Vec2 wind = length > 0.00001f ? windDir / length : Vec2{};
  std::minstd_rand dice(7);
  std::normal_distribution<float> chance;
  float heights = 0, leans = 0;
  for (int x = 1 - N / 2; x < N / 2; ++x)
    for (int y = 1 - N / 2; y < N / 2; ++y) {
      const Vec2 way = Vec2{float(x), float(y)} * (circle / L);
      const float energy = x || y ? share(way, wind, windVelocity) : 0;
      if (energy < 1e-4f) continue;
      const auto place = [this](int x, int y) { return size_t((x & (N - 1)) * N + (y & (N - 1))); };
      const Number start = Number{chance(dice), chance(dice)} * std::sqrt(energy);
      waves.push_back(
          {place(x, y), place(-x, -y), start, Vec2::dot(way, light), std::sqrt(gravity * way.length())});
      heights += Vec2::dot(start, start);
      leans += Vec2::dot(start, start) * Vec2::dot(way, way);
    }
  for (Wave& wave : waves) {
    wave.start = wave.start * (amplitude * std::sqrt(2 / heights));
    wave.lean *= std::sqrt(heights / leans);
  }
}

// Heights and leanings are both real, so that one transform does for the two: the ones come out as the real
// part of its numbers, the others as the imaginary part.
const std::vector<WaveSpectrum::Point>& WaveSpectrum::at(double time) {
  std::fill(field.begin(), field.end(), Number());
  for (const Wave& wave : waves) {
    const Number height = product(wave.start, turned(float(std::fmod(-wave.speed * time, circle)))) * 0.5f;
    const float across = 1 - wave.lean, along = 1 + wave.lean;
    field[wave.index] += height * across;
    field[wave.opposite] += Number{height.x, -height.y} * along;
  }
  transform();
  for (size_t i = 0; i < points.size(); ++i) points[i] = {field[i].y, field[i].x};
  return points;
}

void WaveSpectrum::transform() {
  alongRows();
  for (int x = 0; x < N; ++x)
    for (int y = 0; y < x; ++y) std::swap(field[size_t(x * N + y)], field[size_t(y * N + x)]);
  alongRows();
}

// The fast transform of all columns at once: rows are added to one another as a whole.
void WaveSpectrum::alongRows() {
  const size_t side = size_t(N);
  const auto row = [&](size_t number) { return &field[number * side]; };
  for (size_t i = 0; i < side; ++i)
    if (i < mirrored[i]) std::swap_ranges(row(i), row(i + 1), row(mirrored[i]));
  for (size_t half = 1; half < side; half *= 2)
    for (size_t i = 0; i < side; ++i) {
      if (i & half) continue;
      const Number turn = turns[i % half * (side / 2 / half)];
      Number *near = row(i), *far = row(i + half);
      for (size_t column = 0; column < side; ++column) {
        const Number other = product(far[column], turn);
        far[column] = near[column] - other;
        near[column] += other;
      }
    }
}
