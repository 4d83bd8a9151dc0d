/*
 * Plays systems of particles: each frame ages those in flight, drops the ones whose life is over
 * and sends new ones as the round goes on. A particle keeps its start values and its age; draw
 * works out place, turn, size and colour from them, so movement doesn't depend on the frame rate.
 * play and stop switch the sending, while frame moves the clock and draw hands all particles over
 * as one list of triangles.
 */
#include "engine/particles.h"

#include <algorithm>
#include <numbers>
#include <random>

#include "engine/texture.h"

MEMBERS(Particles, WorldVisual, sprite, delay, duration, loop, playWhenShown, rate, bursts, life, area,
        direction, spread, speed, gravity, size, turn, spin, sizes, colors, leftBehind, play, stop, playing,
        length, playAll, longest)

namespace {

// Four vertices each make 16000, which the 16-bit indices in draw can still number; beyond 16384
// particles they would wrap around.
constexpr int most = 4000;  // of one system

float between(Vec2 range) {
  static std::minstd_rand random;
  return range.x + (range.y - range.x) * float(random() - random.min()) / float(random.max() - random.min());
}

Vec2 towards(float degrees) {
  const float angle = degrees * std::numbers::pi_v<float> / 180;
  return {std::cos(angle), std::sin(angle)};
}

// The value at a part of the life, from values that are spread evenly over it.
template <class T>
T along(const std::vector<T>& values, float part) {
  // No values means a factor of one. With "0; 1; 0" and part 0.75 the place is 1.5, halfway
  // between 1 and 0, which gives 0.5. The limits keep the last value from reaching past the end.
  if (values.empty()) return T{1};
  const float place = part * float(values.size() - 1);
  const size_t before = std::min(size_t(place), values.size() - 1);
  const size_t after = std::min(before + 1, values.size() - 1);
  return lerp(values[before], values[after], place - float(before));
}

// Taking away where the origin lands removes the shift, so a direction is only turned and scaled.
Vec2 turned(const Affine& place, Vec2 way) {
  return place(way) - place({});
}

}  // namespace

// --- Playing ---

void Particles::play() {
  if (sending) return;
  sending = true;
  // Below zero the clock counts the delay: with a delay of 0.5 it starts at -0.5.
  clock = -delay;
  waiting = 0;
}

void Particles::stop() {
  sending = false;
}

void Particles::playAll(SceneObject& object) {
  for (Particles* one : object.inChildren<Particles>()) one->play();
}

float Particles::longest(SceneObject& object) {
  float longest = 0;
  for (const Particles* one : object.inChildren<Particles>()) longest = std::max(longest, one->length());
  return longest;
}

void Particles::shown() {
  if (playWhenShown) play();
}

void Particles::hidden() {
  stop();
  // stop alone would leave these to finish their flight.
  flying.clear();
}

void Particles::frame(float seconds) {
  // Ageing comes before sending, so new particles are first drawn at age 0.
  for (Particle& one : flying) one.age += seconds;
  std::erase_if(flying, [](const Particle& one) { return one.age >= one.life; });
  while (sending && seconds > 0) {
    const bool waits = clock < 0;
    // Cuts the frame where the delay or the round ends. In a loop of 1 second at clock 0.9, a
    // frame of 0.3 sends for 0.1, starts again at 0 and sends for 0.2.
    const float step = std::min(seconds, waits ? -clock : duration - clock);
    // send takes the clock as the beginning of the step, so it must come before the clock moves
    // on.
    if (!waits) send(step);
    clock += step;
    seconds -= step;
    if (waits || clock < duration) continue;
    clock = 0;
    // With a duration of 0 each step would be 0 and a loop would never use up the frame, so such a
    // system sends once and ends.
    sending = loop && duration > 0;
  }
}

// What belongs to the next seconds of the round.
void Particles::send(float seconds) {
  // The end of a step is left out, so a burst where two steps meet is sent once. A round without
  // duration sends its bursts together.
  for (Vec2 burst : bursts)
    if (burst.x >= clock && (burst.x < clock + seconds || duration <= 0)) add(int(burst.y));
  // At a rate of 30 and 60 frames a second each frame brings half a particle, so every second one
  // sends.
  waiting += rate * seconds;
  add(int(waiting));
  waiting -= std::floor(waiting);
}

