// The templates behind class.h.
#pragma once

template <class Base>
const Class& baseClass() {
  return Class::of<Base>();
}
template <>
inline const Class& baseClass<void>() {
  static const Class none;
  return none;
}

// --- Reading from a template ---

template <class T, class = void>
struct Read {
  static void into(T& out, const Source& source) {
    if constexpr (Record<T>) {
      source.each([&](const std::string& name, const Source& value) {
        const Member* member = Class::of<T>().find(name);
        if (!member || !member->type) value.fail(str(Class::of<T>().name, " has no field ", name));
        member->type->read(member->field(&out), value);
      });
    } else {
      source.fail("a member of this type can't be given in a template");
    }
  }
};

// Numbers separated by blanks; false when there are more or fewer than `count`, or anything else.
bool readNumbers(const std::string& text, double* out, size_t count);

template <class T>
struct Read<T, std::enable_if_t<std::is_arithmetic_v<T>>> {
  static void into(T& out, const Source& source) {
    const std::string text = source.text();
    double number = 0;
    if constexpr (std::is_same_v<T, bool>) {
      if (text != "true" && text != "false") source.fail("\"" + text + "\" is neither true nor false");
      out = text == "true";
    } else {
      if (!readNumbers(text, &number, 1)) source.fail("\"" + text + "\" is no number");
      out = Value{number}.as<T>();
    }
  }
};

template <class T>
struct Read<T, std::enable_if_t<std::is_enum_v<T>>> {
  static void into(T& out, const Source& source) {
    const std::string text = source.text();
    double number = 0;
    if constexpr (NamedEnum<T>)
      if (auto value = enumValue<T>(text)) return void(out = *value);
    if (!readNumbers(text, &number, 1)) source.fail("\"" + text + "\" is no value of this enum");
    out = T(int(number));
  }
};

template <>
struct Read<std::string> {
  static void into(std::string& out, const Source& source) { out = source.text(); }
};

template <class T>
struct Read<T, std::enable_if_t<std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3>>> {
  static void into(T& out, const Source& source) {
    double n[3] = {};
    if (!readNumbers(source.text(), n, sizeof(T) / sizeof(float)))
      source.fail("\"" + source.text() + "\" is no point");
    if constexpr (std::is_same_v<T, Vec2>)
      out = {float(n[0]), float(n[1])};
    else
      out = {float(n[0]), float(n[1]), float(n[2])};
  }
};

template <>
struct Read<Rect> {
  static void into(Rect& out, const Source& source) {
    double n[4];
    if (!readNumbers(source.text(), n, 4)) source.fail("\"" + source.text() + "\" is no rectangle");
    out = {float(n[0]), float(n[1]), float(n[2]), float(n[3])};
  }
};

template <>
struct Read<Color> {
  static void into(Color& out, const Source& source) {
    if (!Color::parse(source.text(), out)) source.fail("\"" + source.text() + "\" is no colour");
  }
};

template <class T>
struct Read<T, std::enable_if_t<std::is_base_of_v<AnyRef, T>>> {
  static void into(T& out, const Source& source) {
    using To = typename T::TargetType;
    AnyRef found = source.find(source.text(), Class::of<To>());
    out = T(static_cast<To*>(found.get()));
  }
};

// Several values, separated by ";"; records come as one child element each.
template <class T>
struct Read<std::vector<T>> {
  static void into(std::vector<T>& out, const Source& source);
};

// Something packed, by its address; assets.h tells more. The address of assetKind stands for the type.
template <class T>
inline char assetKind = 0;
std::shared_ptr<const void> loadAsset(const void* kind, const std::string& address);
bool isPacked(const std::string& address);  // and if it can't be read, that is logged there

template <class T>
struct Read<std::shared_ptr<const T>> {
  static void into(std::shared_ptr<const T>& out, const Source& source) {
    const std::string address = source.text();
    out = std::static_pointer_cast<const T>(loadAsset(&assetKind<T>, address));
    if (!out && !address.empty() && !isPacked(address)) source.fail("there is no \"" + address + "\"");
  }
};

template <class... A>
struct Read<Signal<A...>> {
  static void into(Signal<A...>& out, const Source& source) {
    out.bound.push_back(source.binding(source.text()));
  }
};

// One piece of a list in an attribute.
class PieceSource : public Source {
 public:
  PieceSource(const Source& whole, std::string piece) : whole(whole), piece(std::move(piece)) {}
  std::string text() const override { return piece; }
  AnyRef find(const std::string& path, const Class& wanted) const override {
    return whole.find(path, wanted);
  }
  Binding binding(const std::string& call) const override { return whole.binding(call); }
  void each(const std::function<void(const std::string&, const Source&)>&) const override {}
  std::string place() const override { return whole.place(); }

