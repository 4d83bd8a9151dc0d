/*
 * Holds the table of element names and answers questions about it: which components, model
 * template and inner child belong to an element, and which classes count as widgets. The table is
 * built on first use and doesn't change afterwards, so the pointers that elementKind gives out
 * stay valid.
 */
#include "engine/templateElements.h"

#include <algorithm>

namespace {

const std::vector<ElementKind>& kinds() {
  static const std::vector<ElementKind> all{
      {"scene", {}, "", "", false},
      {"object", {}, "", "", false},
      {"sprite", {"SpriteRenderer"}, "", "", false},
      {"canvas", {"Canvas"}},
      {"panel", {}},
      {"image", {"Image"}},
      {"text", {"Text"}},
      {"button", {"Image", "Button"}, "Widget/button"},
      {"toggle", {"Toggle"}, "Widget/toggle"},
      {"slider", {"Slider"}, "Widget/slider"},
      {"input", {"InputField"}, "Widget/input"},
      {"dropdown", {"Dropdown"}, "Widget/dropdown"},
      {"scroll", {"ScrollView"}, "Widget/scroll", "view/content"},
      {"list", {"ScrollView"}, "Widget/list", "view/content"},
      {"cells", {"ScrollView"}, "Widget/cells", "view/content"},
      {"bar", {}, "Widget/bar"},
      {"row", {"HorizontalLayout"}},
      {"column", {"VerticalLayout"}},
      {"grid", {"GridLayout"}},
  };
  return all;
}

}  // namespace

const ElementKind* elementKind(std::string_view name) {
  for (const ElementKind& kind : kinds())
    if (kind.name == name) return &kind;
  return nullptr;
}

std::vector<std::string_view> elementNames() {
  std::vector<std::string_view> names;
  for (const ElementKind& kind : kinds()) names.push_back(kind.name);
  return names;
}

SceneObject& contentOf(std::string_view element, SceneObject& object) {
  const ElementKind* kind = elementKind(element);
  SceneObject* content = kind && !kind->inside.empty() ? object.find(kind->inside) : nullptr;
  return content ? *content : object;
}

bool isWidget(const Class& type) {
  // Compares the exact class name with the components in the table. A class found here is passed
  // over by short field and method names and has to be written out, as in "Button.name".
  return std::any_of(kinds().begin(), kinds().end(), [&](const ElementKind& kind) {
    return std::find(kind.components.begin(), kind.components.end(), type.name) != kind.components.end();
  });
}

std::string_view broughtBy(std::string_view attribute) {
  // TemplateFiller asks this only after the object's components, its content and a child of that
  // name have not taken the attribute, so nothing is added where the value already has a home.
  if (attribute == "sprite" || attribute == "color") return "Image";
  if (attribute == "click") return "Button";
  if (attribute == "opacity") return "Group";
  return {};
}
