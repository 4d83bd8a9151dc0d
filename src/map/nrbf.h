#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>
#include <vector>

// Graphs of objects as one stream of bytes, in the format published as [MS-NRBF].
namespace Nrbf {

struct Reference {
  int32_t id = 0;  // of an object in the same graph
};
using Item = std::variant<std::monostate, bool, int64_t, double, std::string, Reference>;

struct Shape {
  std::string name;                  // "Outer+Inner" for a nested class; "Outer+Inner[]" for an array
  std::vector<std::string> members;  // none for an array
};

struct Object {
  std::shared_ptr<const Shape> shape;
  std::vector<Item> items;  // by member, or the elements

  // Throws where the class has no such member.
  const Item& operator[](std::string_view member) const;
};

struct Graph {
  int32_t root = 0;
  std::unordered_map<int32_t, Object> objects;

  const Object& at(const Item& reference) const;  // throws where it leads to no object
};

// Throws, and says why, where the bytes are no complete graph. Nothing in them is trusted.
Graph read(std::string_view bytes);

// For graphs of classes with truth values, numbers of 32 bits and references, and of arrays of references.
std::string write(const Graph& graph);

}  // namespace Nrbf
