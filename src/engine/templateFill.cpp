/*
 * Carries the attributes and child elements of a template over into objects and components that
 * already exist. Each part goes through fill, which handles either an object, with its place first
 * and then its attributes one by one, or a component, whose members are read by name. Values may
 * refer to other elements, so the whole tree has to be made before the first fill, and checkBound
 * and checkFigure are meant for after the last. Mistakes are caught one attribute at a time and
 * gathered in the shared list `problems`, so that the rest is still filled.
 */
#include "engine/templateFill.h"

#include "engine/assets.h"
#include "engine/figure.h"
#include "engine/template.h"
#include "engine/templateBox.h"
#include "engine/templateElements.h"

using pugi::xml_attribute;
using pugi::xml_node;

// --- Mistakes ---

void TemplateFiller::problem(xml_node node, const char* attribute, const std::string& why) {
  problems.push_back(file.at(node, attribute) + ": " + why);
}

// The order of the handlers matters, as std::runtime_error is a std::exception too: its text
// already names the place and must not get a second one. The std::invalid_argument thrown here and
// by readPlace is no runtime_error, so it gets file and line added.
template <class F>
void TemplateFiller::trying(xml_node node, const char* attribute, F&& call) {
  try {
    call();
  } catch (const std::runtime_error& placed) {  // by the source, which knows the line
    problems.push_back(placed.what());
  } catch (const std::exception& problem) {
    this->problem(node, attribute, problem.what());
  }
}

void TemplateFiller::checkBound(const Part& part) {
  if (part.component) return;
  // An element further down may fill a field of an object above it through field="…", so an empty
  // field means something only once all parts are filled.
  for (const auto& component : part.object->components())
    for (const Member* member : component->type().fields())
      if (member->type->bound && !member->type->get(member->field(component.get())).truth())
        problem(part.node, "",
                str(component->type().name, ".", member->name, " is empty: one element must say field=\"",
                    member->name, "\""));
}

// Nothing would be seen where the file of a figure lacks what it is to wear or to play.
void TemplateFiller::checkFigure(const Part& part) {
  const Figure* figure = part.object->get<Figure>();
  if (!figure || !figure->data) return;
  std::vector<std::string_view> skins, animations;
  for (const auto& [name, pictures] : figure->data->skins) skins.push_back(name);
  for (const auto& one : figure->data->animations) animations.push_back(one.name);
  // Speaks up only when this very element writes the attribute; a name that came along with a
  // copied template is not reported here.
  const auto check = [&](const char* kind, const std::string& name, const auto& known) {
    if (part.node.attribute(kind) && !name.empty() && !std::ranges::count(known, name))
      problem(part.node, kind, str("the figure has no ", kind, " ", name, suggest(name, known)));
  };
  check("skin", figure->skin, skins);
  check("animation", figure->animation, animations);
}

// --- Members ---

namespace {

// Attributes that have had their effect when the object was made.
bool isRead(std::string_view name) {
  return name == "name" || name == "script" || name == "template" || name == "layer" || name == "uses";
}

// A value behind a getter is listed with a stroke behind its name.
const Member* fieldOf(const Class& type, std::string_view name) {
  // For "text" this tries "text" and then "text_". Entries without a type, which hold no value to
  // read, are passed over.
  for (const std::string& listed : {std::string(name), str(name, "_")})
    if (const Member* member = type.find(listed); member && member->type) return member;
  return nullptr;
}

// The size of a text is one number, that of its box two.
bool writesFontSize(const TemplatePart& part) {
  // On an object with a Text, size="24" is a font size, while "200 40" fails to read as one number
  // and goes to the box.
  double one = 0;
  return readNumbers(part.node.attribute("size").value(), &one, 1) && part.object->getComponent("Text");
}

// On the object, or else on the first one below it.
Target* partFrom(SceneObject& object, const Class& wanted) {
  Target* part = partOf(object, wanted);
  // Goes depth first: a match deep below the first child wins over one directly on the second.
  for (int i = 0; i < object.childCount() && !part; ++i) part = partFrom(object.child(i), wanted);
  return part;
}

// A panel that says nothing of its size fills its parent, until a template made from it gives one.
void fillParent(const TemplatePart& part, bool sized) {
  const Box* box = part.object->box();
  // Has to run before readPlace. A panel with margin="10" needs its stretched anchors by then, or
  // the margin would be ignored. A size, on the other hand, would be added to the parent's on
  // stretched axes, so a panel copied from a filling template goes back to the middle first.
  if (!box || part.node.attribute("anchor") || box->extra != Vec2{}) return;
  if (!sized && std::string_view(part.node.name()) == "panel") part.object->setAnchors({0, 0}, {1, 1});
  if (sized && box->anchorMin == Vec2{0, 0} && box->anchorMax == Vec2{1, 1})
    part.object->setAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
}

// A picture without a size takes its own; one that can be stretched keeps what the template says.
void takeNaturalSize(const TemplatePart& part) {
  const Box* box = part.object->box();
  if (!box || !part.node.attribute("sprite") || part.node.attribute("size") ||
      box->anchorMin != box->anchorMax)
    return;
  for (const auto& component : part.object->components()) {
    const Member* member = component->type().find("sprite");
    if (!member || member->type != &typeOps<Sprite>()) continue;
    const Sprite& sprite = *static_cast<Sprite*>(member->field(component.get()));
    // A fresh element with a 64 by 32 picture and no borders becomes 64 by 32. With borders, or
    // when a copied template is being changed, the size stays as it is unless it is zero. The
    // first component with a sprite member decides.
    const bool keeps =
        part.changesOther || (sprite && sprite->left + sprite->right + sprite->top + sprite->bottom > 0);
    if (sprite && (!keeps || box->size == Vec2{})) part.object->setSize(sprite->size);
    return;
  }
}

}  // namespace

