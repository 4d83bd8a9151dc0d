#pragma once

#include <string_view>
#include <vector>

#include "engine/object.h"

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

// Where the children of such an element go: the content of a list, else the object itself.
SceneObject& contentOf(std::string_view element, SceneObject& object);
// Whether elements bring this class along; the short forms look for the game's own classes.
bool isWidget(const Class& type);

// The component that an attribute brings along where nothing on the object has it: click="…" makes a button
// of an image. Empty when there is none.
std::string_view broughtBy(std::string_view attribute);
