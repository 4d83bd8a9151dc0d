// Reads figures out of what has been packed.
#include <charconv>
#include <pugixml.hpp>

#include "engine/assets.h"
#include "engine/skeleton.h"
#include "engine/templateSource.h"

namespace {

using Node = pugi::xml_node;

class SkeletonReader {
 public:
  SkeletonReader(const std::string& name, const std::string& text) : file(name, text), text(text) {}

  std::shared_ptr<const Skeleton> read() {
    pugi::xml_document document;
    if (const auto result = document.load_string(text.c_str()); !result)
      throw std::runtime_error(str(file.at(size_t(result.offset)), ": ", result.description()));
    const Node figure = document.document_element();
    readBones(figure, -1);
    readPictures(figure, made->skins[""]);
    for (Node skin : figure.children("skin")) {
      Skeleton::Skin& pictures = made->skins[skin.attribute("name").value()] = made->skins[""];
      readPictures(skin, pictures);
    }
    for (Node slot : figure.children("slot")) readSlot(slot);
    for (Node animation : figure.children("animation")) readAnimation(animation);
    measure();
    return made;
  }

 private:
  [[noreturn]] void fail(Node node, const std::string& why) const {
    throw std::runtime_error(str(file.at(node), ": ", why));
  }

  // --- Texts ---

  static std::vector<std::string_view> words(std::string_view text) {
    std::vector<std::string_view> words;
    for (size_t begin = 0; (begin = text.find_first_not_of(" \n\t", begin)) != text.npos;) {
      const size_t end = std::min(text.find_first_of(" \n\t", begin), text.size());
      words.push_back(text.substr(begin, end - begin));
      begin = end;
    }
    return words;
  }

  float number(Node node, std::string_view word) const {
    float value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    if (error != std::errc() || end != word.data() + word.size())
      fail(node, str("\"", word, "\" is no number"));
    return value;
  }

  Vec2 point(Node node, const char* attribute, Vec2 otherwise) const {
    const auto given = words(node.attribute(attribute).value());
    if (given.empty()) return otherwise;
    const float x = number(node, given[0]);
    return {x, given.size() > 1 ? number(node, given[1]) : x};
  }

  Color color(Node node, std::string_view word) const {
    Color color;
    if (!Color::parse(word, color)) fail(node, str("\"", word, "\" is no colour"));
    return color;
  }

  template <class List>
  int numbered(Node node, const List& all, std::string_view name, const char* kind) const {
    for (size_t i = 0; i < all.size(); ++i)
      if (nameOf(all[i]) == name) return int(i);
    fail(node, str("there is no ", kind, " \"", name, "\""));
  }
  template <class T>
  static const std::string& nameOf(const T& named) {
    if constexpr (std::is_same_v<T, std::string>)
      return named;
    else
      return named.name;
  }

  // --- The build ---

  Skeleton::Stance stance(Node node) const {
    return {point(node, "at", {}), node.attribute("turn").as_float(), point(node, "scale", {1, 1})};
  }

  void readBones(Node around, int parent) {
    for (Node bone : around.children("bone")) {
      made->bones.push_back({bone.attribute("name").value(), parent, stance(bone)});
      readBones(bone, int(made->bones.size()) - 1);
    }
  }

  // A skin puts its pictures in the place of the plain ones, so it can name no others.
  void readPictures(Node around, Skeleton::Skin& skin) {
    for (Node node : around.children("picture")) {
      const std::string name = node.attribute("name").value();
      if (&skin == &made->skins[""]) {
        pictures.push_back(name);
        skin.emplace_back();
      }
      Skeleton::Picture& picture = skin[numbered(node, pictures, name, "picture")];
      const std::string sprite = node.attribute("sprite").value();
      if (sprite.empty()) continue;  // only some skins have it
      picture.sprite = Assets::sprite(sprite);
      if (!picture.sprite) fail(node, str("there is no sprite \"", sprite, "\""));
      const Vec2 size = point(node, "size", picture.sprite->size);
      picture.place = placeOf(stance(node));
      picture.where = {-size.x * picture.sprite->pivot.x, -size.y * picture.sprite->pivot.y, size.x, size.y};
    }
  }

  int pictureNumber(Node node, std::string_view name) const {
    return name == "none" ? -1 : numbered(node, pictures, name, "picture");
  }

