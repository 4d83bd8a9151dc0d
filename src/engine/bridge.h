#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/value.h"

// The phone's own code, as far as the game calls it: static methods by class and name.
class Phone {
 public:
  using Texts = std::vector<std::string>;

  virtual ~Phone() = default;
  // Main thread. Throws when there is no such method.
  virtual Value call(const std::string& className, const std::string& method, const Texts& arguments) = 0;

  static Phone& current();  // the one on the desktop, unless another takes its place
  static void use(std::unique_ptr<Phone> phone);

  // Answers later, from any thread: in the next frame the method of that name is called on the components of
  // the object of that name, with the text.
  static void answer(const std::string& object, const std::string& method, const std::string& text = {});
};
