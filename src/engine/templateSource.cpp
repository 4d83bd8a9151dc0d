/*
 * Gives the readers of values access to the XML behind them: the text, the nested values, the
 * objects and methods that a text names, and the place to report. A TemplateSource stands for one
 * attribute or one element, seen from the object `around` and the component `owner`; each hands
 * out further sources for what is nested. Paths and method names are resolved in the tree as it
 * stands, so the objects must be made and joined before.
 */
#include "engine/templateSource.h"

#include <algorithm>
#include <numeric>

#include "engine/assets.h"
#include "engine/template.h"
#include "engine/templateElements.h"
#include "engine/utf.h"

// --- Places and messages ---

std::string TemplateFile::at(size_t offset) const {
  const auto begin = text.begin();
  return str(name, ":", 1 + std::count(begin, begin + std::min(offset, text.size()), '\n'));
}

std::string TemplateFile::at(pugi::xml_node node, std::string_view attribute) const {
  // pugixml gives -1 where it knows no offset, which becomes the start of the text.
  const size_t begin = size_t(std::max<ptrdiff_t>(node.offset_debug(), 0));
  if (attribute.empty()) return at(begin);
  for (const char before : {' ', '\n', '\t'}) {
    // Only a match before the next '>' belongs to this element; otherwise the element's own line
    // is given. The + 1 steps over the character before the name, so that a line break there is
    // counted.
    const size_t found = text.find(str(before, attribute, "="), begin);
    if (found < text.find('>', begin)) return at(found + 1);
  }
  return at(begin);
}

Target* partOf(SceneObject& object, const Class& wanted) {
  if (&wanted == &Class::of<SceneObject>()) return &object;
  for (const auto& component : object.components())
    if (component->type().is(wanted)) return component.get();
  return nullptr;
}

std::string listParts(const SceneObject& object) {
  std::string parts;
  for (const auto& component : object.components())
    parts += str(parts.empty() ? "" : ", ", component->type().name);
  return str("\"", object.name, "\" has ", parts.empty() ? "no components" : parts);
}

namespace {

// How many characters must change, come or go to make one word of the other.
size_t distance(std::string_view a, std::string_view b) {
  // One row of the edit distance table is enough: row[j] is the cost of turning the part of `a`
  // read so far into the first j characters of `b`, and `corner` keeps the value diagonally before
  // it is overwritten. Case is ignored; "clik" and "click" are 1 apart.
  std::vector<size_t> row(b.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (size_t i = 0; i < a.size(); ++i) {
    size_t corner = std::exchange(row[0], i + 1);
    for (size_t j = 0; j < b.size(); ++j) {
      const size_t replaced = corner + (std::tolower(a[i]) != std::tolower(b[j]));
      corner = std::exchange(row[j + 1], std::min({replaced, row[j] + 1, row[j + 1] + 1}));
    }
  }
  return row.back();
}

}  // namespace

std::string suggest(std::string_view wrong, const std::vector<std::string_view>& names) {
  std::string_view nearest;
  // Longer words may be further off: four letters allow 2 changes, nine allow 4. Among equally
  // near names the first wins.
  size_t best = 1 + wrong.size() / 3;
  for (std::string_view name : names)
    if (const size_t far = distance(wrong, name); far < best || (far == best && nearest.empty()))
      nearest = name, best = far;
  return nearest.empty() ? "" : str(", did you mean ", nearest, "?");
}

std::vector<std::string_view> memberNames(const Class& type) {
  std::vector<std::string_view> names;
  for (const Class* c = &type; c; c = c->base)
    for (const Member& member : c->own) names.push_back(member.name);
  return names;
}

// --- Values ---

std::string TemplateSource::text() const {
  return attribute ? attribute.value() : node.text().get();
}

std::string TemplateSource::place() const {
  return file.at(node, attribute ? attribute.name() : "");
}

void TemplateSource::each(const std::function<void(const std::string&, const Source&)>& visit) const {
  // The sources are temporaries, so a visitor must not keep a reference to one after it returns.
  for (pugi::xml_attribute one : node.attributes())
    visit(one.name(), TemplateSource(file, around, owner, node, one));
  for (pugi::xml_node one : node.children())
    if (one.type() == pugi::node_element) visit(one.name(), TemplateSource(file, around, owner, one));
}

SceneObject& TemplateSource::object(const std::string& path) const {
  std::string_view rest = path;
  SceneObject* at = &around;
  if (rest.starts_with('/')) at = file.root, rest.remove_prefix(1);
  // Only leading dots are steps: "../../list/item" goes up twice and leaves "list/item" to find.
  // Going above the topmost object makes `at` null, which ends the loop and is reported below.
  while (at && (rest == "." || rest == ".." || rest.starts_with("../") || rest.starts_with("./"))) {
    if (rest.starts_with("..")) at = at->parent();
    const size_t slash = rest.find('/');
    rest = slash == rest.npos ? "" : rest.substr(slash + 1);
  }
  if (!at) fail("\"" + path + "\" leads out of the template");
  SceneObject* found = rest.empty() ? at : at->find(rest);
  if (found) return *found;
  std::vector<std::string_view> names;
  for (const auto& child : at->children()) names.push_back(child->name);
  fail(str("there is no \"", path, "\" from \"", around.name, "\"", suggest(rest, names)));
}

AnyRef TemplateSource::find(const std::string& path, const Class& wanted) const {
  if (path.empty()) return {};
  const bool other = path.ends_with(".prefab");
  // A path ending in .prefab refers to the loaded template itself, not to a copy. Only this branch
  // can give null, as object() fails by itself.
  SceneObject* target = other ? Assets::prefab(path) : &object(path);
  if (!target) fail("there is no template \"" + path + "\"");
  if (Target* part = partOf(*target, wanted)) return part;
  fail(str("\"", path, "\" must have ", wanted.name, ", but ", listParts(*target)));
}

// --- Calls ---

namespace {

Value constant(std::string_view text) {
  double number = 0;
  if (text == "true" || text == "false") return {text == "true"};
  if (text.size() > 1 && (text[0] == '\'' || text[0] == '"') && text.back() == text[0])
    return {std::string(text.substr(1, text.size() - 2))};
  // What is neither a truth value, quoted nor a number stays text, so all and 'all' are the same.
  // 3 becomes an integer, 3.0 a floating-point number and '3' a text.
  if (!readNumbers(std::string(text), &number, 1)) return {std::string(text)};
  if (number == std::trunc(number) && text.find('.') == text.npos) return {int64_t(number)};
  return {number};
}

// "ItemMessageManager.use(3, 'all')"
struct Call {
  std::string type, method;
  std::optional<Values> constants;  // none without parentheses: the signal's own values go in

