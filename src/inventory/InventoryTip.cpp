#include "inventory/InventoryTip.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/UserData.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "inventory/InventoryManager.h"
#include "ui/PoolMgr.h"

MEMBERS(InventoryTip, Component, lastAddPos, addNum, icon, num, board, moveout, needtohide, show, hide,
        OpenAddNum)

namespace {

// Of the labels over a place. They rise by less than a line, so their height tells to which they belong.
constexpr int lines = 3;
constexpr float line = 42, rise = 40;

int freeLine(const SceneObject& model, Vec3 lowest) {
  std::array<bool, lines> taken{};
  Ref<SceneObject> oldest;
  const auto lineOf = [&](const SceneObject& label) {
    return std::clamp(int(std::ceil((label.position().y - lowest.y - 1) / line)), 0, lines - 1);
  };
  for (const Ref<SceneObject>& label : model.parent()->children())
    if (label->active() && label->name == model.name) {
      taken[lineOf(*label)] = true;
      if (!oldest) oldest = label;
    }
  const auto free = std::ranges::find(taken, false);
  if (free != taken.end()) return int(free - taken.begin());
  oldest->setActive(false);
  return lineOf(*oldest);
}

}  // namespace

void InventoryTip::created() {
  lastAddPos = addNum->object().position();
  addNum->object().setActive(false);
  shown = InventoryManager::nowtotalnum;
}

void InventoryTip::frame(float) {
  const int gap = InventoryManager::nowtotalnum - shown;
  shown += gap / 8 + (gap > 0) - (gap < 0);
  num->setText(str(shown, "/", Tarn::UserData::itemBagNum + Tarn::UserData::itemBagNumTemp));
}

void InventoryTip::show() {
  HOTFIX(this);
  constexpr float in = -288;
  moveout = needtohide = false;
  if (!object().active()) board->setPosition({});
  object().setActive(true);
  slide(in, 0, [this] {
    moveout = true;
    if (needtohide) hide();
  });
}

void InventoryTip::hide() {
  HOTFIX(this);
  constexpr float looked = 0.6f;
  if (!moveout) return void(needtohide = true);
  slide(0, looked, [this] {
    moveout = false;
    object().setActive(false);
  });
}

void InventoryTip::slide(float to, float wait, std::function<void()> done) {
  Tween::stop(board);
  Tween::moveX(board, to, 0.5f).delay(wait).then(mine(std::move(done)));
}

// Those that come together stand one above the other. When the lines are full, the oldest makes room.
void InventoryTip::OpenAddNum(Ref<SceneObject> obj, Vec3 lastpos, int num) {
  HOTFIX(obj, lastpos, num);
  SceneObject& label = PoolMgr::GetInstance().GetObj(*obj);
  label.setActive(false);
  label.setParent(*obj->parent(), Keep::Local);
  label.get<Text>()->setText(str("+", num));
  Sequence(label).wait(0.5f).call([&label, obj, lastpos] {
    const Vec3 above{0, line * float(freeLine(*obj, lastpos))};
    label.setPosition(obj->position() + above - Vec3{0, rise});
    label.setActive(true);
    Tween::move(label, lastpos + above, 1).then([&label] {
      PoolMgr::GetInstance().PushObj(label.name, label);
    });
  });
}
