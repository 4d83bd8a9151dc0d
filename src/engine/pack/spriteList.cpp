#include "engine/pack/spriteList.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <utility>

#include "engine/log.h"
#include "engine/pack/picture.h"

namespace fs = std::filesystem;

namespace {

// What the * of a pattern stands for in a name; none when the name doesn't fit.
std::optional<std::string> starIn(const std::string& name, const std::string& pattern) {
  const size_t star = pattern.find('*');
  if (star == pattern.npos) return name == pattern ? std::optional("") : std::nullopt;
  const size_t others = pattern.size() - 1;
  if (name.size() < others || !name.starts_with(pattern.substr(0, star)) ||
      !name.ends_with(pattern.substr(star + 1)))
    return std::nullopt;
  return name.substr(star, name.size() - others);
}

std::string fill(std::string pattern, const std::string& part) {
  const size_t star = pattern.find('*');
  return star == pattern.npos ? pattern : pattern.replace(star, 1, part);
}

// In every picture of the sprite, those of sprites that it is like included.
void sayToAll(SpriteText& sprite, const std::string& name, const std::string& value) {
  for (SpriteLayer& layer : sprite.layers)
    if (layer.sprite) {
      auto inner = std::make_shared<SpriteText>(*layer.sprite);
      sayToAll(*inner, name, value);
      layer.sprite = std::move(inner);
    } else {
      layer.values[name] = value;
    }
  sprite.text += str("\n", name, "=", value);
}

// What a layer says of the sprite as a whole stays with the layer; the rest changes its first picture, and
// "all.snow=…" every one.
std::shared_ptr<const SpriteText> changed(SpriteText sprite, SpriteLayer& layer) {
  constexpr std::array ofWhole{"size", "at", "turn", "flip", "fade", "tint", "grey", "shape"};
  constexpr std::string_view all = "all.";
  for (const auto& [name, value] : std::exchange(layer.values, {})) {
    if (name.starts_with(all)) {
      sayToAll(sprite, name.substr(all.size()), value);
      continue;
    }
    const bool whole = std::ranges::count(ofWhole, name);
    (whole ? layer : sprite.layers[0]).values[name] = value;
    if (!whole) sprite.text += str("\n", name, "=", value);
  }
  return std::make_shared<SpriteText>(std::move(sprite));
}

// "snowy_* = like house_*" makes one of each, "hall, barn = like Map/Houses/*" each like its namesake.
std::vector<SpriteText> takeOver(const SpriteText& line, size_t like, const std::vector<SpriteText>& others) {
  const std::string wanted = Path(line.layers[like].what).filename();
  std::vector<SpriteText> all;
  std::set<std::string> missing(line.names.begin(), line.names.end());
  for (const SpriteText& other : others) {
    std::vector<std::string> names;
    for (const std::string& name : line.names)
      for (const std::string& known : other.names)
        if (const auto part = starIn(known, name.find('*') == name.npos ? fill(wanted, name) : wanted)) {
          names.push_back(fill(name, *part));
          missing.erase(name);
        }
    if (names.empty()) continue;
    SpriteText& made = all.emplace_back(line);
    made.names = std::move(names);
    made.layers[like].sprite = changed(other, made.layers[like]);
  }
  if (!missing.empty())
    throw std::invalid_argument(str(*missing.begin(), ": there is no sprite ", line.layers[like].what));
  return all;
}

// The sprites of another atlas; pictures of its own are then named by their whole path.
std::vector<SpriteText> listOthers(const Path& art, const Path& address, int depth) {
  constexpr int deepest = 4;
  const Path folder = fs::absolute(art / address), file = folder.string() + ".spriteatlas";
  if (!fs::exists(file)) throw std::invalid_argument("there is no atlas " + address.string());
  if (depth > deepest) throw std::invalid_argument(address.string() + " is made of this atlas itself");
  std::vector<SpriteText> all = listSprites(file, art, depth + 1);
  for (SpriteText& sprite : all)
    for (SpriteLayer& layer : sprite.layers)
      if (const Path own = pictureIn(folder, layer.what); !own.empty()) layer.what = own;
  return all;
}

// The pictures beside an atlas, by their names.
std::map<std::string, std::string> picturesIn(const Path& folder) {
  std::map<std::string, std::string> pictures;
  if (fs::is_directory(folder))
    for (const auto& entry : fs::directory_iterator(folder))
      if (entry.path().extension() == ".png" || entry.path().extension() == ".svg")
        pictures[entry.path().stem()] = entry.path().filename();
  return pictures;
}

class Lister {
 public:
  Lister(const Path& file, const Path& art, int depth)
      : art(art), depth(depth), pictures(picturesIn(Path(file).replace_extension())) {}

  std::vector<SpriteText> list(std::vector<SpriteText> lines, int& line) {
    std::set<std::string> described;
    for (const SpriteText& sprite : lines) described.insert(sprite.names.begin(), sprite.names.end());
    for (const auto& [name, picture] : pictures)
      if (!described.contains(name)) add({{name}, {{picture, {}}}, {}, "", 0});
    for (SpriteText& sprite : lines) {
      line = sprite.line;
      add(std::move(sprite));
    }
    return std::move(all);
  }

 private:
  void add(SpriteText sprite) {
    const auto like =
        std::ranges::find_if(sprite.layers, [](const SpriteLayer& one) { return one.like && !one.sprite; });
    if (like != sprite.layers.end()) {
      const Path atlas = Path(like->what).parent_path();
      const auto others = atlas.empty() ? all : listOthers(art, atlas, depth);
      for (SpriteText& one : takeOver(sprite, size_t(like - sprite.layers.begin()), others))
        add(std::move(one));
      return;
    }
    for (const std::string& name : sprite.names) {
      if (!known.insert(name).second) throw std::invalid_argument("there are two sprites named " + name);
      if (const auto drawn = pictures.find(name); drawn != pictures.end())
        sprite.layers = {{drawn->second, {}}};
    }
    all.push_back(std::move(sprite));
  }

  const Path& art;
  const int depth;
  const std::map<std::string, std::string> pictures;
  std::vector<SpriteText> all;
  std::set<std::string> known;
};

}  // namespace

std::vector<SpriteText> listSprites(const Path& file, const Path& art, int depth) {
  int line = 0;
  try {
    return Lister(file, art, depth).list(readSprites(readFile(file).value_or("")), line);
  } catch (const std::exception& problem) {
    throw std::runtime_error(str(file.string(), ":", line ? str(line, ": ") : "", problem.what()));
  }
}
