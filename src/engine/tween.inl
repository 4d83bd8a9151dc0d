// The templates behind tween.h.
#pragma once

// From the value that a getter finds to another one.
template <class V, class Get, class Set>
class ValueMotion : public Tween::Motion {
 public:
  ValueMotion(Get get, Set set, V to) : get(std::move(get)), set(std::move(set)), to(to) {}
  void begin() override { from = get(); }
  void show(float part) override {
    if constexpr (requires { V(get() + to * part); })
      if (relative) return set(V(get() + to * (part - std::exchange(shown, part))));
    set(part == 1 ? to : V(lerp(from, to, part)));
  }

 private:
  Get get;
  Set set;
  V from{}, to;
  float shown = 0;
};

template <class T>
  requires std::is_base_of_v<AnyRef, T>
Ref<typename T::TargetType> refTo(const T& ref) {
  return ref;
}
template <class T>
  requires std::is_base_of_v<Target, T>
Ref<T> refTo(const T& target) {
  return const_cast<T*>(&target);
}

template <class T, class Get, class Set, class V>
Tween Tween::value(const T& target, Get get, Set set, V to, float seconds) {
  const auto ref = refTo(target);
  using Found = std::remove_cvref_t<std::invoke_result_t<Get, decltype(*ref)>>;
  auto from = [ref, get] { return Found(std::invoke(get, *ref)); };
  auto change = [ref, set](const Found& value) { std::invoke(set, *ref, value); };
  using Way = ValueMotion<Found, decltype(from), decltype(change)>;
  return Tween(*ref, seconds, std::make_unique<Way>(from, change, Found(to)));
}

template <class T, class V, class C>
Tween Tween::value(const T& target, V C::* field, std::type_identity_t<V> to, float seconds) {
  return value(target, field, [field](auto& owner, const V& value) { owner.*field = value; }, to, seconds);
}

template <class T>
Tween Tween::color(const T& target, Color to, float seconds) {
  using Colored = typename decltype(refTo(target))::TargetType;
  return value(target, &Colored::color, to, seconds);
}

template <class T>
Tween Tween::opacity(const T& target, float to, float seconds) {
  using Seen = typename decltype(refTo(target))::TargetType;
  if constexpr (requires { &Seen::opacity; })
    return value(target, &Seen::opacity, to, seconds);
  else
    return value(
        target, [](const Seen& seen) { return seen.color.a; },
        [](Seen& seen, float alpha) { seen.color.a = alpha; }, to, seconds);
}

template <class T>
Tween Tween::fill(const T& image, float to, float seconds) {
  using Image = typename decltype(refTo(image))::TargetType;
  return value(image, &Image::fillAmount, to, seconds);
}

template <class T>
Tween Tween::scroll(const T& view, Vec2 to, float seconds) {
  using View = typename decltype(refTo(view))::TargetType;
  return value(view, &View::position, &View::setPosition, to, seconds);
}
