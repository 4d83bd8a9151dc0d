/*
 * Splits a text of names into exactly three, so that callers can index without checking.
 */
#include "core/table.h"

#include "core/parse.h"

MEMBERS(BaseFormData, void)

std::vector<BaseFormData::Text> BaseFormData::threeNames(const Text& names) {
  std::vector<Text> three(3);
  if (names.absent()) return three;
  // A present but empty text gives one empty name and two absent ones.
  const auto pieces = split(names, ';');
  std::copy_n(pieces.begin(), std::min<size_t>(pieces.size(), 3), three.begin());
  return three;
}
