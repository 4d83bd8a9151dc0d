/*
 * Finds classes and their members by name, turns script values into typed objects, calls what
 * templates bind, and splits template text into numbers and lists. Static initialisers made by
 * MEMBERS and KNOWN_AS file functions, not finished classes, in two tables; a lookup calls the
 * filed function to get the class.
 */
#include "engine/class.h"

#include <charconv>

#include "engine/byName.h"
#include "engine/object.h"

namespace {

// Local to the function, so the table exists at the first filing, whichever source file is
// initialised first.
ByName<const Class& (*)()>& classes() {
  static ByName<const Class& (*)()> all;
  return all;
}

}  // namespace

bool Class::add(const std::string& path, const Class& (*of)()) {
  classes().add(path, of);
  return true;
}

static std::multimap<std::string, void (*)(Class&)>& moreMembers() {
  static std::multimap<std::string, void (*)(Class&)> all;
  return all;
}

bool Class::also(const std::string& path, void (*more)(Class&)) {
  moreMembers().emplace(path, more);
  return true;
}

void Class::addMore() {
  // The path must be set by now, and what is filed under it after this call is not added by it.
  const auto [first, last] = moreMembers().equal_range(path);
  for (auto more = first; more != last; ++more) more->second(*this);
}

const Class* Class::named(std::string_view name) {
  const auto* found = classes().find(name);
  return found ? &(*found)() : nullptr;
}

bool Class::isNamespace(std::string_view name) {
  return classes().holds(name);
}

std::vector<const Class*> Class::all() {
  std::vector<const Class*> all;
  for (const auto& [path, of] : classes().all) all.push_back(&of());
  return all;
}

// Derived classes come before their bases. If no method accepts the arguments, the first one of
// that name is returned, so null means that the name is unknown.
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

// Keeps pointers into `own`, so no member may be added after the first call: a growing vector
// would move them.
const std::vector<const Member*>& Class::fields() const {
  if (fieldsKnown_) return fields_;
  if (base) fields_ = base->fields();
  for (const Member& member : own)
    if (member.type && !member.fixed) fields_.push_back(&member);
  fieldsKnown_ = true;
  return fields_;
}

Instance Instance::of(const Value& value) {
  if (const auto* look = std::get_if<std::shared_ptr<Look>>(&value.held)) {
    const auto* plain = dynamic_cast<ObjectLook*>(look->get());
    return plain ? Instance{&plain->type, plain->object} : Instance{};
  }
  const auto* ref = std::get_if<AnyRef>(&value.held);
  if (!ref) return {};
  if (auto* component = dynamic_cast<Component*>(ref->get())) return {&component->type(), component};
  if (auto* object = dynamic_cast<SceneObject*>(ref->get())) return {&Class::of<SceneObject>(), object};
  // A reference to nothing fails both casts and ends here.
  throw MissingObject();
}

void Binding::call(Values arguments) const {
  Component* live = target.get();
  if (!live || !method) return;
  if (!constants.empty()) arguments = constants;
  // Fits the list to the method: two values for a method with no parameters become none, and
  // missing ones are filled with default values.
  arguments.resize(method->parameters);
  method->call(*method, live, arguments);
}

void copyBindings(std::vector<Binding>& to, const std::vector<Binding>& from, const Copying& copying) {
  to = from;
  // Targets that were copied too are exchanged for their copies; others stay shared with the
  // original.
  for (Binding& one : to) one.target = static_cast<Component*>(copying(one.target.get()));
}

// Needs exactly `count` numbers: "1 2 3" fails for 2, though `out` has been written by then.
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
    // "a; b;" gives "a" and "b", while "a;;b" has an empty piece in the middle. The limit keeps
    // substr from throwing when only blanks are left.
    at = std::min(text.find_first_not_of(" \n", at), text.size());
    const size_t end = std::min(text.find(';', at), text.size());
    pieces.push_back(text.substr(at, end - at));
    at = end + 1;
  }
  return pieces;
}