  // A slot shows the picture of its own name, on the bone of that name, unless it says otherwise.
  void readSlot(Node node) {
    const std::string name = node.attribute("name").value();
    Skeleton::Show rest;
    rest.picture = pictureNumber(node, node.attribute("picture").as_string(name.c_str()));
    if (auto given = node.attribute("color")) rest.color = color(node, given.value());
    rest.z = float(made->slots.size());
    const int bone = numbered(node, made->bones, node.attribute("bone").as_string(name.c_str()), "bone");
    made->slots.push_back({name, bone, rest});
  }

  // --- Animations ---

  // "0 25  0.5 -25": a time and a value of `width` words, again and again.
  template <class T, class Value>
  Keys<T> keys(Node node, const char* attribute, size_t width, Value value) {
    Keys<T> keys;
    keys.even = node.attribute("even").as_bool();
    const auto given = words(node.attribute(attribute).value());
    if (given.size() % (width + 1)) fail(node, str(attribute, " needs a time and a value for each key"));
    for (size_t i = 0; i < given.size(); i += width + 1) {
      keys.times.push_back(number(node, given[i]));
      keys.values.push_back(value(&given[i + 1]));
      if (i > 0 && keys.times.back() <= keys.times[keys.times.size() - 2])
        fail(node, str("the times of ", attribute, " must rise"));
      length = std::max(length, keys.times.back());
    }
    return keys;
  }

  void readAnimation(Node node) {
    Skeleton::Animation animation;
    if (const auto like = node.attribute("like"))  // what follows is added to that one
      animation = made->animations[numbered(node, made->animations, like.value(), "animation")];
    animation.name = node.attribute("name").value();
    length = animation.length;
    auto one = [this, node](const std::string_view* word) { return number(node, *word); };
    auto two = [this, node](const std::string_view* word) {
      return Vec2{number(node, word[0]), number(node, word[1])};
    };
    for (Node moves : node.children("bone"))
      animation.bones.push_back({numbered(moves, made->bones, moves.attribute("name").value(), "bone"),
                                 keys<Vec2>(moves, "at", 2, two), keys<float>(moves, "turn", 1, one),
                                 keys<Vec2>(moves, "scale", 2, two)});
    for (Node moves : node.children("slot"))
      animation.slots.push_back(
          {numbered(moves, made->slots, moves.attribute("name").value(), "slot"),
           keys<int>(moves, "picture", 1, [&](auto word) { return pictureNumber(moves, *word); }),
           keys<Color>(moves, "color", 1, [&](auto word) { return color(moves, *word); }),
           keys<float>(moves, "z", 1, one)});
    animation.length = node.attribute("length").as_float(length);
    made->animations.push_back(std::move(animation));
  }

  // --- The space it takes ---

  void include(const Skeleton::Pose& pose) {
    for (const auto& [name, skin] : made->skins)
      made->each(pose, skin, [&](const Skeleton::Picture& picture, const Affine& place, Color) {
        const Rect more = place.bounds(picture.where);
        Rect& all = made->bounds;
        if (all.w <= 0) return void(all = more);
        const float right = std::max(all.right(), more.right()), top = std::max(all.top(), more.top());
        all.x = std::min(all.x, more.x), all.y = std::min(all.y, more.y);
        all.w = right - all.x, all.h = top - all.y;
      });
  }

  void measure() {
    constexpr int looks = 12;
    Skeleton::Pose pose;
    made->rest(pose);
    include(pose);
    for (const Skeleton::Animation& animation : made->animations)
      for (int i = 0; i <= looks; ++i) {
        made->rest(pose);
        made->apply(animation, animation.length * float(i) / looks, pose);
        include(pose);
      }
  }

  const TemplateFile file;
  const std::string& text;
  const std::shared_ptr<Skeleton> made = std::make_shared<Skeleton>();
  std::vector<std::string> pictures;
  float length = 0;  // of the animation that is being read
};

std::shared_ptr<const Skeleton> loadSkeleton(const std::string& address) {
  const auto bytes = Assets::bytes(address);
  return bytes ? SkeletonReader(address, *bytes).read() : nullptr;
}

const bool filed = Assets::filed<Skeleton>(&loadSkeleton);

}  // namespace
