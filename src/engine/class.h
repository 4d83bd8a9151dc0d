#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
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
concept HasMembers = requires(Class& c) { T::members(c); };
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
  bool constant = false;
  std::array<std::byte, 16> method{};
  void (*own)() = nullptr;                    // the body that this very class gives the method
  bool direct = false;                        // calls that one, whatever overrides it
  const std::type_info* signature = nullptr;  // of the object and all parameters
  std::string_view function;                  // what KNOWN_AS gives another name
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
  std::string_view name;  // as in MEMBERS
  std::string path;       // with all namespaces, "Tarn.UserData"
  const Class* base = nullptr;
  unsigned handles = 0;
  std::unique_ptr<Component> (*make)() = nullptr;  // none for what is no component or is abstract
  std::vector<Member> own;

  static const Class* named(std::string_view name);  // see ByName
  static bool isNamespace(std::string_view name);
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

  // For MEMBERS. `own` calls the class' own body of a method.
  template <class V, class T, class Own = std::nullptr_t>
  void member(std::string_view name, V T::* field, Own = {});  // value_, behind value(), is known as "value"
  template <class V, class Own = std::nullptr_t>
  void member(std::string_view name, V* field, Own = {});
  template <class R, class T, class... A, class Own = std::nullptr_t>
  void member(std::string_view name, R (T::*method)(A...), Own own = {});
  template <class R, class T, class... A, class Own = std::nullptr_t>
  void member(std::string_view name, R (T::*method)(A...) const, Own own = {});
  template <class R, class... A, class Own = std::nullptr_t>
  void member(std::string_view name, R (*function)(A...), Own = {});
  template <class T>
  void type(std::string_view name) {
    if constexpr (NamedEnum<T>)
      EnumNames::file<T>(str(path, ".", name));
    else
      add(str(path, ".", name), &of<T>);
  }
  template <class T>
  static bool add() {
    return add(typeName<T>(), &of<T>);
  }
  template <class T>
  static bool also(void (*more)(Class&)) {
    return also(typeName<T>(), more);
  }

 private:
  mutable std::vector<const Member*> fields_;
  mutable bool fieldsKnown_ = false;
  template <class F, class R, class T, class... A>
  void method(std::string_view name, F pointer, R (*own)(void*, A...));
  static bool add(const std::string& path, const Class& (*of)());
  static bool also(const std::string& path, void (*more)(Class&));
  void addMore();
};

// An object as a script hands it over. None for what is no object of ours; throws for one that has gone.
struct Instance {
  const Class* type = nullptr;
  void* object = nullptr;

  static Instance of(const Value& value);
};

// Lists what templates and scripts may reach by name, and files the class under its name.
// MEMBERS(nameEdit, Component, nameText, changeName, (open, void(), void(int)), (State))
// A method with overloads names its signatures; what stands in parentheses alone is an enum or a class.
#define MEMBERS(Type, Base, ...)                                                      \
  [[maybe_unused]] static const bool MEMBERS_FILED(__COUNTER__) = Class::add<Type>(); \
  void Type::members([[maybe_unused]] Class& c) {                                     \
    using Self [[maybe_unused]] = Type;                                               \
    if constexpr (!std::is_void_v<Base>) c.base = &baseClass<Base>();                 \
    c.name = #Type;                                                                   \
    FOR_EACH(MEMBERS_ONE, __VA_ARGS__)                                                \
  }
#define MEMBERS_FILED(n) MEMBERS_FILED_(n)
#define MEMBERS_FILED_(n) filed_##n
#define MEMBERS_ONE(x) IF_PAREN(x, MEMBERS_OVERLOADS, MEMBERS_PLAIN)
#define MEMBERS_PLAIN(x) c.member(#x, &Self::x, MEMBERS_OWN(x));
#define MEMBERS_OVERLOADS(x, ...) MEMBERS_PICK(__VA_OPT__(MEMBERS_SIGNED, ) MEMBERS_TYPE, )(x, __VA_ARGS__)
#define MEMBERS_PICK(first, ...) first
#define MEMBERS_TYPE(x, ...) c.type<Self::x>(#x);
#define MEMBERS_SIGNED(x, ...) FOR_EACH_WITH(MEMBERS_OVERLOAD, x, __VA_ARGS__)
#define MEMBERS_OVERLOAD(x, signature) c.member(#x, Overload<Self, signature>::of(&Self::x), MEMBERS_OWN(x));
#define MEMBERS_OWN(x)                                                        \
  [](void* self, auto&&... a) -> decltype(auto) {                             \
    return static_cast<Self*>(self)->Self::x(static_cast<decltype(a)>(a)...); \
  }

// Stands beside a function that does the work of a class' method, and says under which name scripts find it
// there: KNOWN_AS(HeroWorking, requestEnterBuilding, enterBuilding)
#define KNOWN_AS(Type, name, does)                                                                 \
  [[maybe_unused]] static const bool MEMBERS_FILED(__COUNTER__) = Class::also<Type>([](Class& c) { \
    c.member(#name, &does);                                                                        \
    c.own.back().function = #does;                                                                 \
  });

template <class T, class S>
struct Overload;
template <class T, class R, class... A>
struct Overload<T, R(A...)> {
  static auto of(R (T::*method)(A...)) { return method; }
  static auto of(R (T::*method)(A...) const) { return method; }
  static auto of(R (*function)(A...)) { return function; }
};

#include "engine/class.inl"
