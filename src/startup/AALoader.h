#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/orderedMap.h"
#include "engine/assets.h"
#include "engine/catalogue.h"
#include "engine/component.h"

// The game's way to the content: scenes, templates, pictures and texts by their addresses. What has been
// loaded is kept until its group is released. Callbacks get "success" and what was loaded; a load that fails
// calls nothing, and may be tried again.
class AALoader : public Component {
 public:
  using Action = std::function<void()>;
  using Progress = std::function<void(float)>;
  template <class T>
  using Loaded = std::function<void(std::string, std::shared_ptr<const T>)>;
  template <class T>
  using AllLoaded = std::function<void(std::string, std::vector<std::shared_ptr<const T>>)>;

  static Ref<AALoader> loader;
  static AALoader& Loader();

  // Opens what earlier runs have downloaded; at once when that is done.
  void init(Action onComplete, Action onFailed = nullptr);

  template <class T>
  std::shared_ptr<const T> LoadAsset(const std::string& path);
  // At once when it is there already; only then there is progress to tell.
  template <class T>
  void LoadAssetAsync(std::string path, Progress progress, Loaded<T> callback);
  // Everything below one label, such as "audio_se" for the folder audio/se.
  template <class T>
  void LoadGroupAssets(std::string group, AllLoaded<T> callback) {
    LoadAssets<T>(std::move(group), std::move(callback));
  }
  void LoadGroup(std::string groupName, Action callback);  // downloads it, no more
  // "Assets/…/MapScene.unity" is the scene MapScene.
  void LoadSceneAsync(std::string path, bool added = false, bool active = true, Progress progress = nullptr,
                      Action OnComplete = nullptr, Action OnFailed = nullptr);

  void ReleaseAsset(const std::string& path);
  void ReleaseGroupAsset(const std::string& group);
  void ReleaseAllAsset();

  // The group that an address belongs to: one of the numbered provinces "prov_12", the scripts or the rest.
  static std::string GetGroupNameByPath(const std::string& pAssetPath);

  void created() override;
  static void members(Class&);

 private:
  Routine initialise(Action onComplete, Action onFailed);
  template <class T>
  Routine Load(std::string path, Loaded<T> callback);
  template <class T>
  Routine LoadAssets(std::string group, AllLoaded<T> callback);
  Routine downloadGroup(std::string groupName, Action callback);
  Routine LoadScene(std::string path, bool added, bool active, Progress progress, Action OnComplete,
                    Action OnFailed);

  bool initover = false;
  OrderedMap<std::string, std::string> groups;  // of what has been loaded here, by address
};

template <class T>
std::shared_ptr<const T> AALoader::LoadAsset(const std::string& path) {
  auto asset = Assets::load<T>(path);
  if (asset) groups[path] = GetGroupNameByPath(path);
  return asset;
}

template <class T>
void AALoader::LoadAssetAsync(std::string path, Progress progress, Loaded<T> callback) {
  if (!groups.contains(path)) return void(Load<T>(std::move(path), std::move(callback)));
  if (progress) progress(1);
  if (callback) callback("success", Assets::load<T>(path));
}

template <class T>
Routine AALoader::Load(std::string path, Loaded<T> callback) {
  const auto asset = co_await Assets::loadLater<T>(path);
  if (!asset) co_return;
  groups[path] = GetGroupNameByPath(path);
  if (callback) callback("success", asset);
}

template <class T>
Routine AALoader::LoadAssets(std::string group, AllLoaded<T> callback) {
  const std::vector<std::string> addresses = Catalogue::list(group);
  std::vector<Assets::Later<T>> loads;
  for (const std::string& address : addresses) loads.push_back(Assets::loadLater<T>(address));
  co_await until(
      [&] { return std::all_of(loads.begin(), loads.end(), [](auto& one) { return one.over(); }); });

  std::vector<std::shared_ptr<const T>> all;
  for (size_t i = 0; i < loads.size(); ++i) {
    if (!loads[i].result()) continue;
    groups[addresses[i]] = group;
    all.push_back(loads[i].result());
  }
  if (!all.empty() && callback) callback("success", std::move(all));
}
