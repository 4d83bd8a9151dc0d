#pragma once

#include <algorithm>
#include <vector>

#include "engine/class.h"
#include "engine/vec.h"

// Values at points in time, and what lies between them. In files "0 25  0.5 -25": a time in seconds and a
// value, again and again.
template <class T>
struct Keys {
  std::vector<float> times;  // rising
  std::vector<T> values;
  bool even = false;  // at one speed from key to key, instead of slowing down at each

  bool empty() const { return times.empty(); }
  T at(float time) const {
    const size_t next = std::upper_bound(times.begin(), times.end(), time) - times.begin();
    if (next == 0) return values.front();
    if constexpr (!std::is_integral_v<T> && requires(T value) { lerp(value, value, 0.5f); }) {
      if (next < times.size()) {
        const float part = (time - times[next - 1]) / (times[next] - times[next - 1]);
        return lerp(values[next - 1], values[next], even ? part : part * part * (3 - 2 * part));
      }
    }
    return values[next - 1];
  }
};

template <class T>
struct Read<Keys<T>> {
  static void into(Keys<T>& out, const Source& source) {
    std::istringstream words(source.text());
    for (float time; words >> time;) {
      std::string value, more;
      words >> value;
      if (std::is_same_v<T, Vec2> && words >> more) value += " " + more;
      if (!out.empty() && time <= out.times.back()) source.fail("the times of keys must rise");
      T read{};
      Read<T>::into(read, PieceSource(source, value));
      out.times.push_back(time);
      out.values.push_back(std::move(read));
    }
    if (!words.eof()) source.fail("\"" + source.text() + "\" is no list of times and values");
  }
};