 private:
  const Source& whole;
  std::string piece;
};
std::vector<std::string> listPieces(const std::string& text);

template <class T>
void Read<std::vector<T>>::into(std::vector<T>& out, const Source& source) {
  if constexpr (Record<T>) {
    Read<T>::into(out.emplace_back(), source);
  } else {
    out.clear();
    for (const std::string& piece : listPieces(source.text())) {
      T value{};
      Read<T>::into(value, PieceSource(source, piece));
      out.push_back(std::move(value));
    }
  }
}

// --- Copying ---

template <class T>
void copyMember(T& to, const T& from, const Copying& copying) {
  if constexpr (std::is_base_of_v<AnyRef, T>) {
    to = T(static_cast<typename T::TargetType*>(copying(from.AnyRef::get())));
  } else if constexpr (Record<T>) {
    if constexpr (std::is_copy_assignable_v<T>) to = from;
    for (const Member* m : Class::of<T>().fields())
      m->type->copy(m->field(&to), m->field(const_cast<T*>(&from)), copying);
  } else if constexpr (std::is_copy_assignable_v<T>) {
    to = from;
  }
}
template <class T>
void copyMember(std::vector<T>& to, const std::vector<T>& from, const Copying& copying) {
  if constexpr (std::is_copy_constructible_v<T>) {
    to = from;
    if constexpr (std::is_class_v<T>)
      for (size_t i = 0; i < from.size(); ++i) copyMember(to[i], from[i], copying);
  }
}
template <class R, class... A>
void copyMember(std::function<R(A...)>&, const std::function<R(A...)>&, const Copying&) {}
void copyBindings(std::vector<Binding>& to, const std::vector<Binding>& from, const Copying& copying);
template <class... A>
void copyMember(Signal<A...>& to, const Signal<A...>& from, const Copying& copying) {
  copyBindings(to.bound, from.bound, copying);
}

// --- Records as values ---

template <class T>
struct Convert<T, std::enable_if_t<Record<T>>> {
  static Value to(const T& record) {
    auto pairs = std::make_shared<Value::Pairs>();
    for (const Member* m : Class::of<T>().fields())
      pairs->emplace_back(toValue(std::string(m->name)), m->type->get(m->field(const_cast<T*>(&record))));
    return {pairs};
  }
  static T from(const Value& value) {
    if (std::holds_alternative<std::shared_ptr<Look>>(value.held)) return *value.as<const T*>();
    T record{};
    if (auto pairs = std::get_if<std::shared_ptr<Value::Pairs>>(&value.held)) {
      for (const auto& [key, one] : **pairs)
        if (const Member* m = Class::of<T>().find(key.text()); m && m->type)
          m->type->set(m->field(&record), one);
    } else if (!isEmpty(value)) {
      refuse<T>(value);
    }
    return record;
  }
};

// A plain object with members, such as a manager; scripts see the object itself and may only keep what stays.
struct ObjectLook : Look {
  const Class& type;
  void* const object;

  ObjectLook(const Class& type, void* object) : type(type), object(object) {}
  Value get(std::string_view name) override {
    const Member* member = type.find(name);
    return member && member->type ? member->type->get(member->field(object)) : Value{};
  }
  void set(std::string_view name, const Value& value) override {
    if (const Member* member = type.find(name); member && member->type)
      member->type->set(member->field(object), value);
  }
  std::string text() const override { return std::string(type.name); }
};

template <class T>
struct Convert<T*, std::enable_if_t<Record<std::remove_const_t<T>>>> {
  using Plain = std::remove_const_t<T>;
  static Value to(T* object) {
    if (!object) return {};
    return {std::make_shared<ObjectLook>(Class::of<Plain>(), const_cast<Plain*>(object))};
  }
  static T* from(const Value& value) {
    if (value.none()) return nullptr;
    if (auto look = std::get_if<std::shared_ptr<Look>>(&value.held))
      if (auto object = dynamic_cast<ObjectLook*>(look->get()); object && object->type.is(Class::of<Plain>()))
        return static_cast<T*>(object->object);
    refuse<Plain>(value);
  }
};

// One that several hold; a script holds it as well.
template <class T>
struct Convert<std::shared_ptr<T>, std::enable_if_t<Record<std::remove_const_t<T>>>> {
  struct Held : ObjectLook {
    std::shared_ptr<T> shared;
    explicit Held(std::shared_ptr<T> one)
        : ObjectLook(Class::of<std::remove_const_t<T>>(), const_cast<std::remove_const_t<T>*>(one.get())),
          shared(std::move(one)) {}
  };
  static Value to(const std::shared_ptr<T>& object) {
    return object ? Value{std::make_shared<Held>(object)} : Value{};
  }
  static std::shared_ptr<T> from(const Value& value) {
    const auto* look = std::get_if<std::shared_ptr<Look>>(&value.held);
    const auto* held = look ? dynamic_cast<const Held*>(look->get()) : nullptr;
    if (!held && !value.none()) refuse<T>(value);
    return held ? held->shared : nullptr;
  }
};

