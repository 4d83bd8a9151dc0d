#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "ui/EffectsManager.h"
#include "ui/MainMenuManager.h"
#include "ui/ToastManager.h"

namespace {

using MODEL_ID = Tarn::Ids::MODEL_ID;

// So that several at one level-up come one after the other.
float delay(int function) {
  switch (function) {
    case MODEL_ID::taskInitial:
    case MODEL_ID::taskLine:
    case MODEL_ID::hero:
      return 0.8f;
    case MODEL_ID::express:
      return 1.6f;
    default:
      return 0;
  }
}

void reveal(int function) {
  MainMenuManager::unlockIDLevelDic.erase(function);
  if (MainMenuManager::instance) MainMenuManager::instance->UpdateButton();
}

}  // namespace

void ToastManager::createGetItemTipFromUPDateLevel(Sprite itemIcon, Ref<SceneObject> positionFi, int id,
                                                   Action callback) {
  HOTFIX(this, itemIcon, positionFi, id, callback);
  constexpr float atCentre = 0.8f;
  later(delay(id), [=, this] {
    const SceneObject* prefab = AssetsManager::LoadPrefab("Prefab/UI/Toast/Unlocked.prefab");
    if (!prefab || !positionFi) return reveal(id);
    SceneObject& cell = copy(*prefab, &*Parent);
    cell.setPosition({});
    EffectsManager& flight = *cell.get<EffectsManager>();
    cell.find("icon")->get<Image>()->sprite = itemIcon;
    flight.targetObj = positionFi;
    flight.later(atCentre, [=, cell = Ref(cell), flight = Ref(flight)] {
      flight->Fly([=] {
        if (callback) callback();
        reveal(id);
        cell->destroy();
      });
    });
  });
}
