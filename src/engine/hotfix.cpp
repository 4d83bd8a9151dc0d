#include "engine/hotfix.h"

#include <unordered_map>

#include "engine/signature.h"

// Set by the linker around the section that HOTFIX writes its slots into; none when no method is hooked.
extern "C" {
extern HotfixSlot __start_hotfixes[] __attribute__((weak));
extern HotfixSlot __stop_hotfixes[] __attribute__((weak));
}

namespace {

// The forms of each method by its name.
using Forms = std::vector<std::pair<Signature, HotfixSlot*>>;

const std::unordered_map<std::string, Forms>& methods() {
  static const auto all = [] {
    std::unordered_map<std::string, Forms> made;
    for (HotfixSlot* slot : HotfixSlot::all()) {
      Signature signature(slot->signature);
      made[signature.name].emplace_back(signature, slot);
    }
    return made;
  }();
  return all;
}

std::vector<Hotfix::Table>& tables() {
  static std::vector<Hotfix::Table> all;
  return all;
}

}  // namespace

std::vector<HotfixSlot*> HotfixSlot::all() {
  std::vector<HotfixSlot*> slots;
  for (HotfixSlot* slot = __start_hotfixes; slot != __stop_hotfixes; ++slot) slots.push_back(slot);
  return slots;
}

HotfixSlot* HotfixSlot::find(std::string_view method) {
  const size_t open = std::min(method.find('('), method.size());
  const auto found = methods().find(std::string(method.substr(0, open)));
  if (found == methods().end()) return nullptr;
  const Forms& forms = found->second;
  if (open < method.size()) {
    const std::string wanted =
        Signature::plainParameters(method.substr(open + 1, method.rfind(')') - open - 1));
    for (const auto& [signature, slot] : forms)
      if (signature.parameters == wanted) return slot;
    return nullptr;
  }
  if (forms.size() == 1) return forms[0].second;
  std::string problem = "say which one:";
  for (const auto& [signature, slot] : forms) problem += " " + signature.text();
  throw std::invalid_argument(problem);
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

std::vector<std::string> Hotfix::names() {
  std::vector<std::string> names;
  for (const HotfixSlot* slot : HotfixSlot::all()) names.push_back(Signature(slot->signature).text());
  for (const Table& table : tables()) {
    const auto more = table.names();
    names.insert(names.end(), more.begin(), more.end());
  }
  return names;
}

bool Hotfix::fill(std::string_view name, Value::Function script) {
  if (HotfixSlot* slot = HotfixSlot::find(name)) {
    if (script)
      slot->fill(std::move(script));
    else
      slot->clear();
    return true;
  }
  for (const Table& table : tables())
    if (table.fill(name, script)) return true;
  return false;
}

bool Hotfix::add(Table table) {
  tables().push_back(table);
  return true;
}
