#include "engine/template.h"

#include <algorithm>

#include "engine/assets.h"
#include "engine/layout.h"
#include "engine/templateElements.h"
#include "engine/templateFill.h"
#include "engine/templateSource.h"

using pugi::xml_attribute;
using pugi::xml_node;

namespace {

// Makes all objects and components first and fills them then, so that a path finds what stands further below.
class Reader {
 public:
  Reader(const std::string& name, std::string_view text, std::vector<std::string>& problems)
      : file(name, text), problems(problems) {}

  std::unique_ptr<SceneObject> run(xml_node top) {
    auto root = make(top, nullptr);
    file.root = root.get();
    TemplateFiller filler(file, problems);
    for (const TemplatePart& part : parts) filler.fill(part);
    for (const TemplatePart& part : parts) filler.checkBound(part), filler.checkFigure(part);
    return root;
  }

 private:
  std::unique_ptr<SceneObject> make(xml_node node, const SceneObject* parent) {
    const ElementKind* kind = elementKind(node.name());
    auto object = fromTemplate(node, kind);
    const bool fresh = !object;
    if (fresh) object = SceneObject::make("");
    if (kind ? kind->box : parent && parent->box()) object->needBox();
    if (fresh && parent) object->setLayer(parent->layer());
    object->name = nameOf(node);
    furnish(node, *object, bool(node.attribute("template")));
    return object;
  }

  // Its own, that of the field which it fills, or the element's.
  static std::string nameOf(xml_node node) {
    if (xml_attribute name = node.attribute("name")) return name.value();
    const std::string field = listPieces(node.attribute("field").value() + std::string(";"))[0];
    return field.empty() ? node.name() : field.substr(field.rfind('.') + 1);
  }

  std::unique_ptr<SceneObject> fromTemplate(xml_node node, const ElementKind* kind) {
    const std::string written = node.attribute("template").value();
    if (written.empty()) return kind ? copyOfTemplate(std::string(kind->model)) : nullptr;
    auto object = copyOfTemplate(written);
    if (!object) problem(node, "template", "there is no template " + templateAddress(written));
    return object;
  }

  // Adds the components and the children that stand in the element.
  void furnish(xml_node node, SceneObject& object, bool changesOther) {
    const ElementKind* kind = elementKind(node.name());
    if (xml_attribute layer = node.attribute("layer")) object.setLayer(layer.value(), true);
    if (kind)
      for (std::string_view widget : kind->components) need(node, object, widget);
    for (const std::string& script : listPieces(node.attribute("script").value())) need(node, object, script);
    parts.push_back({node, &object, nullptr, changesOther});

    std::vector<const Component*> taken;
    for (xml_node inner : node.children()) {
      if (inner.type() != pugi::node_element) continue;
      if (!elementKind(inner.name())) {
        if (Component* component = need(inner, object, inner.name(), taken))
          parts.push_back({inner, &object, component});
      } else {
        makeChild(inner, object, contentOf(node.name(), object));
      }
    }
  }

  // What the template has brought along is changed where the name says so; everything else is new.
  void makeChild(xml_node node, SceneObject& holder, SceneObject& inside) {
    const std::string name = node.attribute("name").value();
    SceneObject* known = name.empty() || node.attribute("template") ? nullptr : holder.find(name);
    if (known && !madeHere(*known)) return furnish(node, *known, true);
    inside.adopt(make(node, &inside));
  }

  bool madeHere(const SceneObject& object) const {
    return std::any_of(parts.begin(), parts.end(),
                       [&](const TemplatePart& part) { return part.object == &object; });
  }

  // The component of that class, made when there is none, or when all are taken.
  Component* need(xml_node node, SceneObject& object, std::string_view type,
                  std::vector<const Component*>& taken) {
    const Class* wanted = Class::named(type);
    if (!wanted || !wanted->make) return unknownClass(node, type), nullptr;
    for (const auto& component : object.components())
      if (&component->type() == wanted &&
          std::find(taken.begin(), taken.end(), component.get()) == taken.end())
        return taken.push_back(component.get()), component.get();
    taken.push_back(object.addComponent(type));
    return const_cast<Component*>(taken.back());
  }
  void need(xml_node node, SceneObject& object, std::string_view type) {
    std::vector<const Component*> taken;
    need(node, object, type, taken);
  }

  void unknownClass(xml_node node, std::string_view type) {
    std::vector<std::string_view> names = elementNames();
    for (const Class* known : Class::all())
      if (known->make) names.push_back(known->name);
    problem(node, type == node.name() ? "" : "script",
            str("there is no element and no component named ", type, suggest(type, names)));
  }

  void problem(xml_node node, const char* attribute, const std::string& why) {
    problems.push_back(file.at(node, attribute) + ": " + why);
  }

  TemplateFile file;
  std::vector<std::string>& problems;
  std::vector<TemplatePart> parts;
};

}  // namespace

std::unique_ptr<SceneObject> readTemplate(const std::string& file, std::string_view xml,
                                          std::vector<std::string>& problems) {
  pugi::xml_document document;
  const auto result = document.load_buffer(xml.data(), xml.size());
  if (!result) {
    problems.push_back(TemplateFile(file, xml).at(size_t(result.offset)) + ": " + result.description());
    return nullptr;
  }
  const Layouts::Pause pause;
  return Reader(file, xml, problems).run(document.document_element());
}