void TemplateFiller::fill(const Part& part) {
  part.component ? fillComponent(part) : fillObject(part);
}

void TemplateFiller::fillObject(const Part& part) {
  SceneObject& object = *part.object;
  const bool sizesText = writesFontSize(part);
  fillParent(part, part.node.attribute("size") && !sizesText);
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
  // The loop above skips "size" as a name of place, so a font size has to be read separately.
  if (sizesText)
    trying(part.node, "size", [&] { readInto(part, object, part.node.attribute("size"), "fontSize"); });
  // Comes last because the sprite is only known once the attributes have been read.
  takeNaturalSize(part);
}

void TemplateFiller::fillComponent(const Part& part) {
  const TemplateSource source(file, *part.object, part.component, part.node);
  // Child elements arrive here as well as attributes, so a member can be written either way.
  source.each([&](const std::string& name, const Source& value) {
    trying(part.node, name.c_str(), [&] {
      if (name == "enabled") return part.component->setEnabled(value.text() != "false");
      if (name == "field") return fillFields(part, part.node.attribute("field"));
      const Class& type = part.component->type();
      const Member* member = fieldOf(type, name);
      if (!member) value.fail(str(type.name, " has no member ", name, suggest(name, memberNames(type))));
      member->type->read(member->field(part.component), value);
    });
  });
}

// An attribute that belongs to one of the object's components, or to a child of that name.
void TemplateFiller::setMember(const Part& part, xml_attribute attribute) {
  const std::string_view name = attribute.name();
  SceneObject& object = *part.object;
  // Goes from near to far: the object's own components, those of its content child, then a child
  // named like the attribute. The first that takes it ends the search.
  if (readInto(part, object, attribute, name) ||
      readInto(part, contentOf(part.node.name(), object), attribute, name) || setInChild(part, attribute))
    return;
  if (name == "text") return void(setText(part, object, attribute) || addCaption(part, attribute));
  // click="…" on an image without a Button adds one and then reads the attribute again, now
  // finding the member on the new component.
  if (const std::string_view brought = broughtBy(name); !brought.empty()) {
    object.addComponent(brought);
    if (readInto(part, object, attribute, name)) return;
  }
  std::vector<std::string_view> names{"name", "x", "y", "size", "anchor", "script", "field", "template"};
  for (const auto& component : object.components())
    for (std::string_view member : memberNames(component->type())) names.push_back(member);
  throw std::invalid_argument(
      str("nothing here has ", name, suggest(name, names), " (", listParts(object), ")"));
}

bool TemplateFiller::readInto(const Part& part, SceneObject& object, xml_attribute attribute,
                              std::string_view name) {
  for (const auto& component : object.components()) {
    const Member* member = fieldOf(component->type(), name);
    if (!member) continue;
    // Paths in the value start from the element's object, even when the component that receives it
    // sits on a child.
    const TemplateSource source(file, *part.object, component.get(), part.node, attribute);
    member->type->read(member->field(component.get()), source);
    return true;
  }
  return false;
}

