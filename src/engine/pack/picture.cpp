#include "engine/pack/picture.h"

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <pugixml.hpp>

#include "engine/batcher.h"
#include "engine/log.h"
#include "engine/pack/emoji.h"
#include "engine/texture.h"

namespace {

constexpr float emojiCanvas = 136;  // emoji are up to this wide, and lie in a square

// "{color:#8CCB3F}" becomes the layer's value of color, or what stands behind the colon.
std::string fillPlaces(const std::string& svg, const SpriteLayer& layer) {
  std::string filled;
  for (size_t at = 0; at < svg.size();) {
    const size_t open = std::min(svg.find('{', at), svg.size());
    filled.append(svg, at, open - at);
    if (open == svg.size()) break;
    const size_t close = svg.find('}', open), colon = std::min(svg.find(':', open), close);
    if (close == svg.npos) throw std::invalid_argument("a { is left open");
    const auto given = layer.values.find(svg.substr(open + 1, colon - open - 1));
    filled += given != layer.values.end()
                  ? given->second
                  : svg.substr(std::min(colon + 1, close), close - std::min(colon + 1, close));
    at = close + 1;
  }
  return filled;
}

// The values that a drawn part brings for the whole sprite stand at its <svg> element.
SpriteLayer wholeOf(const std::string& svg) {
  pugi::xml_document document;
  if (const auto read = document.load_string(svg.c_str()); !read)
    throw std::invalid_argument(str("the drawing is no SVG: ", read.description()));
  SpriteLayer whole;
  for (const char* name : {"border", "pivot", "show"})
    if (const auto value = document.document_element().attribute(name)) whole.values[name] = value.value();
  return whole;
}

// The smallest part with everything visible in it.
PixelArea visibleArea(const Pixels& pixels) {
  PixelArea area;
  for (int y = 0; y < pixels.height; ++y)
    for (int x = 0; x < pixels.width; ++x)
      if (pixels.at(x, y) >> 24 > 8) area = area | PixelArea{x, y, 1, 1};
  return area;
}

Vec2 pair(const std::vector<float>& numbers, Vec2 otherwise) {
  return numbers.empty() ? otherwise : Vec2{numbers[0], numbers.back()};
}

// Lays a picture onto the canvas, whose origin is its middle; at several places, if it is given some.
void paint(Batcher& painter, const SpriteLayer& layer, const std::shared_ptr<Texture>& texture) {
  const Vec2 natural = texture->size();
  const Vec2 size = pair(layer.numbers("size", 2), natural);
  const auto turn = layer.numbers("turn", 1), fade = layer.numbers("fade", 1);
  const float angle = turn.empty() ? 0 : turn[0] * 3.14159265f / 180, mirror = layer.has("flip") ? -1.f : 1.f;
  Color color;
  if (layer.has("tint") && !Color::parse(layer.values.find("tint")->second, color))
    throw std::invalid_argument("tint is no colour");
  color.a = fade.empty() ? 1 : fade[0];
  const Tint look = layer.has("grey") ? Tint::Grey : layer.has("shape") ? Tint::Silhouette : Tint::Plain;
  for (const Vec2 at : layer.places())
    painter.picture(
        {std::cos(angle) * mirror, std::sin(angle) * mirror, -std::sin(angle), std::cos(angle), at.x, at.y},
        Sprite(texture), {-size.x / 2, -size.y / 2, size.x, size.y}, color, look);
}

}  // namespace

Path pictureIn(const Path& folder, const std::string& name) {
  for (const char* ending : {"", ".png", ".svg"})
    if (const Path file = folder / (name + ending); std::filesystem::is_regular_file(file)) return file;
  return {};
}

Path PictureMaker::fileOf(const std::string& what) const {
  if (std::any_of(what.begin(), what.end(), [](unsigned char c) { return c > 127; }) &&
      what.find('.') == what.npos)
    return {};
  for (const Path& folder : {own, parts})
    if (const Path file = pictureIn(folder, what); !file.empty()) return file;
  throw std::invalid_argument("there is no drawn part and no picture named " + what);
}

std::string PictureMaker::key(const SpriteText& sprite) const {
  std::string all = sprite.text;
  for (const SpriteLayer& layer : sprite.layers)
    if (layer.sprite)
      all += "\n" + key(*layer.sprite);
    else if (const Path file = fileOf(layer.what); !file.empty())
      all += "\n" + readFile(file).value_or("");
  return all;
}

