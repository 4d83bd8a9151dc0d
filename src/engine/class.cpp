#include "engine/class.h"

#include <charconv>
#include <map>

#include "engine/object.h"

namespace {

std::map<std::string_view, const Class& (*)()>& classes() {
  static std::map<std::string_view, const Class& (*)()> all;
  return all;
}

}  // namespace

bool Class::add(std::string_view name, const Class& (*of)()) {
  classes()[name] = of;
  return true;
}

const Class* Class::named(std::string_view name) {
  const auto found = classes().find(name);
  return found == classes().end() ? nullptr : &found->second();
}

std::vector<const Class*> Class::all() {
  std::vector<const Class*> all;
  for (const auto& [name, of] : classes()) all.push_back(&of());
  return all;
}

const Member* Class::find(std::string_view name, const Values* arguments) const {
  const Member* named = nullptr;
  for (const Class* c = this; c; c = c->base)
    for (const Member& member : c->own) {
      if (member.name != name) continue;
      if (!arguments || member.type || member.accepts(*arguments)) return &member;
      if (!named) named = &member;
    }
  return named;
}

const std::vector<const Member*>& Class::fields() const {
  if (fieldsKnown_) return fields_;
  if (base) fields_ = base->fields();
  for (const Member& member : own)
    if (member.type && !member.fixed) fields_.push_back(&member);
  fieldsKnown_ = true;
  return fields_;
}

void Binding::call(Values arguments) const {
  Component* live = target.get();
  if (!live || !method) return;
  if (!constants.empty()) arguments = constants;
  arguments.resize(method->parameters);
  method->call(*method, live, arguments);
}

void copyBindings(std::vector<Binding>& to, const std::vector<Binding>& from, const Copying& copying) {
  to = from;
  for (Binding& one : to) one.target = static_cast<Component*>(copying(one.target.get()));
}

bool readNumbers(const std::string& text, double* out, size_t count) {
  const char* at = text.data();
  const char* end = at + text.size();
  for (size_t i = 0; i < count; ++i) {
    while (at != end && *at == ' ') ++at;
    auto [next, error] = std::from_chars(at, end, out[i]);
    if (error != std::errc()) return false;
    at = next;
  }
  while (at != end && *at == ' ') ++at;
  return at == end;
}

std::vector<std::string> listPieces(const std::string& text) {
  std::vector<std::string> pieces;
  for (size_t at = 0; at < text.size();) {
    at = std::min(text.find_first_not_of(" \n", at), text.size());
    const size_t end = std::min(text.find(';', at), text.size());
    pieces.push_back(text.substr(at, end - at));
    at = end + 1;
  }
  return pieces;
}