void Particles::add(int count) {
  // What finds no room is dropped, not sent later.
  count = std::min(count, most - int(flying.size()));
  for (int i = 0; i < count; ++i) flying.push_back(make());
}

Particles::Particle Particles::make() const {
  const Vec2 from{between({-area.x / 2, area.x / 2}), between({-area.y / 2, area.y / 2})};
  const Vec2 way = towards(direction + between({-spread / 2, spread / 2})) * between(speed);
  // The least life keeps age / life in draw from dividing by zero.
  Particle made{from,          way,           gravity,      0, std::max(between(life), 0.01f),
                between(size), between(turn), between(spin)};
  if (!leftBehind) return made;
  // Turned into world units once, at birth, so later moves of the object don't reach it; draw then
  // uses no transform.
  const Affine& place = object().toWorld();
  made.from = place(from);
  made.velocity = turned(place, way);
  made.gravity = turned(place, gravity);
  made.size *= turned(place, {1, 0}).length();
  return made;
}

// --- Drawing ---

void Particles::draw(Painter& painter) {
  if (flying.empty() || !sprite) return;
  static std::vector<Vertex> vertices;  // systems are drawn one after the other
  static std::vector<uint16_t> indices;
  vertices.clear();
  indices.clear();
  const Vec2 texture = sprite->texture->size();
  // From pixels of the texture to parts of it, as Vertex wants.
  const Rect area{sprite->area.x / texture.x, sprite->area.y / texture.y, sprite->area.w / texture.x,
                  sprite->area.h / texture.y};
  const float height = sprite->size.x > 0 ? sprite->size.y / sprite->size.x : 1;
  float largest = 0;
  for (const Particle& one : flying) {
    const float part = one.age / one.life, half = one.size * along(sizes, part) / 2;
    const Color color = along(colors, part);
    // Start, speed and gravity at this age: speed 10 and gravity -4 after 2 seconds give 20 - 8 =
    // 12.
    const Vec2 at = one.from + one.velocity * one.age + one.gravity * (one.age * one.age / 2);
    const Vec2 right = towards(one.turn + one.spin * one.age) * half;
    const Vec2 up = Vec2{-right.y, right.x} * height;
    const auto first = uint16_t(vertices.size());
    vertices.push_back({at - right + up, {area.x, area.y}, color});
    vertices.push_back({at + right + up, {area.right(), area.y}, color});
    vertices.push_back({at + right - up, {area.right(), area.top()}, color});
    vertices.push_back({at - right - up, {area.x, area.top()}, color});
    for (int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(uint16_t(first + corner));
    // The first one tells the painter how fine a picture is needed.
    if (half <= largest) continue;
    largest = half;
    // Whole quads change places, so the indices stay right. For the very first the range is empty,
    // as it would otherwise be swapped with itself.
    std::swap_ranges(vertices.begin(), vertices.begin() + (first ? 4 : 0), vertices.end() - 4);
  }
  painter.triangles(leftBehind ? Affine{} : object().toWorld(), sprite->texture, vertices, indices);
}

// Around all places that a particle can reach.
Rect Particles::bounds() const {
  const float longest = life.y;
  const float largest = sizes.empty() ? 1 : *std::max_element(sizes.begin(), sizes.end());
  // The farthest flight in any direction, with a margin for the picture: speed 2, life 3, gravity
  // 1 and size 1 give 6 + 4.5 + 1 = 11.5.
  const float reach = std::max(std::abs(speed.x), std::abs(speed.y)) * longest +
                      gravity.length() * longest * longest / 2 + std::max(size.x, size.y) * largest;
  const Rect own{-area.x / 2 - reach, -area.y / 2 - reach, area.x + 2 * reach, area.y + 2 * reach};
  if (!leftBehind || flying.empty()) return own;
  // Particles left behind may have begun far from where the object is now. The box around their
  // beginnings and the object is brought into its own units, then widened by `own` on each side.
  Vec2 low = object().toWorld()({}), high = low;
  for (const Particle& one : flying) {
    low = {std::min(low.x, one.from.x), std::min(low.y, one.from.y)};
    high = {std::max(high.x, one.from.x), std::max(high.y, one.from.y)};
  }
  const Rect left = object().toWorld().inverse().bounds({low.x, low.y, high.x - low.x, high.y - low.y});
  return {left.x + own.x, left.y + own.y, left.w + own.w, left.h + own.h};
}
