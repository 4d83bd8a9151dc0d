#pragma once

#include <array>
#include <cstring>
#include <functional>
#include <vector>

#include "engine/log.h"
#include "engine/ref.h"
#include "engine/value.h"

class Component;
struct Member;

// A method of an object that a template has bound to a signal, with constant arguments.
struct Binding {
  Ref<Component> target;
  const Member* method = nullptr;
  Values constants;
  void call(Values arguments) const;
};

// An object and a method, or a free function; two are equal when both are the same.
// A call after the object has gone does nothing.
template <class... A>
class Delegate {
 public:
  Delegate() = default;
  template <class C, class B>
    requires std::is_base_of_v<B, C>
  Delegate(C* object, void (B::*method)(A...)) : object(object) {
    keep(method);
    if constexpr (std::is_base_of_v<Target, C>) {
      life = std::hash<AnyRef>()(object);
      call = [ref = Ref<C>(object), method](A... args) {
        if (C* live = ref.get()) (live->*method)(args...);
      };
    } else
      call = [object, method](A... args) { (object->*method)(args...); };
  }
  Delegate(void (*function)(A...)) : call(function) { keep(function); }
  // A script's function: equal only to itself.
  explicit Delegate(std::shared_ptr<Value::Function> script)
      : object(script.get()), call([script](A... args) { (*script)(Values{toValue(args)...}); }) {}

  explicit operator bool() const { return bool(call); }
  void operator()(A... args) const { call(args...); }
  bool operator==(const Delegate& other) const {
    return object == other.object && life == other.life && method == other.method;
  }

 private:
  template <class M>
  void keep(M pointer) {
    static_assert(sizeof pointer <= sizeof method);
    std::memcpy(method.data(), &pointer, sizeof pointer);
  }

  const void* object = nullptr;
  size_t life = 0;  // a new object may lie where one that has gone lay
  std::array<std::byte, 16> method{};
  std::function<void(A...)> call;
};

// What a widget tells: bound in the template, or listened to by code.
// Each handler is caught on its own, and handlers may come and go inside a call.
template <class... A>
class Signal {
 public:
  std::vector<Binding> bound;  // by the template; copied with the object

  void add(std::function<void(A...)> handler) { handlers.push_back({{}, std::move(handler)}); }
  void add(Delegate<A...> handler) { handlers.push_back({handler, handler}); }
  void remove(const Delegate<A...>& handler) {
    std::erase_if(handlers, [&](const Handler& h) { return h.name && h.name == handler; });
  }
  // Takes away what code has added; what the template has bound stays.
  void clear() { handlers.clear(); }
  void operator()(A... args) const;  // in class.h

 private:
  struct Handler {
    Delegate<A...> name;  // none for a closure
    std::function<void(A...)> call;
  };
  std::vector<Handler> handlers;
};
