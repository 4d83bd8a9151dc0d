#include "main/HeadCell.h"

#include "core/AssetsManager.h"
#include "core/CommonVariable.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "main/HeadEdit.h"
#include "social/Friend.h"

MEMBERS(HeadCell, Component, headId, headUrl, manager, init, onSelect, unSelect, HeadId, board, head)

bool HeadCell::init(int id, std::string url, Ref<HeadEdit> window) {
  HOTFIX_VALUE(this, id, url, window);
  headId = id;
  headUrl = url;
  manager = window;
  head->sprite = AssetsManager::LoadHeroHeadSprite(url);
  unSelect();
  return bool(head->sprite);
}

void HeadCell::onSelect() {
  HOTFIX(this);
  if (manager) manager->select(this);
  if (Friend::instance) Friend::instance->select(this);
  Color::parse(Tarn::CommonVariable::sec_board_green, board->color);
}

void HeadCell::unSelect() {
  HOTFIX(this);
  board->color = {1, 1, 1, 1};
}

int HeadCell::HeadId() {
  HOTFIX_VALUE(this);
  return headId;
}
