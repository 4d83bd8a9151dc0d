#include "engine/pack/check.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <pugixml.hpp>
#include <set>

#include "engine/assets.h"
#include "engine/log.h"
#include "engine/template.h"
#include "engine/texture.h"

namespace {

// Templates are checked with the names and sizes of sprites; reading all pages would take long.
class KnownPictures {
 public:
  void add(const PackedFile& file) {
    if (file.type == "png") addWhole(file);
    if (file.type == "spriteatlas") addAtlas(file);
  }

  // What holds the sprites of a tree.
  void collect(const SceneObject& object, std::set<std::string>& used) const {
    for (const auto& component : object.components())
      for (const Member* member : component->type().fields()) {
        if (member->type != &typeOps<Sprite>()) continue;
        const Sprite& sprite = *static_cast<Sprite*>(member->field(component.get()));
        const auto owner = sprite ? owners.find(sprite->texture.get()) : owners.end();
        if (owner != owners.end()) used.insert(owner->second);
      }
    for (int i = 0; i < object.childCount(); ++i) collect(object.child(i), used);
  }

 private:
  void addWhole(const PackedFile& file) {
    const std::shared_ptr<const Texture> texture = Texture::fromPng(file.bytes);
    owners[texture.get()] = file.address;
    Assets::provide<Texture>(file.address, texture);
  }

  void addAtlas(const PackedFile& file) {
    const auto blank = Texture::blank(1, 1);
    owners[blank.get()] = file.address;
    auto atlas = std::make_shared<Atlas>();
    const auto about = nlohmann::json::parse(file.bytes);
    for (const auto& [name, sprite] : about["sprites"].items()) {
      SpriteData data;
      data.name = name;
      data.texture = blank;
      data.size = {sprite["size"][0], sprite["size"][1]};
      atlas->sprites[name] = Sprite(std::make_shared<SpriteData>(data));
    }
    Assets::provide<Atlas>(file.address, atlas);
  }

  std::map<const Texture*, std::string> owners;
};

// What is read along with a template: pictures, and the templates that it names, which name others.
class Uses {
 public:
  void add(const PackedFile& file, std::set<std::string> pictures) {
    Named& own = all[file.address] = {std::move(pictures), {}};
    pugi::xml_document document;
    document.load_string(file.bytes.c_str());
    for (const pugi::xpath_node& found : document.select_nodes("//@*"))
      for (const std::string& value : listPieces(found.attribute().value())) {
        for (const char* shown : {".spriteatlas", ".asset", ".font"})
          if (value.ends_with(shown)) own.pictures.insert(value);
        if (std::string_view(found.attribute().name()) == "template" || value.ends_with(".prefab"))
          own.templates.push_back(templateAddress(value));
      }
  }

  // Written into the first element, each after what it uses itself.
  void note(PackedFile& file) const {
    std::vector<std::string> list;
    std::set<std::string> known;
    follow(file.address, list, known);
    pugi::xml_document document;
    if (list.size() < 2 || !document.load_string(file.bytes.c_str())) return;
    list.pop_back();  // the file itself
    std::string text;
    for (const std::string& one : list) text += (text.empty() ? "" : ";") + one;
    const pugi::xml_node first = document.document_element();
    file.bytes.insert(size_t(first.offset_debug()) + std::string_view(first.name()).size(),
                      str(" uses=\"", text, "\""));
  }

 private:
  struct Named {
    std::set<std::string> pictures;
    std::vector<std::string> templates;
  };

  void follow(const std::string& address, std::vector<std::string>& list,
              std::set<std::string>& known) const {
    const auto named = all.find(address);
    if (named == all.end() || !known.insert(address).second) return;
    for (const std::string& picture : named->second.pictures)
      if (known.insert(picture).second) list.push_back(picture);
    for (const std::string& inner : named->second.templates) follow(inner, list, known);
    list.push_back(address);
  }

  std::map<std::string, Named> all;
};

}  // namespace

std::vector<std::string> checkTemplates(std::vector<PackedFile>& files) {
  static KnownPictures& pictures = *new KnownPictures;  // what was packed before stays known
  static Uses& uses = *new Uses;
  for (const PackedFile& file : files) {
    Assets::provide<std::string>(file.address, std::make_shared<std::string>(file.bytes));
    pictures.add(file);
  }
  std::vector<std::string> problems;
  const auto note = [&](const std::string& problem) {
    if (std::ranges::find(problems, problem) == problems.end()) problems.push_back(problem);
  };
  // What a template uses and can't be read.
  const auto reading = Log::subscribe(Log::On::WritingThread, [&](const LogEntry& entry) {
    if (entry.type == LogType::Exception) note(entry.text);
  });
  for (PackedFile& file : files) {
    if (file.type != "prefab" && file.type != "scene") continue;
    const TemplateReports reports(note);
    const std::shared_ptr<const SceneObject> made = file.type == "prefab"
                                                        ? Assets::load<SceneObject>(file.address)
                                                        : readTemplate(file.address, file.bytes, problems);
    std::set<std::string> used;
    if (made) pictures.collect(*made, used);
    uses.add(file, std::move(used));
  }
  for (PackedFile& file : files)
    if (file.type == "prefab" || file.type == "scene") uses.note(file);
  return problems;
}
