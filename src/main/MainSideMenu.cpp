#include "main/MainSideMenu.h"

#include "engine/hotfix.h"
#include "engine/image.h"

Ref<MainSideMenu> MainSideMenu::instance;

MEMBERS(MainSideMenu, Component, instance, icon, show, close, hide, backImg, content, btnClose, backBoard,
        tag)

namespace {

constexpr float fullHeight = 854, rollTime = 0.5f;

}  // namespace

void MainSideMenu::started() {
  instance = this;
  hide();
}

void MainSideMenu::show() {
  HOTFIX(this);
  if (tag) return;
  if (content->active()) return close();
  tag = true;
  backImg->setActive(false);
  backBoard->setEnabled(true);
  content->setActive(true);
  const float width = content->size().x;
  content->setSize({width, 0});
  Tween::size(content, {width, fullHeight}, rollTime).then([this] {
    tag = false;
    btnClose->setActive(true);
  });
}

void MainSideMenu::close() {
  HOTFIX(this);
  tag = true;
  Tween::stop(content);
  Tween::size(content, {content->size().x, 0}, rollTime).then([this] {
    tag = false;
    hide();
  });
}

void MainSideMenu::hide() {
  HOTFIX(this);
  content->setActive(false);
  backImg->setActive(true);
  btnClose->setActive(false);
  backBoard->setEnabled(false);
}
