#include "inventory/InventoryTip.h"

#include "core/UserData.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "inventory/InventoryManager.h"
#include "ui/PoolMgr.h"

MEMBERS(InventoryTip, Component, lastAddPos, addNum, icon, num, board, moveout, needtohide, show, hide,
        OpenAddNum)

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

// Those that come together stand one above the other.
void InventoryTip::OpenAddNum(Ref<SceneObject> obj, Vec3 lastpos, int num) {
  HOTFIX(obj, lastpos, num);
  constexpr float line = 38;
  float above = -line;
  for (const Ref<SceneObject>& other : obj->parent()->children())
    above += other->name == obj->name ? line : 0;
  SceneObject& label = PoolMgr::GetInstance().GetObj(*obj);
  label.setActive(false);
  label.setParent(*obj->parent(), Keep::Local);
  label.setPosition(obj->position() + Vec3{0, above - 40});
  label.get<Text>()->setText(str("+", num));
  Sequence(label)
      .wait(0.5f)
      .call([&label] { label.setActive(true); })
      .append(Tween::move(label, lastpos + Vec3{0, above}, 1))
      .call([&label] { PoolMgr::GetInstance().PushObj(label.name, label); });
}
