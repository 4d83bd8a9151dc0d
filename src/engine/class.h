#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/foreach.h"
#include "engine/signal.h"
#include "engine/value.h"

class Class;
class Component;
struct Member;

// Where a template holds the value of a member: an attribute, or a child element.
class Source {
 public:
  virtual ~Source() = default;
  virtual std::string text() const = 0;
  // The object or component that a path means: "/" the template's root, ".." the parent, else child names.
  virtual AnyRef find(const std::string& path, const Class& wanted) const = 0;
  // "changeName" or "add(1)": on the nearest class, from the object upwards, that has the method.
  virtual Binding binding(const std::string& call) const = 0;
  // Attributes and child elements, for records.
  virtual void each(const std::function<void(const std::string& name, const Source&)>& visit) const = 0;
  virtual std::string place() const = 0;  // file and line
  [[noreturn]] void fail(const std::string& why) const { throw std::runtime_error(place() + ": " + why); }
};

// Which new object stands for which copied one.
struct Copying {
  std::unordered_map<const Target*, Target*> copies;
  Target* operator()(Target* from) const {
    auto found = copies.find(from);
    return found == copies.end() ? from : found->second;
  }
};

template <class T>
concept HasMembers = requires(Class& c) {
  T::members(c);
};
template <class T>
concept Record = HasMembers<T> && !std::is_base_of_v<Target, T>;

// What can be done with the members of one type.
struct TypeOps {
  const Class& (*points)();  // the class of the target, for a Ref; else none
  bool bound;                // must be filled by the template
  Value (*get)(const void* field);
  void (*set)(void* field, const Value& value);
  void (*read)(void* field, const Source& source);
  void (*copy)(void* to, const void* from, const Copying& copying);
  const TypeOps& (*elements)();  // of a list of Refs; else none
};
template <class T>
const TypeOps& typeOps();

// A field or a method that templates and scripts reach by name.
struct Member {
  std::string_view name;
  const TypeOps* type = nullptr;  // none for a method
  std::ptrdiff_t offset = 0;
  void* fixed = nullptr;  // a static field
  std::array<std::byte, 16> method{};
  Values (*call)(const Member&, void* self, const Values& arguments) = nullptr;
  bool (*accepts)(const Values& arguments) = nullptr;
  int parameters = 0;
  bool isStatic = false;  // a method that needs no object

  void* field(void* self) const { return fixed ? fixed : static_cast<char*>(self) + offset; }
};

// Which calls of the engine a class takes; the others cost nothing.
enum Handles : unsigned {
  hCreated = 1,
  hStarted = 2,
  hShown = 4,
  hHidden = 8,
  hDestroyed = 16,
  hFrame = 32,
  hLateFrame = 64,
  hPhysics = 128,
  hDown = 256,
  hUp = 512,
  hClick = 1024,
  hEnter = 2048,
  hExit = 4096,
  hBeginDrag = 8192,
  hDrag = 16384,
  hEndDrag = 32768,
  hScroll = 65536,
  hLocation = 131072,
  hContact = 262144,
  hChildren = 524288,
  // What a class says of itself, with `static constexpr unsigned marks`.
  hVisual = 1 << 20,       // can be seen
  hWorldVisual = 1 << 21,  // in the world, sorted
  hDrawsTree = 1 << 22,    // everything below is drawn with it, in tree order
  hControl = 1 << 23,      // changes the look of the image beside it
  hCells = 1 << 24,        // children whose boxes are out of sight are left out with all that is in them
  hPointer = hDown | hUp | hClick | hEnter | hExit | hBeginDrag | hDrag | hEndDrag | hScroll,
};

// A class by name, with the members it lists.
class Class {
 public:
  std::string_view name;
  const Class* base = nullptr;
  unsigned handles = 0;
  std::unique_ptr<Component> (*make)() = nullptr;  // none for what is no component or is abstract
  std::vector<Member> own;

  static const Class* named(std::string_view name);
  static std::vector<const Class*> all();
  template <class T>
  static const Class& of();

  bool is(const Class& other) const {
    for (const Class* c = this; c; c = c->base)
      if (c == &other) return true;
    return false;
  }
  // The member of that name; of several methods the first that accepts the arguments.
  const Member* find(std::string_view name, const Values* arguments = nullptr) const;
  const std::vector<const Member*>& fields() const;  // of every object, the base's first

  // For MEMBERS.
  template <class V, class T>
  void member(std::string_view name, V T::*field);  // value_, behind value(), is known as "value"
  template <class V>
  void member(std::string_view name, V* field);
  template <class R, class T, class... A>
  void member(std::string_view name, R (T::*method)(A...));
  template <class R, class T, class... A>
  void member(std::string_view name, R (T::*method)(A...) const);
  template <class R, class... A>
  void member(std::string_view name, R (*function)(A...));
  static bool add(std::string_view name, const Class& (*of)());

 private:
  mutable std::vector<const Member*> fields_;
  mutable bool fieldsKnown_ = false;
  template <class F, class R, class T, class... A>
  void method(std::string_view name, F pointer);
};

// Lists what templates and scripts may reach by name, and files the class under its name.
// MEMBERS(nameEdit, Component, nameText, changeName, (open, void(), void(int)))
#define MEMBERS(Type, Base, ...)                                                                       \
  [[maybe_unused]] static const bool MEMBERS_FILED(__COUNTER__) = Class::add(#Type, &Class::of<Type>); \
  void Type::members([[maybe_unused]] Class& c) {                                                      \
    using Self [[maybe_unused]] = Type;                                                                \
    if constexpr (!std::is_void_v<Base>) c.base = &baseClass<Base>();                                  \
    c.name = #Type;                                                                                    \
    FOR_EACH(MEMBERS_ONE, __VA_ARGS__)                                                                 \
  }
#define MEMBERS_FILED(n) MEMBERS_FILED_(n)
#define MEMBERS_FILED_(n) filed_##n
#define MEMBERS_ONE(x) IF_PAREN(x, MEMBERS_OVERLOADS, MEMBERS_PLAIN)
#define MEMBERS_PLAIN(x) c.member(#x, &Self::x);
#define MEMBERS_OVERLOADS(x, ...) FOR_EACH_WITH(MEMBERS_OVERLOAD, x, __VA_ARGS__)
#define MEMBERS_OVERLOAD(x, signature) c.member(#x, Overload<Self, signature>::of(&Self::x));

template <class T, class S>
struct Overload;
template <class T, class R, class... A>
struct Overload<T, R(A...)> {
  static auto of(R (T::*method)(A...)) { return method; }
  static auto of(R (T::*method)(A...) const) { return method; }
  static auto of(R (*function)(A...)) { return function; }
};

#include "engine/class.inl"
