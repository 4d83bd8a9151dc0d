/*
 * Reads a stream of records in one pass and files the objects by number in a Graph. After the
 * header, value() handles one record at a time; objects and arrays call it again for what stands
 * inside them. Where an object belongs, a Reference with its number is kept, so references may
 * point forward or in circles and are only followed later, by Graph::at. A class is described
 * once, with its first object, and the layout is kept for later ones, so the records have to be
 * read in their order.
 */
#include <bit>
#include <cstring>
#include <stdexcept>

#include "engine/log.h"
#include "map/nrbf.h"
#include "map/nrbfFormat.h"

namespace Nrbf {
namespace {

// As this never returns, functions such as primitive() and value() may end in it without a result.
[[noreturn]] void fail(const char* why) {
  throw std::runtime_error(str("not a graph of objects: ", why));
}

// The second field means something only for Primitive and PrimitiveArray.
struct Type {
  Declared declared = Declared::Object;
  Primitive primitive{};
};

// A ClassWithId record repeats neither names nor types, so both are kept for reading it.
struct Layout {
  std::shared_ptr<const Shape> shape;
  std::vector<Type> types;
};

class Reader {
 public:
  explicit Reader(std::string_view bytes) : left(bytes) {}

  // Moves the result out, so a Reader is good for one call. What value() returns is dropped here,
  // since objects with a number are in the result already.
  Graph graph() {
    if (Record(byte()) != Record::Header) fail("no header");
    result.root = number();
    number();  // the header object, which only calls have
    if (number() != 1 || number() != 0) fail("an unknown version");
    for (Record kind = next(); kind != Record::End; kind = next()) value(kind);
    return std::move(result);
  }

 private:
  // --- Plain values, lowest byte first ---

  std::string_view take(size_t count) {
    // Has to come before substr, which would quietly give fewer bytes, and plain() would then copy
    // from beyond them.
    if (count > left.size()) fail("it ends too soon");
    const std::string_view taken = left.substr(0, count);
    left.remove_prefix(count);
    return taken;
  }
  template <class T>
  T plain() {
    static_assert(std::endian::native == std::endian::little);
    T value;
    // Copied, because a value may start at any address, aligned or not.
    std::memcpy(&value, take(sizeof value).data(), sizeof value);
    return value;
  }
  uint8_t byte() { return plain<uint8_t>(); }
  int32_t number() { return plain<int32_t>(); }

  // Seven bits of the length in each byte; the highest bit says that more follow.
  std::string text() {
    uint32_t length = 0;
    // A length of 200 comes as the bytes 200 and 1: 200 & 127 is 72, and 1 << 7 adds 128. The
    // fifth byte, at shift 28, is the last one allowed.
    for (int shift = 0;; shift += 7) {
      if (shift > 28) fail("a text without end");
      const uint8_t part = byte();
      length |= uint32_t(part & 127) << shift;
      if (!(part & 128)) return std::string(take(length));
    }
  }

  // Whole numbers of every width become int64_t, so users of the graph have one type to ask for.
  Item primitive(Primitive type) {
    switch (type) {
      case Primitive::Boolean:
        return byte() != 0;
      case Primitive::Byte:
        return int64_t(byte());
      case Primitive::SByte:
        return int64_t(plain<int8_t>());
      case Primitive::Int16:
        return int64_t(plain<int16_t>());
      case Primitive::UInt16:
        return int64_t(plain<uint16_t>());
      case Primitive::Int32:
        return int64_t(number());
      case Primitive::UInt32:
        return int64_t(plain<uint32_t>());
      // These keep their 64 bits as they are; a UInt64 from 2^63 on comes out negative.
      case Primitive::Int64:
      case Primitive::UInt64:
      case Primitive::TimeSpan:
      case Primitive::DateTime:
        return plain<int64_t>();
      case Primitive::Single:
        return double(plain<float>());
      case Primitive::Double:
        return plain<double>();
      case Primitive::Decimal:
        return text();
      case Primitive::Char:
        break;
    }
    fail("a value of an unknown type");
  }

  // --- Declarations ---

  // How many items an object has. A run of nulls takes no room in the file, so the sum is limited as well.
  size_t count() {
    constexpr size_t most = 1 << 20;
    const int32_t items = number();
    // The sign is checked before the cast, which would make a huge number of a negative one. With
    // 1048000 values counted, 576 more are accepted and 577 are not.
    if (items < 0 || size_t(items) > most - std::min(most, total)) fail("too many values");
    total += size_t(items);
    return size_t(items);
  }

  Declared declared() {
    const uint8_t kind = byte();
    // Checked before the cast, so the rest of the code meets only the kinds that Declared names.
    if (kind > uint8_t(Declared::PrimitiveArray)) fail("an unknown type");
    return Declared(kind);
  }
  // What the declaration says beyond its kind.
  Type details(Declared kind) {
    Type type{kind};
    if (kind == Declared::Primitive || kind == Declared::PrimitiveArray) type.primitive = Primitive(byte());
    // Left behind for array(), which names its shape after it.
    if (kind == Declared::SystemClass || kind == Declared::Class) className = text();
    if (kind == Declared::Class) number();  // its library
    return type;
  }

  // The format puts all names first, then all kinds, then the details of all kinds, hence three
  // loops instead of one.
  const Layout& describe(int32_t id, bool ofLibrary) {
    auto shape = std::make_shared<Shape>();
    shape->name = text();
    const size_t members = count();
    for (size_t i = 0; i < members; ++i) shape->members.push_back(text());
    std::vector<Declared> kinds;
    for (size_t i = 0; i < members; ++i) kinds.push_back(declared());
    Layout layout{shape, {}};
    for (Declared kind : kinds) layout.types.push_back(details(kind));
    if (ofLibrary) number();
    // The returned reference stays good while nested objects add further layouts, because an
    // unordered_map doesn't move its elements when it grows. object() depends on this.
    const auto [filed, isNew] = layouts.emplace(id, std::move(layout));
    if (!isNew) fail("two classes with one number");
    return filed->second;
  }