// title="仓库" is the text in the child named title, icon="UI/Common/coin" the picture of one without a text.
bool TemplateFiller::setInChild(const Part& part, xml_attribute attribute) {
  SceneObject* child = part.object->findDeep(attribute.name());
  return child && (setText(part, *child, attribute) || readInto(part, *child, attribute, "sprite"));
}

bool TemplateFiller::setText(const Part& part, SceneObject& object, xml_attribute attribute) {
  static const Class* const type = Class::named("Text");
  const Target* text = type ? partFrom(object, *type) : nullptr;
  // The cast holds because partOf returns an object only when SceneObject itself is wanted; for
  // Text it is a component.
  return text && readInto(part, static_cast<const Component*>(text)->object(), attribute, "text");
}

bool TemplateFiller::addCaption(const Part& part, xml_attribute attribute) {
  // Without a usable caption template an empty object serves. Either way a Text must be on it
  // before setText, which would otherwise find nothing to write to.
  auto made = copyOfTemplate("Widget/caption");
  if (!made) made = SceneObject::make("");
  made->name = "text";
  if (!made->getComponent("Text")) made->addComponent("Text");
  return setText(part, part.object->adopt(std::move(made)), attribute);
}

// --- field="…" ---

namespace {

bool holdsObjects(const Member& member) {
  return member.type && (member.type->points || member.type->elements);
}

void put(const Member& field, void* place, Value value) {
  // A single reference is replaced by a later element that names the same field. A list grows
  // instead: two elements with field="slots" leave two entries, in the order in which they are
  // filled.
  if (!field.type->elements) return field.type->set(place, value);
  const Value list = field.type->get(place);
  std::get<std::shared_ptr<Values>>(list.held)->push_back(std::move(value));
  field.type->set(place, list);
}

[[noreturn]] void noField(const SceneObject& object, const std::string& written) {
  std::vector<std::string_view> names;
  for (const SceneObject* at = &object; at; at = at->parent())
    for (const auto& component : at->components())
      for (const Class* c = &component->type(); c; c = c->base)
        for (const Member& member : c->own)
          if (holdsObjects(member)) names.push_back(member.name);
  // Without a dot rfind gives npos, and npos + 1 is 0, so the whole name is compared; "Shop.slto"
  // is compared as "slto".
  throw std::invalid_argument(str("no class around has a field ", written, " for an object",
                                  suggest(written.substr(written.rfind('.') + 1), names)));
}

}  // namespace

void TemplateFiller::fillFields(const Part& part, xml_attribute attribute) {
  for (const std::string& written : listPieces(attribute.value())) {
    const size_t dot = written.rfind('.');
    const std::string type = dot == written.npos ? "" : written.substr(0, dot);
    const std::string name = written.substr(dot == written.npos ? 0 : dot + 1);
    // A component may fill a field on its own object. An object looks at its ancestors first,
    // nearest one first, and at itself only when none of them has the field.
    SceneObject* at = part.component ? part.object : part.object->parent();
    while (at && !fillField(part, *at, type, name)) at = at->parent();
    if (!at && !fillField(part, *part.object, type, name)) noField(*part.object, written);
  }
}

bool TemplateFiller::fillField(const Part& part, SceneObject& holder, const std::string& type,
                               const std::string& name) {
  Component* owner = nullptr;
  const Member* field = nullptr;
  for (const auto& component : holder.components()) {
    const Class& own = component->type();
    // A bare name skips widgets, so it reaches the game's classes; a written class name must match
    // exactly and may be a widget too.
    if (type.empty() ? isWidget(own) : own.name != type) continue;
    const Member* member = own.find(name);
    if (!member || !holdsObjects(*member)) continue;
    if (owner)
      throw std::invalid_argument(str("both ", owner->type().name, " and ", own.name, " have ", name,
                                      "; write ", own.name, ".", name));
    owner = component.get(), field = member;
  }
  if (!owner) return false;
  const TypeOps& ref = field->type->elements ? field->type->elements() : *field->type;
  // A component element offers itself if it fits the field. Otherwise the first match on the
  // object or below is taken, so a button can fill a field that wants the Text inside it. If there
  // is none, this throws instead of trying further up.
  const bool fits = part.component && part.component->type().is(ref.points());
  Target* target = fits ? part.component : partFrom(*part.object, ref.points());
  if (!target)
    throw std::invalid_argument(str(owner->type().name, ".", name, " must be a ", ref.points().name, ", but ",
                                    listParts(*part.object)));
  put(*field, field->field(owner), {AnyRef(target)});
  return true;
}
