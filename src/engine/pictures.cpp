// Sprites and whole pictures, out of what has been packed.
#include <nlohmann/json.hpp>

#include "engine/app.h"
#include "engine/assets.h"
#include "engine/texture.h"

using nlohmann::json;

namespace {

constexpr std::string_view artFolder = "Art/", atlasEnding = ".spriteatlas", pictureEnding = ".png";

Vec2 point(const json& two) {
  return {two.at(0), two.at(1)};
}

Sprite readSprite(const std::string& name, const json& about,
                  const std::vector<std::shared_ptr<Texture>>& pages) {
  auto data = std::make_shared<SpriteData>();
  data->name = name;
  data->texture = pages.at(about.at("page"));
  const json& area = about.at("area");
  data->area = {area.at(0), area.at(1), area.at(2), area.at(3)};
  data->size = point(about.at("size"));
  if (about.contains("pivot")) data->pivot = point(about["pivot"]);
  if (about.contains("border")) {
    const json& border = about["border"];
    data->left = border.at(0), data->top = border.at(1);
    data->right = border.at(2), data->bottom = border.at(3);
  }
  if (about.contains("outline"))
    for (const json& corner : about["outline"]) data->outline.push_back(point(corner));
  return Sprite(std::move(data));
}

// With the levels in which it is usually drawn: they take long, and this may be a thread that has the time.
std::shared_ptr<Texture> readTexture(const std::string& address) {
  const auto bytes = Assets::bytes(address);
  const auto texture = bytes ? Texture::fromPng(*bytes) : nullptr;
  if (texture && !App::headless()) texture->pixels(std::min(2, texture->levelCount() - 1));
  return texture;
}

std::shared_ptr<const Texture> loadTexture(const std::string& address) {
  return readTexture(address);
}

// The ending may be left out.
std::shared_ptr<const Atlas> loadAtlas(const std::string& written) {
  const std::string address = written.ends_with(atlasEnding) ? written : str(written, atlasEnding);
  const auto bytes = Assets::bytes(address);
  if (!bytes) return nullptr;
  const json about = json::parse(*bytes);
  std::vector<std::shared_ptr<Texture>> pages;
  for (int i = 0; i < about.at("pages"); ++i) {
    pages.push_back(readTexture(str(address, "/", i, pictureEnding)));
    if (!pages.back()) return nullptr;
  }
  auto atlas = std::make_shared<Atlas>();
  for (const auto& [name, sprite] : about.at("sprites").items())
    atlas->sprites[name] = readSprite(name, sprite, pages);
  return atlas;
}

// "Art/UI/Common/board.png" is the sprite "UI/Common/board".
std::string shortened(std::string_view address) {
  if (address.starts_with(artFolder)) address.remove_prefix(artFolder.size());
  if (address.ends_with(pictureEnding)) address.remove_suffix(pictureEnding.size());
  return std::string(address);
}

std::shared_ptr<const Sprite> loadSprite(const std::string& address) {
  const std::string plain = shortened(address);
  const size_t slash = plain.rfind('/');
  if (slash != plain.npos) {
    const std::string atlas = str(artFolder, plain.substr(0, slash), atlasEnding);
    if (Assets::exists(atlas))
      if (const auto loaded = Assets::load<Atlas>(atlas))
        if (Sprite found = loaded->get(plain.substr(slash + 1))) return std::make_shared<Sprite>(found);
  }
  const std::string picture = str(artFolder, plain, pictureEnding);
  if (!Assets::exists(picture)) return Log::error("there is no picture ", address), nullptr;
  const auto texture = std::const_pointer_cast<Texture>(Assets::load<Texture>(picture));
  return texture ? std::make_shared<Sprite>(texture) : nullptr;
}

std::shared_ptr<const std::string> loadText(const std::string& address) {
  return Assets::bytes(address);
}

std::shared_ptr<const json> loadJson(const std::string& address) {
  const auto bytes = Assets::bytes(address);
  return bytes ? std::make_shared<json>(json::parse(*bytes)) : nullptr;
}

const bool filed = Assets::filed<Texture>(&loadTexture) && Assets::filed<Atlas>(&loadAtlas) &&
                   Assets::filed<Sprite>(&loadSprite) && Assets::filed<std::string>(&loadText) &&
                   Assets::filed<json>(&loadJson);

}  // namespace

Sprite Atlas::get(const std::string& name) const {
  const auto found = sprites.find(name);
  return found == sprites.end() ? Sprite() : found->second;
}

Sprite Assets::sprite(const std::string& address) {
  const auto found = load<Sprite>(address);
  return found ? *found : Sprite();
}

void Read<Sprite>::into(Sprite& out, const Source& source) {
  const std::string address = source.text();
  out = Assets::sprite(address);
  if (!out && !address.empty()) source.fail("there is no picture \"" + address + "\"");
}