template <class... A>
struct Convert<Signal<A...>> {
  static Value to(const Signal<A...>&) { return {}; }
  static Signal<A...> from(const Value&) {
    throw std::invalid_argument("a script can't listen here; hotfix() replaces the method that is called");
  }
};

// --- Types ---

template <class T>
constexpr auto pointedClass() -> const Class& (*)() {
  if constexpr (std::is_base_of_v<AnyRef, T>)
    return &Class::of<typename T::TargetType>;
  else
    return nullptr;
}
template <class T>
constexpr auto elementOps() -> const TypeOps& (*)() {
  return nullptr;
}
template <class T>
  requires std::is_base_of_v<AnyRef, typename T::value_type>
constexpr auto elementOps() -> const TypeOps& (*)() {
  return &typeOps<typename T::value_type>;
}
template <class T>
inline constexpr bool isBound = false;
template <class T>
inline constexpr bool isBound<Bound<T>> = true;

template <class T>
const TypeOps& typeOps() {
  static const TypeOps ops{
      pointedClass<T>(),
      isBound<T>,
      [](const void* field) { return toValue(*static_cast<const T*>(field)); },
      [](void* field, const Value& value) {
        if constexpr (std::is_copy_assignable_v<T>)
          *static_cast<T*>(field) = value.as<T>();
        else if constexpr (requires(T& atomic) { atomic.load(); })
          *static_cast<T*>(field) = value.as<typename T::value_type>();
        else
          throw std::invalid_argument("this can't be set");
      },
      [](void* field, const Source& source) { Read<T>::into(*static_cast<T*>(field), source); },
      [](void* to, const void* from, const Copying& copying) {
        copyMember(*static_cast<T*>(to), *static_cast<const T*>(from), copying);
      },
      elementOps<T>()};
  return ops;
}

// --- Methods ---

// Whether a script's value can stand for a parameter of type T; tells overloads apart.
template <class T>
bool fits(const Value& value) {
  const size_t kind = value.held.index();
  if constexpr (std::is_same_v<T, bool>)
    return kind == 1;
  else if constexpr (NamedEnum<T>) {
    auto text = std::get_if<std::string>(&value.held);
    return kind == 2 || (text && enumValue<T>(*text));
  } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
    return kind == 2 || kind == 3;
  else if constexpr (std::is_convertible_v<T, std::string_view>)
    return kind == 4;
  else if constexpr (std::is_base_of_v<AnyRef, T>) {
    if (kind == 0) return true;
    auto ref = std::get_if<AnyRef>(&value.held);
    return ref && (!*ref || dynamic_cast<typename T::TargetType*>(ref->get()));
  } else
    return true;
}

template <class T>
inline constexpr bool isRecordPointer = false;
template <Record T>
inline constexpr bool isRecordPointer<T*> = true;

// How an argument is kept during a call; engine objects are kept by Ref.
template <class A, class T = std::decay_t<A>>
struct Argument {
  T held;
  explicit Argument(const Value& value) : held(value.as<T>()) {
    if constexpr (isRecordPointer<T>)  // whoever takes one looks into it without asking
      if (!held) refuse<std::remove_pointer_t<T>>(value);
  }
  A pass() { return static_cast<A>(held); }
  void out(Values& results) const {
    if constexpr (std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>>)
      results.push_back(toValue(held));
  }
};
template <class A, class T>
  requires std::is_base_of_v<Target, T>
struct Argument<A, T> {
  Ref<T> held;
  explicit Argument(const Value& value) : held(value.as<Ref<T>>()) {}
  A pass() { return *held; }
  void out(Values&) const {}
};
template <class A>
struct Argument<A, std::string_view> {
  std::string held;
  explicit Argument(const Value& value) : held(value.text()) {}
  std::string_view pass() { return held; }
  void out(Values&) const {}
};

template <class R, class... A, class F, size_t... I>
Values callWith(F&& function, const Values& given, std::index_sequence<I...>) {
  std::tuple<Argument<A>...> arguments{Argument<A>(I < given.size() ? given[I] : Value{})...};
  Values results;
  if constexpr (std::is_void_v<R>)
    function(std::get<I>(arguments).pass()...);
  else
    results.push_back(toValue<std::decay_t<R>>(function(std::get<I>(arguments).pass()...)));
  (std::get<I>(arguments).out(results), ...);
  return results;
}

