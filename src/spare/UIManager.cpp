/*
 * Shows panels on a canvas of its own and remembers them by name, and gives scripts untyped
 * entries to this manager and to ResMgr. A panel's template is copied into a layer by place, and
 * the panel stays in panelDic until HidePanel removes and destroys it.
 */
#include "spare/UIManager.h"

#include "engine/hotfix.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "spare/ResMgr.h"

MEMBERS(ResMgr, void)
MEMBERS(UIManager, void, HidePanel, GetLayerFather, AddCustomEventListener)
KNOWN_AS(ResMgr, GetInstance, managerOf<ResMgr>)
KNOWN_AS(UIManager, GetInstance, managerOf<UIManager>)

// --- What scripts can't ask for by type: they get objects, and panels as they are ---

namespace {

Ref<SceneObject> loadObject(const std::string& name) {
  HOTFIX_VALUE(name);
  return ResMgr::GetInstance().Load<SceneObject>(name);
}
KNOWN_AS(ResMgr, Load, loadObject)

void loadObjectLater(const std::string& name, std::function<void(Ref<SceneObject>)> callback) {
  HOTFIX(name, callback);
  ResMgr::GetInstance().LoadAsync<SceneObject>(name, std::move(callback));
}
KNOWN_AS(ResMgr, LoadAsync, loadObjectLater)

void showPanel(const std::string& panelName, E_UI_Layer layer, std::function<void(Ref<BasePanel>)> callBack) {
  HOTFIX(panelName, layer, callBack);
  // The wrapper is never empty, so an empty callBack has to be caught inside it. A new panel is
  // handed over before its ShowMe, one already shown after it.
  UIManager::GetInstance().ShowPanel<BasePanel>(panelName, layer, [callBack](BasePanel& panel) {
    if (callBack) callBack(panel);
  });
}
KNOWN_AS(UIManager, ShowPanel, showPanel)

Ref<BasePanel> getPanel(const std::string& name) {
  HOTFIX_VALUE(name);
  return UIManager::GetInstance().GetPanel<BasePanel>(name);
}
KNOWN_AS(UIManager, GetPanel, getPanel)

}  // namespace

// The canvas is kept across scenes, since the panels and layers hang below it.
UIManager::UIManager() : canvas(ResMgr::GetInstance().Load<SceneObject>("UI/Canvas")) {
  Scene::keep(*canvas);
}

// The canvas template needs children named just like the enum's values: Bot, Mid, Top and System.
Ref<SceneObject> UIManager::GetLayerFather(E_UI_Layer layer) const {
  HOTFIX_VALUE(this, layer);
  return canvas->find(enumName(layer));
}

SceneObject& UIManager::place(const SceneObject& prefab, E_UI_Layer layer) const {
  SceneObject& panel = copy(prefab, &*GetLayerFather(layer));
  // Anchors at opposite corners, with no offset and no extra size, make the panel fill its layer
  // whatever the template's own box was.
  panel.setAnchors({0, 0}, {1, 1});
  panel.needBox().at = panel.needBox().extra = {};
  panel.reshape();
  panel.setScale(1);
  return panel;
}

void UIManager::HidePanel(const std::string& panelName) {
  HOTFIX(this, panelName);
  const Ref<BasePanel>* shown = panelDic.get(panelName);
  if (!shown) return;
  // A copy of the handle, because erasing the entry destroys the one that shown points to.
  const Ref<BasePanel> panel = *shown;
  // Erased before HideMe runs, so that a HidePanel for the same name from there finds nothing and
  // returns.
  panelDic.erase(panelName);
  // The panel may have been destroyed elsewhere; then only its entry had to go.
  if (!panel) return;
  panel->HideMe();
  panel->object().destroy();
}

void UIManager::AddCustomEventListener(Component& control, EventTriggerType type,
                                       std::function<void(const PointerEvent&)> callBack) {
  HOTFIX(control, type, callBack);
  control.object().need<EventTrigger>().add(type, std::move(callBack));
}
