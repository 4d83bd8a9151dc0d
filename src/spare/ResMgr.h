/*
 * Loads assets by address, at once or later, and shares one path for the result: address builds
 * the place to read, made turns the asset into what the caller gets. Later loads are polled
 * through MonoMgr.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets.h"
#include "spare/MonoMgr.h"

// What lies beside the program in Package/, by its address. A template, "UI/Canvas", gives a new object.
class ResMgr : public BaseManager<ResMgr> {
 public:
  template <class T>
  using Loaded =
      std::conditional_t<std::is_same_v<T, SceneObject>, Ref<SceneObject>, std::shared_ptr<const T>>;

  template <class T>
  Loaded<T> Load(const std::string& name) {
    return made<T>(Assets::load<T>(address<T>(name)));
  }
  // Asks once a frame whether the load is over, then calls back once and ends the coroutine. The
  // callback must not be empty.
  template <class T>
  void LoadAsync(const std::string& name, std::function<void(Loaded<T>)> callback) {
    MonoMgr::GetInstance().StartCoroutine([load = Assets::loadLater<T>(address<T>(name)), callback] {
      if (load.over()) callback(made<T>(load.result()));
      return !load.over();
    });
  }
  static void members(Class&);

 private:
  // For a SceneObject "UI/Canvas" becomes "Prefab/UI/Canvas.prefab"; other types use the name as
  // it stands.
  template <class T>
  static std::string address(const std::string& name) {
    return std::is_same_v<T, SceneObject> ? "Prefab/" + name + ".prefab" : name;
  }
  // A template is copied for each caller, other assets are shared; a null asset stays null.
  template <class T>
  static Loaded<T> made(const std::shared_ptr<const T>& asset) {
    if constexpr (std::is_same_v<T, SceneObject>)
      return asset ? Loaded<T>(copy(*asset)) : nullptr;
    else
      return asset;
  }
};
