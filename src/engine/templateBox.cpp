/*
 * Turns the place and size attributes of an element into the transform of an object that has
 * already been made. In readPlace an object with a box goes through readBox, where anchors and
 * pivot come before size, margin and position, since each step builds on the earlier ones; an
 * object of the world takes only its position there. Scale and turn follow for both. Bad text is
 * thrown as std::invalid_argument, and what was set before the throw stays set.
 */
#include "engine/templateBox.h"

#include <algorithm>
#include <array>
#include <optional>

namespace {

// TemplateFiller passes over these names in its own loop. A name that readPlace reads but that is
// not listed here would be looked up a second time, as a member of some component.
constexpr std::array names{"x", "y", "z", "size", "margin", "anchor", "pivot", "scale", "turn"};

// One to `most` numbers; none when the attribute is missing.
std::vector<double> numbers(pugi::xml_node node, const char* name, size_t most) {
  const pugi::xml_attribute attribute = node.attribute(name);
  if (!attribute) return {};
  double n[4];
  // Counting upwards makes the size of the result tell how many numbers were written: "5 8" is
  // refused for one and taken for two. The buffer limits `most` to four.
  for (size_t count = 1; count <= most; ++count)
    if (readNumbers(attribute.value(), n, count)) return {n, n + count};
  throw std::invalid_argument(str(name, "=\"", attribute.value(), "\" must be ", most == 1 ? "" : "up to ",
                                  most, most == 1 ? " number" : " numbers"));
}

// Where an axis is held: from the low to the high fraction of the parent.
struct Hold {
  float low, high;
  float middle() const { return (low + high) / 2; }
};
struct Holds {
  std::optional<Hold> x, y;
};

// "left top", "stretch", "top stretch"; a word that fits no axis alone goes to those that are left over.
Holds readWords(std::string_view text) {
  // "left stretch" sets x to {0, 0} and leaves {0, 1} for y. "top" alone sets y to {1, 1}, and x
  // falls back to the middle, as both axes do for an empty text.
  Holds holds;
  std::optional<Hold> rest;
  for (size_t at = 0; at < text.size();) {
    const size_t end = std::min(text.find(' ', at), text.size());
    const std::string_view word = text.substr(at, end - at);
    at = end + 1;
    if (word == "left")
      holds.x = {0, 0};
    else if (word == "right")
      holds.x = {1, 1};
    else if (word == "top")
      holds.y = {1, 1};
    else if (word == "bottom")
      holds.y = {0, 0};
    else if (word == "center")
      rest = {0.5f, 0.5f};
    else if (word == "stretch")
      rest = {0, 1};
    else if (!word.empty())
      throw std::invalid_argument(str("\"", word, "\" is none of left, right, top, bottom, center, stretch"));
  }
  const Hold middle{0.5f, 0.5f};
  if (!holds.x) holds.x = rest.value_or(middle);
  if (!holds.y) holds.y = rest.value_or(middle);
  return holds;
}

// In words, or as numbers: "0.5 1", or for an anchor "0 0 1 1" (left, bottom, right, top).
Holds readHolds(pugi::xml_attribute attribute) {
  double n[4];
  const std::string text = attribute.value();
  if (readNumbers(text, n, 2)) return {Hold{float(n[0]), float(n[0])}, Hold{float(n[1]), float(n[1])}};
  if (readNumbers(text, n, 4)) return {Hold{float(n[0]), float(n[2])}, Hold{float(n[1]), float(n[3])}};
  return readWords(text);
}

void readAnchors(SceneObject& object, pugi::xml_node node) {
  Box& box = object.needBox();
  const pugi::xml_attribute anchor = node.attribute("anchor"), pivot = node.attribute("pivot");
  if (anchor) {
    const Holds holds = readHolds(anchor);
    box.anchorMin = {holds.x->low, holds.y->low};
    box.anchorMax = {holds.x->high, holds.y->high};
    // The pivot follows the anchor unless one is written: "left top" puts it at (0, 1), a full
    // stretch at (0.5, 0.5).
    box.pivot = {holds.x->middle(), holds.y->middle()};
  }
  if (pivot) {
    const Holds holds = readHolds(pivot);
    box.pivot = {holds.x->middle(), holds.y->middle()};
  }
}

// From the parent's edges on stretched axes: one number for all, two for the sides and for top and bottom, or
// left, top, right, bottom.
void readMargin(Box& box, const std::vector<double>& margin) {
  if (margin.empty()) return;
  if (margin.size() == 3) throw std::invalid_argument("a margin is one, two or four numbers");
  const float left = float(margin[0]), top = float(margin[margin.size() > 1]);
  const float right = float(margin.size() > 2 ? margin[2] : left);
  const float bottom = float(margin.size() > 2 ? margin[3] : top);
  if (box.anchorMin.x != box.anchorMax.x) {
    // With "10 20 30 40" and the pivot in the middle, extra.x is -40 and at.x is 10 * 0.5 - 30 *
    // 0.5 = -10. An axis whose anchors coincide ignores its margin.
    box.extra.x = -left - right;
    box.at.x = left * (1 - box.pivot.x) - right * box.pivot.x;
  }
  if (box.anchorMin.y != box.anchorMax.y) {
    box.extra.y = -bottom - top;
    box.at.y = bottom * (1 - box.pivot.y) - top * box.pivot.y;
  }
}

void readBox(SceneObject& object, pugi::xml_node node, bool withSize) {
  // The margin needs the final anchors and pivot, so these come first. It then replaces the size
  // on stretched axes, and a written x or y replaces the position that the margin gave.
  readAnchors(object, node);
  Box& box = object.needBox();
  if (const auto size = numbers(node, "size", 2); withSize && !size.empty())
    box.extra = {float(size[0]), float(size.back())};
  readMargin(box, numbers(node, "margin", 4));
  if (const auto x = numbers(node, "x", 1); !x.empty()) box.at.x = float(x[0]);
  if (const auto y = numbers(node, "y", 1); !y.empty()) box.at.y = float(y[0]);
  object.reshape();
  for (const auto& child : object.children()) child->reshape();  // the pivot may have moved
}

}  // namespace