std::string PictureMaker::png(const std::string& svg, const SpriteLayer& layer) const {
  const std::string filled = fillPlaces(svg, layer);
  return cache.get("svg" + filled, [&]() -> PackCache::Parts {
    static std::atomic<int> last = 0;
    const Path file = cache.folder() / str("drawing-", getpid(), "-", ++last);
    const std::string from = file.string() + ".svg", to = file.string() + ".png";
    writeFile(from, filled);
    const bool drawn = runProgram({"rsvg-convert", "--output", to, from});
    const auto bytes = readFile(to);
    std::filesystem::remove(from);
    std::filesystem::remove(to);
    if (!drawn || !bytes) throw std::runtime_error("rsvg-convert can't draw it");
    return {*bytes};
  })[0];
}

// A sprite is shown as large as the one that it is like, unless it has a size of its own.
PictureMaker::Drawn PictureMaker::drawSprite(const SpriteLayer& layer) const {
  Picture picture = make(*layer.sprite);
  SpriteLayer whole;
  const auto say = [&](const char* name, const auto&... numbers) {
    std::string& value = whole.values[name];
    ((value += str(value.empty() ? "" : ",", numbers)), ...);
  };
  say("pivot", picture.pivot.x, picture.pivot.y);
  if (picture.border.size() == 4)
    say("border", picture.border[0], picture.border[1], picture.border[2], picture.border[3]);
  const bool scaled = picture.show != Vec2{float(picture.pixels.width), float(picture.pixels.height)};
  if (scaled && !layer.has("size")) say("show", picture.show.x, picture.show.y);
  return {std::move(picture.pixels), whole};
}

PictureMaker::Drawn PictureMaker::draw(const SpriteLayer& layer) const {
  if (layer.sprite) return drawSprite(layer);
  const Path file = fileOf(layer.what);
  if (file.empty()) {
    const Pixels glyph = drawEmoji(layer.what);
    const int side = int(emojiCanvas);
    return {glyph.cut({(glyph.width - side) / 2, (glyph.height - side) / 2, side, side}), {}};
  }
  const std::string bytes = readFile(file).value_or("");
  if (file.extension() != ".svg") return {Pixels::fromPng(bytes), {}};
  return {Pixels::fromPng(png(bytes, layer)), wholeOf(fillPlaces(bytes, layer))};
}

Picture PictureMaker::make(const SpriteText& sprite) const {
  std::vector<std::shared_ptr<Texture>> layers;
  SpriteLayer whole = sprite.whole;
  for (const SpriteLayer& layer : sprite.layers) {
    Drawn drawn = draw(layer);
    if (layers.empty()) whole.values.merge(drawn.whole.values);
    layers.push_back(std::make_shared<Texture>(std::move(drawn.pixels)));
  }

  const Vec2 first = pair(sprite.layers[0].numbers("size", 2), layers[0]->size());
  const Vec2 canvas = pair(whole.numbers("canvas", 2), first);
  const auto target = Texture::blank(int(std::ceil(canvas.x)), int(std::ceil(canvas.y)));
  const auto renderer = softwareRenderer();
  Batcher painter;
  painter.begin(*renderer, target, target->size());
  painter.look({1, 0, 0, -1, canvas.x / 2, canvas.y / 2}, {0, 0, canvas.x, canvas.y});
  for (size_t i = 0; i < layers.size(); ++i) paint(painter, sprite.layers[i], layers[i]);
  painter.end();

  Picture picture;
  picture.pixels = target->pixels();
  if (whole.has("trim")) picture.pixels = picture.pixels.cut(visibleArea(picture.pixels));
  if (picture.pixels.all.empty()) throw std::invalid_argument("nothing is visible of it");
  const Vec2 size{float(picture.pixels.width), float(picture.pixels.height)};
  const auto show = whole.numbers("show", 2);
  // One number is the width; the height follows.
  picture.show = show.size() == 1 ? size * (show[0] / size.x) : pair(show, size);
  picture.pivot = pair(whole.numbers("pivot", 2), {0.5f, 0.5f});
  picture.border = whole.numbers("border", 4);
  if (picture.border.size() == 1) picture.border.resize(4, picture.border[0]);
  if (picture.border.size() == 2)
    picture.border = {picture.border[0], picture.border[1], picture.border[0], picture.border[1]};
  return picture;
}

// --- Keeping them ---

PackCache::Parts Picture::parts() const {
  std::string about = str(show.x, " ", show.y, " ", pivot.x, " ", pivot.y);
  for (float edge : border) about += str(" ", edge);
  return {about, pixels.png()};
}

Picture Picture::from(const PackCache::Parts& parts) {
  Picture picture;
  std::istringstream about(parts.at(0));
  about >> picture.show.x >> picture.show.y >> picture.pivot.x >> picture.pivot.y;
  for (float edge; about >> edge;) picture.border.push_back(edge);
  picture.pixels = Pixels::fromPng(parts.at(1));
  return picture;
}
