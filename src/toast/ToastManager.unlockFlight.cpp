#include "toast/ToastManager.h"

#include "core/ids.h"
#include "engine/hotfix.h"
#include "main/MainMenuManager.h"
#include "toast/GetItem.h"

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
  later(delay(id), [=, this] {
    if (!positionFi) return reveal(id);
    const float scale = positionFi->scale().x * positionFi->parent()->scale().x;
    takeCell(unlockPrefab).initUpDateLevel({}, itemIcon, positionFi, scale, [=] {
      if (callback) callback();
      reveal(id);
    });
  });
}
