#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets.h"
#include "engine/component.h"

// The game's way to the content: scenes, templates, pictures and texts by their addresses.
class AALoader : public Component {
 public:
  using Action = std::function<void()>;
  using Progress = std::function<void(float)>;

  static Ref<AALoader> loader;
  static AALoader& Loader();

  // Opens what earlier runs have downloaded; at once when that is done.
  void init(Action onComplete, Action onFailed = nullptr);

  template <class T>
  std::shared_ptr<const T> LoadAsset(const std::string& path) {
    return Assets::load<T>(path);
  }
  // "Assets/…/MapScene.unity" is the scene MapScene.
  void LoadSceneAsync(std::string path, bool added = false, bool active = true, Progress progress = nullptr,
                      Action OnComplete = nullptr);

  void created() override;
  static void members(Class&);

 private:
  Routine initialise(Action onComplete, Action onFailed);
  Routine LoadScene(std::string path, bool added, bool active, Progress progress, Action OnComplete);

  bool initover = false;
};
