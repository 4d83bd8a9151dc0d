#include "core/table.h"

#include <cxxabi.h>

MEMBERS(BaseFormData, void)

MissingRow::MissingRow(const std::type_info& type)
    : std::runtime_error([&] {
        int failed = 0;
        const std::unique_ptr<char, decltype(&free)> name(
            abi::__cxa_demangle(type.name(), nullptr, nullptr, &failed), &free);
        return "a row is missing in " + std::string(failed ? type.name() : name.get());
      }()) {}
