#include "minigame/cauldron/dbdg_cell.h"

#include "core/AssetsManager.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "minigame/cauldron/dbdg_cellmanager.h"

MEMBERS(dbdg_cell, Component, icon, secTag, state, type, index, currentindex, manager, initVal, init,
        updateState, setSelectState, moveToTargetPosition, checkSecState)

using State = DBDG::CELL_STATE;

void dbdg_cell::initVal(int currentindex, int index) {
  HOTFIX(this, currentindex, index);
  this->currentindex = currentindex;
  this->index = index;
}

void dbdg_cell::init(Ref<dbdg_cellmanager> manager, int type, State state) {
  HOTFIX(this, manager, type, state);
  this->manager = manager;
  this->state = state;
  this->type = type;
  icon->sprite = AssetsManager::LoadItemIcon(type);
  icon->color = Color{};
  setSelectState(false);
}

void dbdg_cell::updateState(State state, int index) {
  HOTFIX(this, state, index);
  this->state = state;
  setSelectState(state == State::SELECT);
}

void dbdg_cell::setSelectState(bool tag) {
  HOTFIX(this, tag);
  constexpr float step = 0.08f;
  Tween::stop(object());
  object().setScale(1);
  if (!tag) return;
  Sequence bounce(*this);
  for (const float size : {1.05f, 1.f, 1.02f, 1.f}) bounce.append(Tween::scale(object(), size, step));
}

void dbdg_cell::moveToTargetPosition(Vec2 position, float time, float delay, std::function<void()> callback) {
  HOTFIX(this, position, time, delay, callback);
  Tween::stop(object());
  Sequence(*this)
      .wait(delay)
      .append(Tween::move(object(), position, time).ease(Ease::Linear))
      .then(std::move(callback));
}

// While a chain is drawn only its food is bright, and nothing is while the game takes no input.
void dbdg_cell::checkSecState() {
  HOTFIX(this);
  constexpr float dimmed = 0.25f;
  const bool drawing = manager && manager->secType >= 0 && type >= 0;
  const bool bright = drawing ? type == manager->secType : !manager || manager->checkCanOperate();
  icon->color = Color{}.withAlpha(bright ? 1 : dimmed);
  secTag->setActive(drawing && state == State::SELECT);
}

void dbdg_cell::frame(float) {
  checkSecState();
}
