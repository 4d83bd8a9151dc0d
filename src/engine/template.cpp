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

    SceneObject* inside = kind && !kind->inside.empty() ? object.find(kind->inside) : nullptr;
    std::vector<const Component*> taken;
    for (xml_node inner : node.children()) {
      if (inner.type() != pugi::node_element) continue;
      if (!elementKind(inner.name())) {
        if (Component* component = need(inner, object, inner.name(), taken))
          parts.push_back({inner, &object, component});
      } else {
        makeChild(inner, inside ? *inside : object);
      }
    }
  }

  // What the template has brought along is changed where the name says so; everything else is new.
  void makeChild(xml_node node, SceneObject& parent) {
    const std::string name = node.attribute("name").value();
    SceneObject* known = name.empty() || node.attribute("template") ? nullptr : parent.find(name);
    if (known && !madeHere(*known)) return furnish(node, *known);
    parent.adopt(make(node, &parent));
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
    trying(part.node, "", [&] { readPlace(object, part.node); });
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
    takeNaturalSize(object);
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
        const Member* member = type.find(name);
        if (!member || !member->type)
          value.fail(str(type.name, " has no member ", name, suggest(name, memberNames(type))));
        member->type->read(member->field(part.component), value);
      });
    });
  }

  // An attribute that belongs to one of the object's components.
  void setMember(const Part& part, xml_attribute attribute) {
    const std::string_view name = attribute.name();
    if (readInto(part, *part.object, attribute)) return;
    if (name == "text") return setCaption(part, attribute);
    std::vector<const Component*> taken;
    if (const std::string_view brought = broughtBy(name); !brought.empty()) {
      need(part.node, *part.object, brought, taken);
      if (readInto(part, *part.object, attribute)) return;
    }
    std::vector<std::string_view> names{"name", "x", "y", "size", "anchor", "script", "field", "template"};
    for (const auto& component : part.object->components())
      for (std::string_view member : memberNames(component->type())) names.push_back(member);
    problem(part.node, attribute.name(),
            str("nothing here has ", name, suggest(name, names), " (", listParts(*part.object), ")"));
  }

  bool readInto(const Part& part, SceneObject& object, xml_attribute attribute) {
    for (const auto& component : object.components()) {
      const Member* member = component->type().find(attribute.name());
      if (!member || !member->type) continue;
      const TemplateSource source(file, *part.object, component.get(), part.node, attribute);
      member->type->read(member->field(component.get()), source);
      return true;
    }
    return false;
  }

  // The text on a button or a board: in the first text below it, or in a new one.
  void setCaption(const Part& part, xml_attribute attribute) {
    static const Class* const text = Class::named("Text");
    std::vector<SceneObject*> below{part.object};
    for (size_t i = 0; i < below.size(); ++i) {
      if (text && partOf(*below[i], *text)) return void(readInto(part, *below[i], attribute));
      for (const auto& child : below[i]->children()) below.push_back(child.get());
    }
    const std::string caption = templateAddress("Widget/caption");
    auto made = Assets::exists(caption) ? copyOutside(*Assets::prefab(caption)) : SceneObject::make("text");
    made->name = "text";
    need(part.node, *made, "Text");
    SceneObject& child = part.object->adopt(std::move(made));
    readInto(part, child, attribute);
  }

  // A picture without a size takes its own.
  static void takeNaturalSize(SceneObject& object) {
    const Box* box = object.box();
    if (!box || box->size != Vec2{} || box->anchorMin != box->anchorMax) return;
    for (const auto& component : object.components())
      if (const Member* member = component->type().find("sprite");
          member && member->type == &typeOps<Sprite>())
        if (const Sprite& sprite = *static_cast<Sprite*>(member->field(component.get())))
          return object.setSize(sprite->size);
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
    if (!target)
      throw std::invalid_argument(str(owner->type().name, ".", name, " must be a ", ref.points().name,
                                      ", but ", listParts(*part.object)));
    put(*field, field->field(owner), {AnyRef(target)});
    return true;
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
