#include "engine/hotfix.h"

#include <memory>

// Set by the linker around the section that HOTFIX writes its slots into; none when no method is hooked.
extern "C" {
extern HotfixSlot __start_hotfixes[] __attribute__((weak));
extern HotfixSlot __stop_hotfixes[] __attribute__((weak));
}

namespace {

// "void nameEdit::changeName(int)" -> "nameEdit.changeName(int)"
std::string plainName(std::string_view signature) {
  const size_t open = signature.find('(');
  size_t first = signature.rfind(' ', open);
  first = first == signature.npos ? 0 : first + 1;
  std::string name(signature.substr(first, signature.find(')', open) + 1 - first));
  if (name.starts_with('*') || name.starts_with('&')) name.erase(0, 1);
  const size_t scope = name.rfind("::", name.find('('));
  return scope == name.npos ? name : name.replace(scope, 2, ".");
}

}  // namespace

std::vector<HotfixSlot*> HotfixSlot::all() {
  std::vector<HotfixSlot*> slots;
  for (HotfixSlot* slot = __start_hotfixes; slot != __stop_hotfixes; ++slot) slots.push_back(slot);
  return slots;
}

HotfixSlot* HotfixSlot::find(std::string_view method) {
  for (HotfixSlot* slot : all()) {
    const std::string name = plainName(slot->signature);
    if (name == method || std::string_view(name).substr(0, name.find('(')) == method) return slot;
  }
  return nullptr;
}

void HotfixSlot::fill(Value::Function function) {
  clear();
  script = new Value::Function(std::move(function));
}

void HotfixSlot::clear() {
  delete script.exchange(nullptr);
}

Values HotfixSlot::run(const Values& arguments) {
  struct Busy {
    bool& flag;
    explicit Busy(bool& flag) : flag(flag) { flag = true; }
    ~Busy() { flag = false; }
  } mark(busy);
  const Value::Function body = *script.load();  // the script may take itself out
  return body(arguments);
}
