/*
 * Plays the logo's opening and closing animations while the update scene loads, and lets that
 * scene in once both the animations and the loading are far enough.
 */
#include "startup/Logo.h"

#include "startup/channel.h"

MEMBERS(Logo, Component, logoImg)

void Logo::started() {
  initTolvan();
  opera = Scene::loadLater("UpdateScene");
  opera.allowActivation(false);
  show(mine([this] { cantonext = true; }));
}

// The channel needs its time. Its answer may come before anybody takes it; the login asks again.
void Logo::initTolvan() {
  callChannel("initTolvan");
}

void Logo::show(std::function<void()> callback) {
  this->callback = std::move(callback);
  logoImg->object().setActive(true);
  logoImg->object().toFront();
  logoImg->completed.add({this, &Logo::played});
  showLogo();
}

void Logo::showLogo() {
  logoImg->play("animation/born");
}

void Logo::endLogo() {
  logoImg->play("animation/end");
}

void Logo::played(std::string animation) {
  // "born" leaves the subscription in place, because the end of "animation/end" has to arrive here
  // too. That second call unsubscribes and runs the callback.
  if (animation == "animation/born") return later(1, &Logo::endLogo);
  logoImg->completed.remove({this, &Logo::played});
  callback();
}

void Logo::hidden() {
  cancel(&Logo::endLogo);
}

void Logo::frame(float) {
  if (!cantonext || tonext || opera.progress() < 0.9f) return;
  tonext = true;
  opera.allowActivation(true);
}
