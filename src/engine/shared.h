#pragma once

#include <memory>
#include <stdexcept>

#include "engine/signature.h"

// Thrown when something is used that isn't there.
struct MissingValue : std::runtime_error {
  explicit MissingValue(const std::string& type) : std::runtime_error("there is no " + shortName(type)) {}
};

// What several hold, such as a reply of the server, or none. Using none throws, which ends only the step that
// needs it.
template <class T>
class Shared : public std::shared_ptr<T> {
 public:
  using std::shared_ptr<T>::shared_ptr;
  Shared() = default;
  Shared(std::shared_ptr<T> one) : std::shared_ptr<T>(std::move(one)) {}

  T& operator*() const {
    if (!this->get()) missing();
    return *this->get();
  }
  T* operator->() const { return &**this; }

 private:
  [[noreturn]] static void missing() { throw MissingValue(typeName<T>()); }
};
