/*
 * Turns cost texts into item counts by splitting at ";" and then at "=". Each reader empties
 * `cost` before it reads, so a row can be initialised again without old items staying behind.
 */
#include "core/cost.h"

#include "core/parse.h"

namespace {

// "1001=2"; what follows a second "=" doesn't count.
bool readPiece(const std::string& piece, ItemCounts& cost) {
  const auto parts = split(piece, '=');
  if (parts.size() < 2) return false;
  const auto item = wholeNumber(parts[0]);
  const auto count = wholeNumber(parts[1]);
  if (!item || !count) return false;
  cost[*item] = *count;
  return true;
}

}  // namespace

void readCostUntilFailure(const BaseFormData::Text& text, ItemCounts& cost) {
  cost.clear();
  // "1001=2;x;2003=5" leaves only item 1001 here, while readCostWithoutFailures() also gets 2003.
  for (const std::string& piece : split(text, ';'))
    if (!readPiece(piece, cost)) return;
}

void readCostWithoutFailures(const BaseFormData::Text& text, ItemCounts& cost) {
  cost.clear();
  for (const std::string& piece : split(text.given(), ';')) readPiece(piece, cost);
}

void readStrictCost(const BaseFormData::Text& text, ItemCounts& cost) {
  cost.clear();
  for (const std::string& piece : split(text.given(), ';')) {
    const auto parts = split(piece, '=');
    // Unlike in readPiece(), "1001=2=9" is skipped, and so is the empty piece after a final ";".
    if (parts.size() != 2) continue;
    const int item = needWholeNumber(parts[0]);
    const int count = needWholeNumber(parts[1]);
    if (!cost.insert({item, count}).second)
      throw std::invalid_argument("item " + std::to_string(item) + " is named twice in " + text);
  }
}
