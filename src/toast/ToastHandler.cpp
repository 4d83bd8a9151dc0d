/*
 * Makes toast lines, sizes each to its text and stacks them. ToastLines::show() turns down a quick
 * repeat, copies the template, puts the copy first in the list and moves the older ones up. Each
 * line fades by itself and destroys its object, so the list can hold dead references until
 * ToastMove() drops them.
 */
#include "toast/ToastHandler.h"

#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/tween.h"
#include "engine/utf.h"

MEMBERS(ToastHandler, Component, image, text, Move, InitToast, FadeOut, release)

void ToastHandler::InitToast(std::string str, std::function<void()> callback) {
  HOTFIX(this, str, callback);
  constexpr int perRow = 15, character = 34;
  const int length = Utf::length(str);
  // Counts the rows beyond the first: 15 characters give 0, and 16 give 16 / 15 = 1. The box for
  // 16 is then 15 * 34 + 240 = 750 wide and 34 + 42 = 76 high.
  const int rows = length > perRow ? length / perRow : 0;
  text->setText(str);
  image->object().setSize({std::min(length, perRow) * character + 240.f, rows * character + 42.f});
  FadeOut(std::move(callback));
}

void ToastHandler::FadeOut(std::function<void()> callback) {
  HOTFIX(this, callback);
  Tween::opacity(text, 0, 2).ease(Ease::InExpo);
  Tween::opacity(image, 0, 2).ease(Ease::InExpo).then([line = Ref<SceneObject>(object()), callback] {
    // The callback may destroy the line itself, hence the test after it.
    if (callback) callback();
    if (line) line->destroy();
  });
}

void ToastHandler::Move(float speed, int targetPos) {
  HOTFIX(this, speed, targetPos);
  // The goal is a fixed height, not a step from the present one, so a new move may interrupt an
  // older one.
  Tween::moveY(object(), image->object().size().y * float(targetPos), speed);
}

void ToastHandler::release() {
  HOTFIX(this);
  object().destroy();
}

bool ToastLines::show(const SceneObject& line, SceneObject& parent, const std::string& str,
                      std::function<void()> action, int msgid) {
  OrlDebug::Log("CreatToast" + str);
  // Numbers below 1 are shown every time. A refused repeat leaves Timer alone, so the half second
  // counts from the last line shown.
  if (msgid >= 1 && msgid == lastmsgid && Timer < 0.5f) return false;
  lastmsgid = msgid;
  SceneObject& made = copy(line, &parent);
  made.setActive(true);
  made.setPosition({});
  ToastHandler& toast = *made.get<ToastHandler>();
  ToastList.insert(ToastList.begin(), toast);
  toast.InitToast(str, std::move(action));
  Timer = 0;
  ToastMove(0.2f);
  return true;
}

void ToastLines::ToastMove(float speed) {
  // Must come first, since the index is the place in the stack and a dead line would leave a gap.
  std::erase_if(ToastList, [](const Ref<ToastHandler>& line) { return !line; });
  for (size_t i = 1; i < ToastList.size(); ++i) ToastList[i]->Move(speed, int(i));
}
