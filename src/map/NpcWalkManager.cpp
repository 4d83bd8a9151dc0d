#include "map/NpcWalkManager.h"

#include "engine/hotfix.h"
#include "engine/keyboard.h"
#include "engine/pointer.h"

MEMBERS(NpcWalkManager, Component, speed, blink)

namespace {

// The last key in this order that is held counts.
constexpr struct {
  const char* key;
  FSMType way;
} keys[] = {
    {"W", FSMType::UpRight}, {"S", FSMType::DownLeft}, {"A", FSMType::UpLeft}, {"D", FSMType::DownRight}};

struct Way {
  Vec2 step;
  bool mirrored;
  const char* animation;
};

Way wayOf(FSMType type) {
  switch (type) {
    case FSMType::UpRight:
      return {{1, 1}, true, "animation/back walk"};
    case FSMType::UpLeft:
      return {{-1, 1}, false, "animation/back walk"};
    case FSMType::DownRight:
      return {{1, -1}, false, "animation/walk"};
    case FSMType::DownLeft:
      return {{-1, -1}, true, "animation/walk"};
    default:
      return {{}, false, "animation/idle"};
  }
}

}  // namespace

void NpcWalkManager::started() {
  walker = object().child(0).get<Figure>();
}

void NpcWalkManager::frame(float seconds) {
  type = FSMType::idle;
  if (!Keyboard::owner())
    for (const auto& [key, way] : keys)
      if (Input::keyHeld(key)) type = way;
  const Way way = wayOf(type);
  object().setScale({way.mirrored ? -1.f : 1.f, 1, 1});
  if (walker->playing() != way.animation) walker->play(way.animation, true);
  object().setPosition(object().position() + Vec3{way.step * (speed * seconds), 0});
}

void NpcWalkManager::blink() {
  HOTFIX(this);
  if (type == FSMType::idle) walker->play("animation/closetheeyes", false, 1);
}