template <class... A>
struct Convert<Delegate<A...>> {
  struct Call {
    Delegate<A...> delegate;
    Values operator()(const Values& given) const {
      return callWith<void, A...>(delegate, given, std::index_sequence_for<A...>());
    }
  };
  static Value to(const Delegate<A...>& delegate) {
    return delegate ? Value{std::make_shared<Value::Function>(Call{delegate})} : Value{};
  }
  static Delegate<A...> from(const Value& value) {
    const auto* function = std::get_if<std::shared_ptr<Value::Function>>(&value.held);
    if (!function && !value.none()) refuse("a function", value);
    if (!function) return {};
    const auto* call = (*function)->template target<Call>();
    return call ? call->delegate : Delegate<A...>(*function);
  }
};

template <class... A>
bool acceptsValues(const Values& given) {
  if (given.size() != sizeof...(A)) return false;
  [[maybe_unused]] size_t i = 0;  // without parameters
  return (fits<std::decay_t<A>>(given[i++]) && ...);
}

template <class R, class... A, class Own>
auto ownBody(Own) -> R (*)(void*, A...) {
  if constexpr (std::is_null_pointer_v<Own>)
    return nullptr;
  else
    return [](void* self, A... a) -> R { return Own{}(self, std::forward<A>(a)...); };
}

template <class, class... A>
using Parameters = void(A...);

template <class F, class R, class T, class... A>
void Class::method(std::string_view name, F pointer, R (*own)(void*, A...)) {
  static_assert(sizeof pointer <= sizeof Member::method);
  Member& m = this->own.emplace_back();
  m.name = name;
  std::memcpy(m.method.data(), &pointer, sizeof pointer);
  m.own = reinterpret_cast<void (*)()>(own);
  m.parameters = sizeof...(A);
  m.isStatic = std::is_void_v<T>;
  if constexpr (std::is_void_v<T>)
    m.signature = &typeid(Parameters<void, A...>);
  else
    m.signature = &typeid(Parameters<void, T*, A...>);
  m.accepts = &acceptsValues<A...>;
  m.call = [](const Member& member, void* self, const Values& given) -> Values {
    F pointer;
    std::memcpy(&pointer, member.method.data(), sizeof pointer);
    return callWith<R, A...>(
        [&](auto&&... a) -> R {
          if constexpr (std::is_void_v<T>)
            return pointer(std::forward<decltype(a)>(a)...);
          else if (member.direct)
            return reinterpret_cast<R (*)(void*, A...)>(member.own)(self, std::forward<decltype(a)>(a)...);
          else
            return (static_cast<T*>(self)->*pointer)(std::forward<decltype(a)>(a)...);
        },
        given, std::index_sequence_for<A...>());
  };
}

template <class V, class T, class Own>
void Class::member(std::string_view name, V T::* field, Own) {
  static_assert(sizeof field == sizeof(std::ptrdiff_t));
  Member& m = own.emplace_back();
  m.name = name.ends_with('_') ? name.substr(0, name.size() - 1) : name;
  m.type = &typeOps<V>();
  std::memcpy(&m.offset, &field, sizeof field);
}
template <class V, class Own>
void Class::member(std::string_view name, V* field, Own) {
  Member& m = own.emplace_back();
  m.name = name;
  m.type = &typeOps<std::remove_const_t<V>>();
  m.fixed = const_cast<std::remove_const_t<V>*>(field);
  m.constant = std::is_const_v<V>;
}
template <class R, class T, class... A, class Own>
void Class::member(std::string_view name, R (T::*pointer)(A...), Own own) {
  method<decltype(pointer), R, T, A...>(name, pointer, ownBody<R, A...>(own));
}
template <class R, class T, class... A, class Own>
void Class::member(std::string_view name, R (T::*pointer)(A...) const, Own own) {
  method<decltype(pointer), R, const T, A...>(name, pointer, ownBody<R, A...>(own));
}
template <class R, class... A, class Own>
void Class::member(std::string_view name, R (*function)(A...), Own) {
  method<decltype(function), R, void, A...>(name, function, ownBody<R, A...>(nullptr));
}

template <class... A>
void Signal<A...>::operator()(A... args) const {
  const auto bindings = bound;  // a handler may change both lists
  const auto added = handlers;
  for (const Binding& one : bindings) guarded([&] { one.call(Values{toValue<std::decay_t<A>>(args)...}); });
  for (const Handler& one : added) guarded([&] { one.call(args...); });
}

// --- Classes ---

template <class T>
unsigned handledCalls();  // in component.h
template <class T>
std::unique_ptr<Component> makeComponent();

template <class T>
const Class& Class::of() {
  static const Class& one = *[] {
    auto* made = new Class;  // classes live as long as the program
    made->path = typeName<T>();
    T::members(*made);
    made->addMore();
    if constexpr (std::is_base_of_v<Component, T>) {
      made->handles = handledCalls<T>();
      if constexpr (std::is_default_constructible_v<T>) made->make = &makeComponent<T>;
    }
    return made;
  }();
  return one;
}
