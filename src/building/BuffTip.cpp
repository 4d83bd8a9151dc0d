/*
 * Fills a tip with one cell for each buff and closes it on a tap elsewhere. The list is static, so
 * all tips share it, and an empty list means "show everything in force".
 */
#include "building/BuffTip.h"

#include "building/buffTipCell.h"
#include "engine/hotfix.h"
#include "toast/BlankOffToast.h"
#include "toast/ToastManager.h"
#include "ui/itemCell.h"

MEMBERS(BuffTip, Component, showingBuffList, buffContent, buffPrefab, show, showSingleBuff, hide,
        UpDateContent, Clear)

void BuffTip::created() {
  object().need<BlankOffToast>().OffCallback = mine([this] { hide(); });
}

void BuffTip::show() {
  HOTFIX(this);
  object().setActive(true);
  ToastManager::addBlankOffToast(object());
  UpDateContent();
}

void BuffTip::showSingleBuff(Shared<BuffManager::Buff> buff) {
  HOTFIX(this, buff);
  // Set before show, because UpDateContent fills in all buffs only when the list is empty.
  showingBuffList = {buff};
  show();
}

void BuffTip::hide() {
  HOTFIX(this);
  object().setActive(false);
  ToastManager::removeBlankOffToast(object());
  // Otherwise the next show would repeat this list.
  Clear();
}

void BuffTip::Clear() {
  HOTFIX();
  showingBuffList.clear();
}

void BuffTip::UpDateContent() {
  HOTFIX(this);
  if (showingBuffList.empty()) showingBuffList = BuffManager::buffList;
  // Cells are reused: after five buffs, a list of two must leave the other three hidden.
  for (const Ref<SceneObject>& cell : buffContent->children()) cell->setActive(false);
  for (size_t i = 0; i < showingBuffList.size(); ++i) {
    SceneObject& cell = cellAt(*buffContent, int(i), *buffPrefab);
    cell.setActive(true);
    cell.get<buffTipCell>()->Init(showingBuffList[i]);
  }
}
