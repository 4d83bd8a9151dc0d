#include "market/amounts.h"

#include <algorithm>
#include <cstdio>

#include "engine/log.h"

namespace {

// So that 12.34 stays what it is, though no double is exactly that.
int64_t hundredths(double number) {
  return int64_t(std::clamp(number, -1e12, 1e12) * 100 + 1e-6);
}

}  // namespace

std::string plainNumber(double number) {
  char text[32];
  std::snprintf(text, sizeof text, "%.15g", number);
  return text;
}

std::string hundredthsText(double number) {
  const int64_t cut = hundredths(number);
  return str(cut / 100, ".", cut / 10 % 10, cut % 10);
}

std::string usedText(double use, int most) {
  return str(hundredths(use) < 1 ? "0" : hundredthsText(use), "/", most);
}
