// Templates and scenes, out of what has been packed.
#include <algorithm>
#include <map>

#include "engine/assets.h"
#include "engine/pack/cache.h"
#include "engine/scene.h"
#include "engine/skeleton.h"
#include "engine/template.h"

namespace {

TemplateReports::Handler reports;
int unread = 0;  // what is packed and couldn't be read

// One that lacks another is none either: it would be kept, though the other may be there the next time.
std::unique_ptr<SceneObject> read(const std::string& address) {
  const auto bytes = Assets::bytes(address);
  if (!bytes) return unread += Assets::exists(address), nullptr;
  const int before = unread;
  std::vector<std::string> problems;
  auto made = readTemplate(address, *bytes, problems);
  for (const std::string& problem : problems) reports ? reports(problem) : Log::error(problem);
  return unread == before ? std::move(made) : nullptr;
}

std::shared_ptr<const SceneObject> loadTemplate(const std::string& address) {
  static std::vector<std::string> open;
  if (std::find(open.begin(), open.end(), address) != open.end())
    return Log::error(address, " contains itself"), nullptr;
  open.push_back(address);
  std::shared_ptr<const SceneObject> made;
  guarded([&] { made = read(address); });
  open.pop_back();
  return made;
}

// What the packer has listed in the first element: the pictures and other templates that are read along.
std::vector<std::string> usedBy(const std::string& address) {
  const auto bytes = Assets::bytes(address);
  if (!bytes) return {};
  constexpr std::string_view mark = " uses=\"";
  const size_t found = bytes->find(mark);  // a comment may stand before the first element
  if (found == bytes->npos) return {};
  const size_t begin = found + mark.size();
  return listPieces(bytes->substr(begin, bytes->find('"', begin) - begin));
}

// Objects are made on the main thread only, but what they show can be read before.
void readUsed(const std::string& used) {
  if (used.ends_with(".spriteatlas")) Assets::load<Atlas>(used);
  if (used.ends_with(".png")) Assets::load<Texture>(used);
  if (used.ends_with(".asset")) Assets::load<Skeleton>(used);
  if (used.ends_with(".font")) Assets::load<std::string>(used);  // to be opened out of it
}

void readPictures(const std::string& address) {
  for (const std::string& used : usedBy(address)) readUsed(used);
}

// Stands for a scene whose pictures have been read: so many that all processors share them.
struct SceneReady {};
std::shared_ptr<const SceneReady> readScene(const std::string& address) {
  const std::vector<std::string> all = usedBy(address);
  inParallel(all.size(), [&](size_t i) { readUsed(all[i]); });
  return std::make_shared<SceneReady>();
}

std::string sceneAddress(const std::string& name) {
  return "Scene/" + name + ".scene";
}

// The templates of a scene are made one after the other, since no frame has the time for all.
bool isReady(const std::string& name) {
  struct Parts {
    Assets::Later<SceneReady> pictures;
    std::vector<Assets::Later<SceneObject>> templates;
  };
  static std::map<std::string, Parts> reading;
  const auto known = reading.find(name);
  if (known == reading.end()) {
    const std::string address = sceneAddress(name);
    Parts& parts = reading.emplace(name, Parts{Assets::loadLater<SceneReady>(address), {}}).first->second;
    for (const std::string& used : usedBy(address))
      if (used.ends_with(".prefab")) parts.templates.push_back(Assets::loadLater<SceneObject>(used));
    return false;
  }
  const auto over = [](const auto& part) { return part.over(); };
  if (!over(known->second.pictures) || !std::ranges::all_of(known->second.templates, over)) return false;
  reading.erase(known);
  return true;
}

const bool filed =
    Assets::filed<SceneObject>(&loadTemplate, &readPictures) && Assets::filed<SceneReady>(&readScene);

const bool scenes = [] {
  Scene::setMaker([](const std::string& name) { return read(sceneAddress(name)); }, &isReady);
  return true;
}();

}  // namespace

std::string templateAddress(const std::string& written) {
  if (written.empty() || written.ends_with(".prefab")) return written;
  return "Prefab/" + written + ".prefab";
}

std::unique_ptr<SceneObject> copyOfTemplate(const std::string& written) {
  const std::string address = templateAddress(written);
  const SceneObject* model = Assets::exists(address) ? Assets::prefab(address) : nullptr;
  return model ? copyOutside(*model) : nullptr;
}

Found<SceneObject> Assets::prefab(const std::string& address) {
  return Found(const_cast<SceneObject*>(load<SceneObject>(address).get()));
}

TemplateReports::TemplateReports(Handler handler) {
  reports = std::move(handler);
}
TemplateReports::~TemplateReports() {
  reports = nullptr;
}
