/*
 * Loads one canvas, keeps it across scenes and puts panels into its layers. HidePanel takes a
 * panel out by name and destroys it.
 */
#include "ui/UIManager.h"

#include "engine/scene.h"
#include "ui/ResMgr.h"

UIManager::UIManager() : canvas(ResMgr::GetInstance().Load<SceneObject>("UI/Canvas")) {
  Scene::keep(*canvas);
}

// The canvas needs a child named exactly like the enum value.
Ref<SceneObject> UIManager::GetLayerFather(E_UI_Layer layer) const {
  return canvas->find(enumName(layer));
}

SceneObject& UIManager::place(const SceneObject& prefab, E_UI_Layer layer) const {
  SceneObject& panel = copy(prefab, &*GetLayerFather(layer));
  // Anchors at opposite corners with no offsets stretch the panel over its whole layer.
  panel.setAnchors({0, 0}, {1, 1});
  panel.needBox().at = panel.needBox().extra = {};
  panel.reshape();
  panel.setScale(1);
  return panel;
}

void UIManager::HidePanel(const std::string& panelName) {
  const Ref<BasePanel>* shown = panelDic.get(panelName);
  if (!shown) return;
  // Copied before the erase, because shown points into panelDic. The entry is gone by the time
  // HideMe runs.
  const Ref<BasePanel> panel = *shown;
  panelDic.erase(panelName);
  if (!panel) return;
  panel->HideMe();
  panel->object().destroy();
}

void UIManager::AddCustomEventListener(Component& control, EventTriggerType type,
                                       std::function<void(const PointerEvent&)> callBack) {
  control.object().need<EventTrigger>().add(type, std::move(callBack));
}