  // --- Records ---

  Record next() {
    // Libraries may be announced before other records. Their numbers and names are read only to
    // get past them.
    Record kind = Record(byte());
    for (; kind == Record::Library; kind = Record(byte())) {
      number();
      text();
    }
    return kind;
  }

  // Gives what the place holds: a value, nothing for null, or a Reference to what was filed. Runs
  // of nulls fail here, as only elements() knows how to spread them.
  Item value(Record kind) {
    switch (kind) {
      case Record::ClassWithId: {
        const int32_t id = number();
        const auto known = layouts.find(number());
        if (known == layouts.end()) fail("an object of an unknown class");
        return object(id, known->second);
      }
      case Record::SystemClass:
      case Record::Class: {
        const int32_t id = number();
        return object(id, describe(id, kind == Record::Class));
      }
      case Record::String: {
        const int32_t id = number();
        std::string content = text();
        // Filed as well as returned, because later records may refer to the text by its number. It
        // has no shape, which is why Object::operator[] checks for one.
        file(id, {nullptr, {content}});
        return content;
      }
      case Record::Array:
        return array();
      case Record::PrimitiveArray: {
        const int32_t id = number();
        // Read in a statement of its own: the order in which arguments are evaluated is not fixed,
        // but that of the bytes is.
        const size_t length = count();
        return elements(id, length, {Declared::Primitive, Primitive(byte())}, "");
      }
      case Record::ObjectArray:
      case Record::StringArray: {
        const int32_t id = number();
        return elements(id, count(), {}, "");
      }
      case Record::Primitive:
        return primitive(Primitive(byte()));
      case Record::Reference:
        return Reference{number()};
      case Record::Null:
        return {};
      default:
        fail("a record that doesn't belong there");
    }
  }

  Item object(int32_t id, const Layout& layout) {
    Deeper deeper(*this);
    Object made{layout.shape, {}};
    // A primitive member is a bare value, as its type is known from the layout; others start with
    // a record kind.
    for (const Type& type : layout.types)
      made.items.push_back(type.declared == Declared::Primitive ? primitive(type.primitive) : value(next()));
    return file(id, std::move(made));
  }

  Item array() {
    constexpr uint8_t single = 0, jagged = 1;  // an array of arrays is written as one of objects
    const int32_t id = number();
    const uint8_t form = byte();
    if ((form != single && form != jagged) || number() != 1) fail("an array with several dimensions");
    const size_t length = count();
    // An array of texts or plain objects names no class and would otherwise get the name read
    // before it.
    className.clear();
    const Type type = details(declared());
    return elements(id, length, type, className);
  }

  Item elements(int32_t id, size_t length, Type type, const std::string& elementName) {
    Deeper deeper(*this);
    // The name has to be used before the first element is read: elementName may refer to
    // className, which a class described inside the array overwrites.
    Object made{std::make_shared<Shape>(Shape{elementName + "[]", {}}), {}};
    while (made.items.size() < length) {
      if (type.declared == Declared::Primitive) {
        made.items.push_back(primitive(type.primitive));
        continue;
      }
      const Record kind = next();
      const bool run = kind == Record::NullRun || kind == Record::ShortNullRun;
      if (!run) {
        made.items.push_back(value(kind));
        continue;
      }
      const int32_t nulls = kind == Record::NullRun ? number() : byte();
      // With room for 5 elements and 2 of them read, a run of 3 fits and one of 4 fails.
      if (nulls < 1 || size_t(nulls) > length - made.items.size()) fail("more nulls than there is room for");
      // The new items are std::monostate, the first alternative of Item, which stands for null.
      made.items.resize(made.items.size() + size_t(nulls));
    }
    return file(id, std::move(made));
  }

  Item file(int32_t id, Object object) {
    if (!result.objects.emplace(id, std::move(object)).second) fail("two objects with one number");
    return Reference{id};
  }

  // Objects may stand inside others, but not so deep that the stack ends.
  struct Deeper {
    // The hundredth level is still accepted, the next one fails. The destructor gives the level
    // back on leaving.
    explicit Deeper(Reader& reader) : reader(reader) {
      if (++reader.depth > 100) fail("objects in objects without end");
    }
    ~Deeper() { --reader.depth; }
    Reader& reader;
  };

  // Only a view, so the caller's bytes have to outlive the reader.
  std::string_view left;
  Graph result;
  std::unordered_map<int32_t, Layout> layouts;  // by the object that brought them
  std::string className;                        // of the declaration read last
  size_t total = 0;                             // values so far
  int depth = 0;
};

}  // namespace

const Item& Object::operator[](std::string_view member) const {
  if (shape)
    for (size_t i = 0; i < shape->members.size(); ++i)
      if (shape->members[i] == member) return items.at(i);
  throw std::runtime_error(str("an object has no \"", member, "\""));
}

// Null and plain values throw just like a number that no object has.
const Object& Graph::at(const Item& reference) const {
  if (const auto* to = std::get_if<Reference>(&reference))
    if (const auto found = objects.find(to->id); found != objects.end()) return found->second;
  throw std::runtime_error("a reference leads to no object");
}

Graph read(std::string_view bytes) {
  return Reader(bytes).graph();
}

}  // namespace Nrbf
