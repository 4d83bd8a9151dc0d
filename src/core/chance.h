#pragma once

#include <random>
#include <type_traits>

// A number between two others that nobody can foretell; whole ones may be either of them. On any thread.
template <class Number>
Number chance(Number from, Number to) {
  thread_local std::minstd_rand numbers(std::random_device{}());
  if constexpr (std::is_integral_v<Number>)
    return std::uniform_int_distribution<Number>(from, to)(numbers);
  else
    return std::uniform_real_distribution<Number>(from, to)(numbers);
}
