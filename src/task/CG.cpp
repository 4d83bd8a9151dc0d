#include "task/CG.h"

#include <algorithm>

#include "engine/group.h"
#include "engine/hotfix.h"
#include "main/MainButtonUi.h"
#include "map/CameraManager.h"
#include "task/Guide.h"

MEMBERS(CG, Component, logo, baseImg, opening, baseFront, baseFrontImg, sceneTextNode, cgImgList, Skip,
        skipOnce, callback, index, state, show, onClickNext, fadeOut, showScene, ToShowText)

namespace {

enum State { Appears, Told, ToldLonger, Ends };

struct Pose {
  float x, scale;
};
constexpr Pose ways[][2] = {  // from and to
    {{0, 1.1f}, {0, 1.2f}},
    {{64, 1.2f}, {-64, 1.1f}},
    {{0, 1.15f}, {0, 1.05f}},
    {{-64, 1.1f}, {64, 1.1f}}};
const Vec3 middle{-32, 540};

Vec3 placeOf(const Pose& pose) {
  return middle + Vec3{pose.x, 0};
}

// A screen that is higher than the picture in its smallest pose makes all of them larger.
float enlarged(const SceneObject& picture, const SceneObject& screen) {
  constexpr float smallest = 1.05f;
  return std::max(1.f, screen.size().y / (picture.size().y * smallest));
}

void set(const Ref<Group>& group, bool shown, float opacity) {
  group->object().setActive(shown);
  group->opacity = opacity;
}

}  // namespace

void CG::show(bool start, Action callback) {
  HOTFIX(this, start, callback);
  this->callback = std::move(callback);
  if (start) return showScene(false);
  object().setActive(true);
  set(baseImg, true, 1);
  set(logo, false, 0);
  baseFront->setActive(false);
  baseFront->setScale(1);
  for (const auto* list : {&sceneTextNode, &cgImgList})
    for (const Ref<Group>& one : *list) set(one, false, 0);
  Skip->setActive(false);
  skipOnce->setActive(false);
}

// --- The pictures ---

void CG::showScene(bool force) {
  HOTFIX(this, force);
  if (index > 0) {
    const Ref<Group> before = cgImgList.at(size_t(index) - 1), text = sceneTextNode.at(size_t(index) - 1);
    Tween::opacity(before, 0, 3).then([before, text] {
      before->object().setActive(false);
      text->object().setActive(false);
    });
    if (!force) Tween::opacity(text, 0, 1);
    opening->setActive(false);
  }
  if (MainButtonUi::_instance) MainButtonUi::_instance->hideCover();
  Skip->setActive(true);
  skipOnce->setActive(true);
  const Ref<Group> picture = cgImgList.at(size_t(index));
  const Pose &from = ways[index][0], &to = ways[index][1];
  set(picture, true, 0);
  picture->object().setPosition(placeOf(from));
  const float larger = enlarged(picture->object(), object());
  picture->object().setScale(from.scale * larger);
  state = Appears;
  Tween::move(picture->object(), placeOf(to), 10);
  Tween::scale(picture->object(), to.scale * larger, 10);
  fading = Tween::opacity(picture, 1, 2.5f).then(mine([this] { ToShowText(); }));
}

void CG::ToShowText() {
  HOTFIX(this);
  if (state++ == Appears) {
    const Ref<Group> text = sceneTextNode.at(size_t(index));
    set(text, true, 0);
    Tween::opacity(text, 1, 3);
  }
  later(3, [this] { state == Told ? ToShowText() : onClickNext(false); });
}

void CG::onClickNext(bool force) {
  HOTFIX(this, force);
  if (state == Ends) return;
  if (force) {
    stopTimers();
    sceneTextNode.at(size_t(index))->object().setActive(false);
    return advance();
  }
  if (state == ToldLonger) return advance();
  if (state == Told) state = ToldLonger;
}

void CG::advance() {
  if (index + 1 == int(cgImgList.size())) return fadeOut();
  ++index;
  showScene(false);
}

// Also the text that would follow the picture.
void CG::stopTimers() {
  cancelAll();
  if (fading.running()) {
    fading.stop();
    cgImgList.at(size_t(index))->opacity = 1;
  }
}

// --- The end ---

void CG::fadeOut() {
  HOTFIX(this);
  if (std::exchange(state, Ends) == Ends) return;
  stopTimers();
  Skip->setActive(false);
  skipOnce->setActive(false);
  set(logo, true, 0);
  set(sceneTextNode.at(size_t(index)), false, 0);
  baseFront->setActive(true);
  baseFrontImg->opacity = 1;
  baseImg->object().setActive(false);
  Tween::opacity(cgImgList.at(size_t(index)), 0, 4);
  Tween::opacity(logo, 1, 2).then(mine([this] { end(); }));
}

void CG::end() {
  constexpr float framed = 0.43f;
  Tween::opacity(baseFrontImg, 0, 6);
  Tween::scale(*baseFront, {framed, framed, 1}, 4).then(mine([this] {
    baseFront->setActive(false);
    if (CameraManager::instance) CameraManager::instance->moveToBasePosition(nullptr, 3);
    Tween::opacity(logo, 0, 2).then(mine([this] {
      object().setActive(false);
      Guide::finishCG();
      if (const Action over = std::exchange(callback, nullptr)) over();
    }));
  }));
}
