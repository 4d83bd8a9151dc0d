/*
 * Writes a graph from its root with a queue: value() writes a reference and queues its target, and
 * bytes() takes from the front until nothing waits. So objects follow one another instead of
 * standing inside each other, and those that no reference leads to are left out. The first object
 * of a shape brings the description of the class, and later ones name that object.
 */
#include <algorithm>
#include <deque>
#include <map>
#include <stdexcept>

#include "map/nrbf.h"
#include "map/nrbfFormat.h"

namespace Nrbf {
namespace {

class Writer {
 public:
  explicit Writer(const Graph& graph) : graph(graph) {
    // With objects 1 to 4, the library gets 5, so it can't clash with any of them.
    for (const auto& [id, object] : graph.objects) library = std::max(library, id + 1);
  }

  std::string bytes() {
    kind(Record::Header), number(graph.root), number(-1), number(1), number(0);
    kind(Record::Library), number(library),
        text("Map, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null");
    waiting.push_back(graph.root);
    for (; !waiting.empty(); waiting.pop_front()) {
      const Object& object = graph.at(Reference{waiting.front()});
      isArray(object) ? array(waiting.front(), object) : ofClass(waiting.front(), object);
    }
    kind(Record::End);
    return std::move(out);
  }

 private:
  // The name alone decides, so every object to be written needs a shape.
  static bool isArray(const Object& object) { return object.shape->name.ends_with("[]"); }

  void byte(uint8_t value) { out.push_back(char(value)); }
  template <class Kind>
  void kind(Kind value) {
    byte(uint8_t(value));
  }
  void number(int64_t value) {
    // Int32 is the only width written, so larger values are refused rather than cut.
    if (value != int32_t(value)) throw std::out_of_range("a number with more than 32 bits");
    for (int shift = 0; shift < 32; shift += 8) byte(uint8_t(value >> shift));
  }
  void text(const std::string& value) {
    size_t length = value.size();
    // A length of 300 gives 172, its low seven bits with the highest bit set, and then 2.
    for (; length > 127; length >>= 7) byte(uint8_t(length | 128));
    byte(uint8_t(length));
    out += value;
  }

  void ofClass(int32_t id, const Object& object) {
    // Shapes are told apart by address, not by name. Objects sharing one need the same types in
    // the same order, because only the first one's types are written.
    const auto [first, isNew] = described.emplace(object.shape.get(), id);
    if (isNew) {
      describe(id, object);
    } else {
      kind(Record::ClassWithId), number(id), number(first->second);
    }
    for (const Item& item : object.items) value(item);
  }

  void describe(int32_t id, const Object& object) {
    const bool ofSystem = object.shape->name.starts_with("System.");
    kind(ofSystem ? Record::SystemClass : Record::Class), number(id);
    text(object.shape->name), number(int64_t(object.items.size()));
    for (const std::string& member : object.shape->members) text(member);
    // The types come from the items, as a Shape knows only names. All kinds have to precede the
    // first detail.
    for (const Item& item : object.items) kind(declared(item));
    for (const Item& item : object.items) details(item);
    if (!ofSystem) number(library);
  }
  Declared declared(const Item& item) const {
    if (!std::holds_alternative<Reference>(item)) return Declared::Primitive;
    return graph.at(item).shape->name.starts_with("System.") ? Declared::SystemClass : Declared::Class;
  }
  void details(const Item& item) {
    if (!std::holds_alternative<Reference>(item))
      return kind(std::holds_alternative<bool>(item) ? Primitive::Boolean : Primitive::Int32);
    text(graph.at(item).shape->name);
    if (declared(item) == Declared::Class) number(library);
  }

  void value(const Item& item) {
    if (const auto* truth = std::get_if<bool>(&item)) return byte(*truth);
    if (const auto* whole = std::get_if<int64_t>(&item)) return number(*whole);
    // Null, fractions and texts end here with std::bad_variant_access, as std::get finds no
    // Reference.
    const auto [id] = std::get<Reference>(item);
    kind(Record::Reference), number(id);
    waiting.push_back(id);
  }

  void array(int32_t id, const Object& object) {
    const std::string& name = object.shape->name;
    kind(Record::Array), number(id), byte(0), number(1), number(int64_t(object.items.size()));
    // The element class is the name without its brackets: "Outer+Inner[]" gives "Outer+Inner".
    kind(Declared::Class), text(name.substr(0, name.size() - 2)), number(library);
    for (const Item& item : object.items) value(item);
  }

  const Graph& graph;
  int32_t library = 1;  // numbered like the objects, behind them all
  std::string out;
  std::deque<int32_t> waiting;  // named already, but not yet written
  std::map<const Shape*, int32_t> described;
};

}  // namespace

std::string write(const Graph& graph) {
  return Writer(graph).bytes();
}

}  // namespace Nrbf
