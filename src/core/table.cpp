#include "core/table.h"

#include <cxxabi.h>

#include "core/parse.h"

MEMBERS(BaseFormData, void)

MissingRow::MissingRow(const std::type_info& type)
    : std::runtime_error([&] {
        int failed = 0;
        const std::unique_ptr<char, decltype(&free)> name(
            abi::__cxa_demangle(type.name(), nullptr, nullptr, &failed), &free);
        return "a row is missing in " + std::string(failed ? type.name() : name.get());
      }()) {}

std::vector<BaseFormData::Text> BaseFormData::threeNames(const Text& names) {
  std::vector<Text> three(3);
  if (names.absent()) return three;
  const auto pieces = split(names, ';');
  std::copy_n(pieces.begin(), std::min<size_t>(pieces.size(), 3), three.begin());
  return three;
}
