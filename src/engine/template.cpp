#include "engine/template.h"

#include <algorithm>

#include "engine/assets.h"
#include "engine/templateBox.h"
#include "engine/templateElements.h"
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
    for (const Part& part : parts) part.component ? fillComponent(part) : fillObject(part);
    for (const Part& part : parts)
      if (!part.component) checkBound(part);
    return root;
  }

 private:
  // An element and what has been made of it: an object, or a component on it.
  struct Part {
    xml_node node;
    SceneObject* object;
    Component* component = nullptr;
  };

  // --- Making ---

  std::unique_ptr<SceneObject> make(xml_node node, const SceneObject* parent) {
    const ElementKind* kind = elementKind(node.name());
    auto object = fromTemplate(node, kind);
    const bool fresh = !object;
    if (fresh) object = SceneObject::make("");
    if (kind ? kind->box : parent && parent->box()) object->needBox();
    if (fresh && parent) object->setLayer(parent->layer());
    object->name = nameOf(node);
    furnish(node, *object);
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
    if (written.empty()) {
      const std::string model = kind ? templateAddress(std::string(kind->model)) : "";
      if (model.empty() || !Assets::exists(model)) return nullptr;
      return copyOutside(*Assets::prefab(model));
    }
    const std::string address = templateAddress(written);
    if (const SceneObject* model = Assets::exists(address) ? Assets::prefab(address) : nullptr)
      return copyOutside(*model);
    problem(node, "template", "there is no template " + address);
    return nullptr;
  }

  // Adds the components and the children that stand in the element.
  void furnish(xml_node node, SceneObject& object) {
    const ElementKind* kind = elementKind(node.name());
    if (xml_attribute layer = node.attribute("layer")) object.setLayer(layer.value(), true);
    if (kind)
      for (std::string_view widget : kind->components) need(node, object, widget);
    for (const std::string& script : listPieces(node.attribute("script").value())) need(node, object, script);
    parts.push_back({node, &object});

    std::vector<const Component*> taken;
    for (xml_node inner : node.children()) {
      if (inner.type() != pugi::node_element) continue;
      if (!elementKind(inner.name())) {
        if (Component* component = need(inner, object, inner.name(), taken))
          parts.push_back({inner, &object, component});
      } else {
        makeChild(inner, object, insideOf(node, object));
      }
    }
  }

  // What the template has brought along is changed where the name says so; everything else is new.
  void makeChild(xml_node node, SceneObject& holder, SceneObject& inside) {
    const std::string name = node.attribute("name").value();
    SceneObject* known = name.empty() || node.attribute("template") ? nullptr : holder.find(name);
    if (known && !madeHere(*known)) return furnish(node, *known);
    inside.adopt(make(node, &inside));
  }

  // Where the children of an element go: the content of a list, else the object itself.
  static SceneObject& insideOf(xml_node node, SceneObject& object) {
    const ElementKind* kind = elementKind(node.name());
    SceneObject* inside = kind && !kind->inside.empty() ? object.find(kind->inside) : nullptr;
    return inside ? *inside : object;
  }

  bool madeHere(const SceneObject& object) const {
    return std::any_of(parts.begin(), parts.end(), [&](const Part& part) { return part.object == &object; });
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

  // --- Filling ---

  void fillObject(const Part& part) {
    SceneObject& object = *part.object;
    const bool sizesText = writesFontSize(part);
    trying(part.node, "", [&] { readPlace(object, part.node, !sizesText); });
    for (xml_attribute attribute : part.node.attributes()) {
      const std::string_view name = attribute.name();
      if (isPlaceName(name) || isRead(name)) continue;
      trying(part.node, attribute.name(), [&] {
        if (name == "tag")
          object.setTag(attribute.value());
        else if (name == "field")
          fillFields(part, attribute);
        else if (name == "active")
          object.setActive(attribute.as_bool());
        else
          setMember(part, attribute);
      });
    }
    if (sizesText)
      trying(part.node, "size", [&] { readInto(part, object, part.node.attribute("size"), "fontSize"); });
    takeNaturalSize(part);
  }

  // Attributes that have had their effect when the object was made.
  static bool isRead(std::string_view name) {
    return name == "name" || name == "script" || name == "template" || name == "layer" || name == "uses";
  }

  void fillComponent(const Part& part) {
    const TemplateSource source(file, *part.object, part.component, part.node);
    source.each([&](const std::string& name, const Source& value) {
      trying(part.node, name.c_str(), [&] {
        if (name == "enabled") return part.component->setEnabled(value.text() != "false");
        const Class& type = part.component->type();
        const Member* member = fieldOf(type, name);
        if (!member) value.fail(str(type.name, " has no member ", name, suggest(name, memberNames(type))));
        member->type->read(member->field(part.component), value);
      });
    });
  }

  // The size of a text is one number, that of its box two.
  static bool writesFontSize(const Part& part) {
    double one = 0;
    return readNumbers(part.node.attribute("size").value(), &one, 1) && part.object->getComponent("Text");
  }

  // An attribute that belongs to one of the object's components, or to the text in a child of that name.
  void setMember(const Part& part, xml_attribute attribute) {
    const std::string_view name = attribute.name();
    if (readInto(part, *part.object, attribute, name)) return;
    if (readInto(part, insideOf(part.node, *part.object), attribute, name)) return;
    if (SceneObject* child = part.object->findDeep(name); child && setText(part, *child, attribute)) return;
    if (name == "text") return void(setText(part, *part.object, attribute) || addCaption(part, attribute));
    if (const std::string_view brought = broughtBy(name); !brought.empty()) {
      need(part.node, *part.object, brought);
      if (readInto(part, *part.object, attribute, name)) return;
    }
    std::vector<std::string_view> names{"name", "x", "y", "size", "anchor", "script", "field", "template"};
    for (const auto& component : part.object->components())
      for (std::string_view member : memberNames(component->type())) names.push_back(member);
    problem(part.node, attribute.name(),
            str("nothing here has ", name, suggest(name, names), " (", listParts(*part.object), ")"));
  }

  bool readInto(const Part& part, SceneObject& object, xml_attribute attribute, std::string_view name) {
    for (const auto& component : object.components()) {
      const Member* member = fieldOf(component->type(), name);
      if (!member) continue;
      const TemplateSource source(file, *part.object, component.get(), part.node, attribute);
      member->type->read(member->field(component.get()), source);
      return true;
    }
    return false;
  }

  // A value behind a getter is listed with a stroke behind its name.
  static const Member* fieldOf(const Class& type, std::string_view name) {
    for (const std::string& listed : {std::string(name), str(name, "_")})
      if (const Member* member = type.find(listed); member && member->type) return member;
    return nullptr;
  }

  // In the first text from the object downwards.
  bool setText(const Part& part, SceneObject& object, xml_attribute attribute) {
    const auto texts =
        object.getComponent("Text") ? std::vector{object.getComponent("Text")} : textsBelow(object);
    return !texts.empty() && readInto(part, texts[0]->object(), attribute, "text");
  }
  static std::vector<Component*> textsBelow(const SceneObject& object) {
    std::vector<Component*> texts;
    for (int i = 0; i < object.childCount() && texts.empty(); ++i) {
      Component* text = object.child(i).getComponent("Text");
      texts = text ? std::vector{text} : textsBelow(object.child(i));
    }
    return texts;
  }

  bool addCaption(const Part& part, xml_attribute attribute) {
    const std::string model = templateAddress("Widget/caption");
    auto made = Assets::exists(model) ? copyOutside(*Assets::prefab(model)) : SceneObject::make("");
    made->name = "text";
    need(part.node, *made, "Text");
    return readInto(part, part.object->adopt(std::move(made)), attribute, "text");
  }

  // A picture without a size takes its own; one that can be stretched keeps what the template says.
  static void takeNaturalSize(const Part& part) {
    const Box* box = part.object->box();
    if (!box || !part.node.attribute("sprite") || part.node.attribute("size") ||
        box->anchorMin != box->anchorMax)
      return;
    for (const auto& component : part.object->components())
      if (const Member* member = component->type().find("sprite");
          member && member->type == &typeOps<Sprite>()) {
        const Sprite& sprite = *static_cast<Sprite*>(member->field(component.get()));
        const bool stretches = sprite && sprite->left + sprite->right + sprite->top + sprite->bottom > 0;
        if (sprite && (!stretches || box->size == Vec2{})) part.object->setSize(sprite->size);
        return;
      }
  }

  // --- field="…" ---

  void fillFields(const Part& part, xml_attribute attribute) {
    for (const std::string& written : listPieces(attribute.value())) {
      const size_t dot = written.rfind('.');
      const std::string type = dot == written.npos ? "" : written.substr(0, dot);
      const std::string name = written.substr(dot == written.npos ? 0 : dot + 1);
      SceneObject* at = part.object->parent();
      while (at && !fillField(part, *at, type, name)) at = at->parent();
      if (!at && !fillField(part, *part.object, type, name)) noField(part, written);
    }
  }

  bool fillField(const Part& part, SceneObject& holder, const std::string& type, const std::string& name) {
    Component* owner = nullptr;
    const Member* field = nullptr;
    for (const auto& component : holder.components()) {
      if (!type.empty() && component->type().name != type) continue;
      const Member* member = component->type().find(name);
      if (!member || !member->type || !(member->type->points || member->type->elements)) continue;
      if (owner)
        throw std::invalid_argument(str("both ", owner->type().name, " and ", component->type().name,
                                        " have ", name, "; write ", component->type().name, ".", name));
      owner = component.get(), field = member;
    }
    if (!owner) return false;
    const TypeOps& ref = field->type->elements ? field->type->elements() : *field->type;
    Target* target = partOf(*part.object, ref.points());
    if (!target) target = partBelow(*part.object, ref.points());
    if (!target)
      throw std::invalid_argument(str(owner->type().name, ".", name, " must be a ", ref.points().name,
                                      ", but ", listParts(*part.object)));
    put(*field, field->field(owner), {AnyRef(target)});
    return true;
  }

  // The text of a button is in a child.
  static Target* partBelow(const SceneObject& object, const Class& wanted) {
    for (int i = 0; i < object.childCount(); ++i) {
      if (Target* part = partOf(object.child(i), wanted)) return part;
      if (Target* part = partBelow(object.child(i), wanted)) return part;
    }
    return nullptr;
  }

  static void put(const Member& field, void* place, Value value) {
    if (!field.type->elements) return field.type->set(place, value);
    const Value list = field.type->get(place);
    std::get<std::shared_ptr<Values>>(list.held)->push_back(std::move(value));
    field.type->set(place, list);
  }

  void noField(const Part& part, const std::string& written) {
    std::vector<std::string_view> names;
    for (const SceneObject* at = part.object; at; at = at->parent())
      for (const auto& component : at->components())
        for (const Class* c = &component->type(); c; c = c->base)
          for (const Member& member : c->own)
            if (member.type && (member.type->points || member.type->elements)) names.push_back(member.name);
    throw std::invalid_argument(str("no class around has a field ", written, " for an object",
                                    suggest(written.substr(written.rfind('.') + 1), names)));
  }

  void checkBound(const Part& part) {
    for (const auto& component : part.object->components())
      for (const Member* member : component->type().fields())
        if (member->type->bound && !member->type->get(member->field(component.get())).truth())
          problem(part.node, "",
                  str(component->type().name, ".", member->name, " is empty: one element must say field=\"",
                      member->name, "\""));
  }

  // --- Mistakes ---

  void problem(xml_node node, const char* attribute, const std::string& why) {
    problems.push_back(file.at(node, attribute) + ": " + why);
  }

  template <class F>
  void trying(xml_node node, const char* attribute, F&& call) {
    try {
      call();
    } catch (const std::runtime_error& placed) {  // by the source, which knows the line
      problems.push_back(placed.what());
    } catch (const std::exception& problem) {
      this->problem(node, attribute, problem.what());
    }
  }

  TemplateFile file;
  std::vector<std::string>& problems;
  std::vector<Part> parts;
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
  return Reader(file, xml, problems).run(document.document_element());
}
