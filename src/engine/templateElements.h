#pragma once

#include <string_view>
#include <vector>

// What an element such as <button> stands for.
struct ElementKind {
  std::string_view name;
  std::vector<std::string_view> components;
  std::string_view model;   // the template that it looks like unless it names another; may be missing
  std::string_view inside;  // the child that takes what stands inside the element
  bool box = true;          // false for objects of the world
};

// None for a name that is no element, such as that of a class.
const ElementKind* elementKind(std::string_view name);
std::vector<std::string_view> elementNames();

// The component that an attribute brings along where nothing on the object has it: click="…" makes a button
// of an image. Empty when there is none.
std::string_view broughtBy(std::string_view attribute);