bool isPlaceName(std::string_view attribute) {
  return std::find(names.begin(), names.end(), attribute) != names.end();
}

void readPlace(SceneObject& object, pugi::xml_node node, bool withSize) {
  const auto x = numbers(node, "x", 1), y = numbers(node, "y", 1), z = numbers(node, "z", 1);
  Vec3 at = object.position();
  if (object.box())
    readBox(object, node, withSize), at = object.position();
  else if (node.attribute("size") || node.attribute("anchor") || node.attribute("pivot") ||
           node.attribute("margin"))
    throw std::invalid_argument("an object of the world has no size, anchor, pivot or margin");
  else
    at = {x.empty() ? at.x : float(x[0]), y.empty() ? at.y : float(y[0]), at.z};
  // For a box, `at` was read back after readBox, so setting it below keeps that result and changes
  // z alone.
  if (!z.empty()) at.z = float(z[0]);
  object.setPosition(at);

  if (const auto scale = numbers(node, "scale", 3); !scale.empty()) {
    // "2" scales to (2, 2, 1) and "2 3" to (2, 3, 1): depth stays 1 unless a third number is
    // written.
    const float first = float(scale[0]), second = scale.size() > 1 ? float(scale[1]) : first;
    object.setScale({first, second, scale.size() > 2 ? float(scale[2]) : 1});
  }
  if (const auto turn = numbers(node, "turn", 3); turn.size() == 1)
    object.turn(float(turn[0]));
  else if (turn.size() == 3)
    object.setRotation({float(turn[0]), float(turn[1]), float(turn[2])});
}
