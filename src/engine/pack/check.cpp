#include "engine/pack/check.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <pugixml.hpp>
#include <set>

#include "engine/assets.h"
#include "engine/template.h"
#include "engine/texture.h"

namespace {

// Templates are checked with the names and sizes of sprites; reading all pages would take long.
class KnownAtlases {
 public:
  void add(const PackedFile& file) {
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

  // The atlases of all sprites in a tree.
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
  std::map<const Texture*, std::string> owners;
};

void noteUses(PackedFile& file, const std::set<std::string>& used) {
  pugi::xml_document document;
  if (used.empty() || !document.load_string(file.bytes.c_str())) return;
  const pugi::xml_node first = document.document_element();
  std::string list;
  for (const std::string& atlas : used) list += (list.empty() ? "" : ";") + atlas;
  file.bytes.insert(size_t(first.offset_debug()) + std::string_view(first.name()).size(),
                    str(" uses=\"", list, "\""));
}

}  // namespace

std::vector<std::string> checkTemplates(std::vector<PackedFile>& files) {
  static KnownAtlases& atlases = *new KnownAtlases;  // what was packed before stays known
  for (const PackedFile& file : files) {
    Assets::provide<std::string>(file.address, std::make_shared<std::string>(file.bytes));
    if (file.type == "spriteatlas") atlases.add(file);
  }
  std::vector<std::string> problems;
  auto note = [&](const std::string& problem) { problems.push_back(problem); };
  for (PackedFile& file : files) {
    if (file.type != "prefab" && file.type != "scene") continue;
    const TemplateReports reports(note);
    const std::shared_ptr<const SceneObject> made = file.type == "prefab"
                                                        ? Assets::load<SceneObject>(file.address)
                                                        : readTemplate(file.address, file.bytes, problems);
    std::set<std::string> used;
    if (made) atlases.collect(*made, used);
    noteUses(file, used);
  }
  return problems;
}
