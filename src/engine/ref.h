#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <vector>

// Thrown when an object is followed that has gone or was never there, such as a part that a damaged template
// lacks.
struct MissingObject : std::runtime_error {
  MissingObject() : std::runtime_error("the object isn't there") {}
};

// What a Ref can point to: scene objects and components.
class Target {
 public:
  Target(const Target&) = delete;
  Target& operator=(const Target&) = delete;
  virtual ~Target() { expire(); }

 protected:
  Target();
  // From here on every Ref to this reads as none.
  void expire();

 private:
  friend class AnyRef;
  // By slot: the life that is in it now. Never freed, since statics may hold objects until the end.
  inline static std::vector<uint32_t>& lives = *new std::vector<uint32_t>{0};

  uint32_t slot = 0;
  uint32_t life = 0;
};

// What every Ref holds, whatever it points to.
class AnyRef {
 public:
  AnyRef() = default;
  AnyRef(Target* target) : target(target) {
    if (target) slot = target->slot, life = target->life;
  }
  Target* get() const { return slot && Target::lives[slot] == life ? target : nullptr; }
  explicit operator bool() const { return get() != nullptr; }
  friend bool operator==(const AnyRef& a, const AnyRef& b) { return a.get() == b.get(); }

 private:
  friend struct std::hash<AnyRef>;

  Target* target = nullptr;
  uint32_t slot = 0;
  uint32_t life = 0;
};

template <>
struct std::hash<AnyRef> {
  size_t operator()(const AnyRef& ref) const { return size_t(uint64_t(ref.slot) << 32 | ref.life); }
};

// What a search gives: a pointer that may be none, and throws when that is followed.
template <class T>
class Found {
 public:
  explicit Found(T* target) : target(target) {}
  Found(std::nullptr_t) : target(nullptr) {}  // for `there ? there->get<T>() : nullptr`
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Found(const Found<U>& other) : target(other) {}
  T* get() const { return target; }
  operator T*() const { return target; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (target) return *target;
    throw MissingObject();
  }

 private:
  T* target;
};

// A plain value that reads as none once its target has been destroyed.
// It may be copied on any thread, and followed on the main thread only.
template <class T>
class Ref : public AnyRef {
 public:
  using TargetType = T;

  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : AnyRef(target) {}
  Ref(T& target) : AnyRef(&target) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : AnyRef(other) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Found<U>& found) : AnyRef(static_cast<T*>(found)) {}

  T* get() const { return static_cast<T*>(AnyRef::get()); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* found = get()) return *found;
    throw MissingObject();
  }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
  friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
};

// A Ref that the template must fill; packing refuses a template that leaves it empty.
template <class T>
class Bound : public Ref<T> {
 public:
  using Ref<T>::Ref;
  Bound() = default;
  Bound(const Ref<T>& other) : Ref<T>(other) {}
};

template <class T>
struct std::hash<Ref<T>> : std::hash<AnyRef> {};