  explicit Call(std::string_view text) {
    text = Utf::trimmed(text);
    const size_t open = text.find('(');
    std::string_view name = Utf::trimmed(text.substr(0, open));
    if (const size_t dot = name.rfind('.'); dot != name.npos) type = name.substr(0, dot);
    method = name.substr(type.empty() ? 0 : type.size() + 1);
    if (open == text.npos) return;
    // Empty parentheses leave an empty list here, which demands a method without parameters; no
    // parentheses at all leave none, and the number isn't checked.
    constants.emplace();
    std::string_view rest = Utf::trimmed(text.substr(open + 1, text.rfind(')') - open - 1));
    while (!rest.empty()) {
      const size_t comma = endOfValue(rest);
      constants->push_back(constant(Utf::trimmed(rest.substr(0, comma))));
      rest = comma == rest.npos ? "" : Utf::trimmed(rest.substr(comma + 1));
    }
  }

 private:
  // A comma inside quotes belongs to the text.
  static size_t endOfValue(std::string_view text) {
    // The text must not be empty, which the calling loop ensures. In 'a,b', 3 the search starts at
    // the closing quote and finds the second comma. Without a closing quote the whole rest is one
    // value.
    const bool quoted = text[0] == '\'' || text[0] == '"';
    return text.find(',', quoted ? text.find(text[0], 1) : 0);
  }
};

}  // namespace

Binding TemplateSource::binding(const std::string& written) const {
  const Call call(written);
  const Values* constants = call.constants ? &*call.constants : nullptr;
  std::vector<std::string_view> near;
  // The nearest object with a fitting method wins. A bare name skips the owner and the widgets;
  // with a class name, only that class is looked at. A fitting method with another number of
  // parameters fails at once instead of letting the search go on upwards.
  for (SceneObject* at = &around; at; at = at->parent()) {
    Binding found;
    for (const auto& component : at->components()) {
      if (call.type.empty() ? component.get() == owner || isWidget(component->type())
                            : component->type().name != call.type)
        continue;
      const Member* method = component->type().find(call.method, constants);
      for (std::string_view name : memberNames(component->type())) near.push_back(name);
      if (!method || !method->call) continue;
      if (constants && method->parameters != int(constants->size()))
        fail(str(component->type().name, ".", call.method, " doesn't take these values: ", written));
      // Only different classes on one object are ambiguous; of two components of the same class
      // the first is taken.
      if (found.target && &found.target->type() != &component->type())
        fail(str("both ", found.target->type().name, " and ", component->type().name, " have ", call.method,
                 "; write ", component->type().name, ".", call.method));
      if (!found.target) found = {component.get(), method, constants ? *constants : Values{}};
    }
    if (found.target) return found;
  }
  fail(str("no class from \"", around.name, "\" upwards has a method ", written, suggest(call.method, near)));
}
