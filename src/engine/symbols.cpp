#include "engine/symbols.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <elf.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <vector>

#include "engine/log.h"

// Set by the linker: where this program begins, and where its functions end.
extern "C" const char __executable_start, etext;

namespace {

// The functions of this program by address, private ones and the split-off parts that throw included: the
// dynamic linker doesn't know those.
class Symbols {
 public:
  Symbols() : file(mapProgram()) {
    const auto* head = at<Elf64_Ehdr>(0);
    if (!head || std::memcmp(head->e_ident, ELFMAG, SELFMAG) != 0) return;
    for (int i = 0; i < head->e_shnum; ++i)
      if (const auto* section = sectionAt(*head, i); section && section->sh_type == SHT_SYMTAB)
        if (const auto* names = sectionAt(*head, int(section->sh_link))) collect(*section, *names);
    std::ranges::sort(functions, {}, &Function::begin);
  }

  const char* find(size_t offset) const {
    auto next = std::ranges::upper_bound(functions, offset, {}, &Function::begin);
    if (next == functions.begin() || offset >= std::prev(next)->end) return nullptr;
    return std::prev(next)->name;
  }

 private:
  struct Function {
    size_t begin, end;
    const char* name;
  };

  // Read on demand, since it may be large.
  static std::string_view mapProgram() {
    const int program = open("/proc/self/exe", O_RDONLY);
    struct stat info{};
    if (program < 0 || fstat(program, &info) != 0) return {};
    void* bytes = mmap(nullptr, size_t(info.st_size), PROT_READ, MAP_PRIVATE, program, 0);
    close(program);
    if (bytes == MAP_FAILED) return {};
    return {static_cast<const char*>(bytes), size_t(info.st_size)};
  }

  template <class T>
  const T* at(size_t place) const {
    return place + sizeof(T) <= file.size() ? reinterpret_cast<const T*>(file.data() + place) : nullptr;
  }
  const Elf64_Shdr* sectionAt(const Elf64_Ehdr& head, int index) const {
    return at<Elf64_Shdr>(head.e_shoff + size_t(index) * head.e_shentsize);
  }
  void collect(const Elf64_Shdr& section, const Elf64_Shdr& names) {
    for (size_t i = 0; i < section.sh_size / sizeof(Elf64_Sym); ++i) {
      const auto* symbol = at<Elf64_Sym>(section.sh_offset + i * sizeof(Elf64_Sym));
      if (symbol && ELF64_ST_TYPE(symbol->st_info) == STT_FUNC && symbol->st_size > 0)
        functions.push_back({symbol->st_value, symbol->st_value + symbol->st_size,
                             file.data() + names.sh_offset + symbol->st_name});
    }
  }

  const std::string_view file;
  std::vector<Function> functions;
};

std::string readable(const char* name) {
  int failed = 0;
  char* plain = abi::__cxa_demangle(name, nullptr, nullptr, &failed);
  const std::string text = failed ? name : plain;
  std::free(plain);
  return text.substr(0, text.find(" [clone"));
}

}  // namespace

std::string functionAt(void* returned) {
  // The call itself lies before the place it returns to, which may belong to the next function.
  const char* place = static_cast<char*>(returned) - 1;
  if (place >= &__executable_start && place < &etext) {
    static const Symbols& symbols = *new Symbols;
    if (const char* name = symbols.find(size_t(place - &__executable_start))) return readable(name);
  }
  Dl_info info{};  // of a library: the linker takes milliseconds to search a program like this one
  if (!dladdr(place, &info)) return str(returned);
  if (info.dli_sname) return readable(info.dli_sname);
  const std::string_view file = info.dli_fname;
  return str(file.substr(file.rfind('/') + 1), "+", place - static_cast<char*>(info.dli_fbase));
}
