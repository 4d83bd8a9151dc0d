// Templates and scenes, out of what has been packed.
#include <algorithm>
#include <map>

#include "engine/assets.h"
#include "engine/scene.h"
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

// Objects are made on the main thread only, but their pictures can be read before. The packer has listed them
// in the first element.
void readPictures(const std::string& address) {
  const auto bytes = Assets::bytes(address);
  if (!bytes) return;
  constexpr std::string_view mark = " uses=\"";
  const std::string_view first = std::string_view(*bytes).substr(0, bytes->find('>'));
  const size_t found = first.find(mark);
  if (found == first.npos) return;
  const size_t begin = found + mark.size();
  for (const std::string& atlas :
       listPieces(std::string(first.substr(begin, first.find('"', begin) - begin))))
    Assets::load<Atlas>(atlas);
}

// Stands for a scene whose pictures have been read.
struct SceneReady {};
std::shared_ptr<const SceneReady> readScene(const std::string& address) {
  readPictures(address);
  return std::make_shared<SceneReady>();
}

std::string sceneAddress(const std::string& name) {
  return "Scene/" + name + ".scene";
}

bool isReady(const std::string& name) {
  static std::map<std::string, Assets::Later<SceneReady>> reading;
  const auto known = reading.find(name);
  if (known == reading.end())
    reading.emplace(name, Assets::loadLater<SceneReady>(sceneAddress(name)));
  else if (known->second.over())
    return reading.erase(known), true;
  return false;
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
