#pragma once

#include <functional>
#include <string>
#include <utility>

#include "core/AssetsConf.h"
#include "core/BaseManager.h"
#include "core/orderedMap.h"
#include "spare/BasePanel.h"
#include "startup/AALoader.h"
#include "ui/EventTrigger.h"

ENUM(E_UI_Layer, Bot, Mid, Top, System)

// Panels in four layers over everything else, by the names of their templates below Art/UI. For scripts; the
// game's own windows belong to the main screen.
class UIManager : public BaseManager<UIManager> {
 public:
  UIManager();

  template <class T>
  void ShowPanel(std::string panelName, E_UI_Layer layer, std::function<void(T&)> callBack) {
    if (const Ref<BasePanel>* shown = panelDic.get(panelName)) {
      (*shown)->ShowMe();
      if (callBack) callBack(dynamic_cast<T&>(**shown));
      return;
    }
    AALoader::Loader().LoadAssetAsync<SceneObject>(AssetsConf::assetPath + "UI/" + panelName, nullptr,
                                                   [=, this](const auto&, const auto& prefab) {
                                                     T& panel = *place(*prefab, layer).template get<T>();
                                                     if (callBack) callBack(panel);
                                                     panel.ShowMe();
                                                     panelDic[panelName] = panel;
                                                   });
  }
  void HidePanel(const std::string& panelName);  // for good
  template <class T>
  T* GetPanel(const std::string& name) const {
    const Ref<BasePanel>* shown = panelDic.get(name);
    return shown ? dynamic_cast<T*>(shown->get()) : nullptr;
  }
  Ref<SceneObject> GetLayerFather(E_UI_Layer layer) const;

  // Hears what the pointer does to a widget that has no handler of its own for it.
  static void AddCustomEventListener(Component& control, EventTriggerType type,
                                     std::function<void(const PointerEvent&)> callBack);
  static void members(Class&);

 private:
  SceneObject& place(const SceneObject& prefab, E_UI_Layer layer) const;

  OrderedMap<std::string, Ref<BasePanel>> panelDic;
  Ref<SceneObject> canvas;
};
