#pragma once

#include "engine/log.h"

// A stretch of a text in a colour of its own: coloured("#f13920", 12) + "/20".
template <class Color, class... A>
std::string coloured(const Color& color, const A&... parts) {
  return str("<color=", color, ">", parts..., "</color>");
}
