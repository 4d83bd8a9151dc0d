#include "engine/ease.h"

#include <numbers>

namespace {

// Slow at first. Slow at the end is the same, turned around.
constexpr float (*beginnings[])(float) = {
    [](float t) { return 1 - std::cos(t * std::numbers::pi_v<float> / 2); },
    [](float t) { return t * t; },
    [](float t) { return t * t * t; },
    [](float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); },
    [](float t) { return t * t * (2.70158f * t - 1.70158f); },  // goes back by a tenth first
};

}  // namespace

float eased(Ease ease, float part) {
  if (ease == Ease::Linear) return part;
  const int index = int(ease) - int(Ease::InSine);  // in, out and both, for each of the beginnings
  const auto slow = beginnings[index / 3];
  switch (index % 3) {
    case 0:
      return slow(part);
    case 1:
      return 1 - slow(1 - part);
    default:
      return part < 0.5f ? slow(2 * part) / 2 : 1 - slow(2 - 2 * part) / 2;
  }
}

// --- Curve ---

Curve Curve::smooth(std::vector<Vec2> points) {
  std::vector<Key> keys;
  for (size_t i = 0; i < points.size(); ++i) {
    const Vec2 from = points[i ? i - 1 : 0], to = points[std::min(i + 1, points.size() - 1)];
    const float slope = to.x > from.x ? (to.y - from.y) / (to.x - from.x) : 0;
    keys.push_back({points[i].x, points[i].y, slope, slope});
  }
  return Curve(std::move(keys));
}

float Curve::operator()(float time) const {
  if (keys.empty()) return time;
  const auto next =
      std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  if (next == keys.begin()) return keys.front().value;
  if (next == keys.end()) return keys.back().value;
  const Key &from = next[-1], &to = *next;
  const float width = to.time - from.time, t = (time - from.time) / width;
  const float rest = 1 - t;
  return from.value * rest * rest * (1 + 2 * t) + to.value * t * t * (3 - 2 * t) +
         width * t * rest * (from.after * rest - to.before * t);
}

namespace {

// All numbers of a text; none when something else stands there.
std::optional<std::vector<float>> numbers(const std::string& text) {
  std::istringstream in(text);
  std::vector<float> all;
  for (float number; in >> number;) all.push_back(number);
  return in.eof() ? std::optional(all) : std::nullopt;
}

bool rises(const std::vector<Curve::Key>& keys) {
  for (size_t i = 1; i < keys.size(); ++i)
    if (!(keys[i - 1].time < keys[i].time)) return false;
  return true;
}

std::optional<std::vector<Curve::Key>> separated(const std::string& text) {
  std::vector<Curve::Key> keys;
  for (const std::string& piece : listPieces(text)) {
    const auto given = numbers(piece);
    if (!given || given->size() < 2 || given->size() > 4) return std::nullopt;
    const auto& n = *given;
    const float before = n.size() > 2 ? n[2] : 0;
    keys.push_back({n[0], n[1], before, n.size() > 3 ? n[3] : before});
  }
  return keys;
}

}  // namespace

std::optional<Curve> Curve::parse(const std::string& text) {
  if (text.find(';') != text.npos) {
    auto keys = separated(text);
    return keys && rises(*keys) ? std::optional(Curve(std::move(*keys))) : std::nullopt;
  }
  const auto given = numbers(text);
  if (!given || given->size() % 2) return std::nullopt;
  std::vector<Vec2> points;
  for (size_t i = 0; i < given->size(); i += 2) points.push_back({(*given)[i], (*given)[i + 1]});
  Curve curve = smooth(std::move(points));
  return rises(curve.keys) ? std::optional(std::move(curve)) : std::nullopt;
}

std::string Curve::text() const {
  std::string text;
  for (const Key& key : keys)
    text += str(text.empty() ? "" : "; ", key.time, " ", key.value, " ", key.before, " ", key.after);
  return text;
}

void Read<Curve>::into(Curve& out, const Source& source) {
  const std::string text = source.text();
  auto curve = Curve::parse(text);
  if (!curve) source.fail("\"" + text + "\" is no curve: times that rise, each with a value");
  out = std::move(*curve);
}
