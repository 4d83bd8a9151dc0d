/*
 * Opens the catalogue, downloads groups, loads scenes and releases assets for the whole game
 * through one kept component. The groups map links each loaded address to its group; loading fills
 * it and releasing empties it, so releasing by group reaches only what was recorded there.
 */
#include "startup/AALoader.h"

#include "core/OrlDebug.h"
#include "core/parse.h"
#include "engine/catalogue.h"
#include "engine/scene.h"

MEMBERS(AALoader, Component)

Ref<AALoader> AALoader::loader;

AALoader& AALoader::Loader() {
  // Adding the component runs created, which sets loader; the next line relies on that.
  if (!loader) Scene::keptRoot().addChild("AALoader").add<AALoader>();
  return *loader;
}

void AALoader::created() {
  loader = this;
  Scene::keep(object());
}

void AALoader::init(Action onComplete, Action onFailed) {
  if (initover) return onComplete();
  initialise(std::move(onComplete), std::move(onFailed));
}

// A failure leaves initover false, so a later init tries again.
Routine AALoader::initialise(Action onComplete, Action onFailed) {
  const Catalogue::Task opening = Catalogue::initialise();
  co_await opening;
  initover = opening.status() == TaskStatus::Succeeded;
  if (!initover) OrlDebug::LogError("AALoader init error " + opening.failure());
  if (const Action& next = initover ? onComplete : onFailed) next();
}

// --- Groups ---

void AALoader::LoadGroup(std::string groupName, Action callback) {
  downloadGroup(std::move(groupName), std::move(callback));
}

// The callback comes after a failed download too; only the log tells the status.
Routine AALoader::downloadGroup(std::string groupName, Action callback) {
  const Catalogue::Task download = Catalogue::download({groupName});
  co_await download;
  OrlDebug::Log(str("========> load group over-> ", groupName, " ", enumName(download.status())));
  if (callback) callback();
}

void AALoader::ReleaseAsset(const std::string& path) {
  Assets::release(path);
  groups.erase(path);
}

void AALoader::ReleaseGroupAsset(const std::string& group) {
  // Walks over a copy, because ReleaseAsset erases from groups and would disturb the loop and the
  // address it was given.
  for (const auto& [address, itsGroup] : OrderedMap(groups))
    if (itsGroup == group) {
      OrlDebug::Log("========》 release group " + address);
      ReleaseAsset(address);
    }
}

void AALoader::ReleaseAllAsset() {
  for (const auto& [address, group] : OrderedMap(groups)) ReleaseAsset(address);
}

// The case of the path does not matter. "Map/Prov_12/a.png" gives "prov_12", while
// "map/prov_1/a.png" lacks the second digit and gives "common". Only without "prov_" is "luatxt"
// looked for, and it wins over a leading "estore".
std::string AALoader::GetGroupNameByPath(const std::string& pAssetPath) {
  const std::string path = lowered(pAssetPath);
  const std::string rest = path.starts_with("estore") ? "estore" : "common";
  const size_t province = path.find("prov_");
  if (province == path.npos) return path.find("luatxt") != path.npos ? "luatxt" : rest;
  // Seven characters are "prov_" and two digits; a path that ends sooner gives a shorter name,
  // which digit allows for.
  const std::string name = path.substr(province, 7);
  auto digit = [&name](size_t at) { return at < name.size() && name[at] >= '0' && name[at] <= '9'; };
  return digit(5) && digit(6) ? name : rest;
}

// --- Scenes ---

void AALoader::LoadSceneAsync(std::string path, bool added, bool active, Progress progress, Action OnComplete,
                              Action OnFailed) {
  LoadScene(std::move(path), added, active, std::move(progress), std::move(OnComplete), std::move(OnFailed));
}

Routine AALoader::LoadScene(std::string path, bool added, bool active, Progress progress, Action OnComplete,
                            Action OnFailed) {
  OrlDebug::Log("=====> path?? " + path);
  SceneLoad load = Scene::loadLater(std::filesystem::path(path).stem(), added);
  load.allowActivation(active);
  while (!load.over()) {
    if (progress) progress(load.progress());
    co_await nextFrame();
  }
  // A failed load ends here, without OnComplete or the final progress.
  if (load.failed() && OnFailed) OnFailed();
  if (load.failed()) co_return;
  if (OnComplete) OnComplete();
  // The full progress is told after OnComplete, so what progress uses must still exist then.
  if (progress) progress(1);
}
