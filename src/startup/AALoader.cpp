#include "startup/AALoader.h"

#include "core/OrlDebug.h"
#include "engine/catalogue.h"
#include "engine/scene.h"

MEMBERS(AALoader, Component)

Ref<AALoader> AALoader::loader;

AALoader& AALoader::Loader() {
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

Routine AALoader::initialise(Action onComplete, Action onFailed) {
  const Catalogue::Task opening = Catalogue::initialise();
  co_await opening;
  initover = opening.status() == TaskStatus::Succeeded;
  if (!initover) OrlDebug::LogError("AALoader init error " + opening.failure());
  if (const Action& next = initover ? onComplete : onFailed) next();
}

void AALoader::LoadSceneAsync(std::string path, bool added, bool active, Progress progress,
                              Action OnComplete) {
  LoadScene(std::move(path), added, active, std::move(progress), std::move(OnComplete));
}

Routine AALoader::LoadScene(std::string path, bool added, bool active, Progress progress, Action OnComplete) {
  OrlDebug::Log("=====> path?? " + path);
  SceneLoad load = Scene::loadLater(std::filesystem::path(path).stem(), added);
  load.allowActivation(active);
  while (!load.over()) {
    if (progress) progress(load.progress());
    co_await nextFrame();
  }
  if (load.failed()) co_return;
  if (OnComplete) OnComplete();
  if (progress) progress(1);
}
