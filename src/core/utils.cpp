#include "core/utils.h"

#include "engine/hotfix.h"

std::string utils::getSizeDes(int64_t size) {
  HOTFIX_VALUE(size);
  if (size < 1) return "";
  if (size < 1024) return str(size, "B");
  int64_t rest = 0;
  size_t unit = 0;
  for (; size >= 1024; ++unit) {
    rest = size % 1024;
    size /= 1024;
  }
  const int hundredths = int(rest * 100 / 1024);
  return str(size, ".", hundredths / 10, hundredths % 10, std::string_view("BKMGTPE").substr(unit, 1));
}
