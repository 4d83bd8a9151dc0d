/*
 * Shows one panel in four forms and passes the player's taps to the callbacks of the latest
 * show(). The type decides which buttons, tips, title and sound belong to it, and whether a tap
 * beside the panel closes it.
 */
#include "minigame/hub/MiniGameOption.h"

#include "core/MusicManager.h"
#include "core/OrlDebug.h"
#include "core/ids.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/text.h"
#include "minigame/hub/MiniGamePanel.h"

MEMBERS(MiniGameOption, Component, entry, type, show, onClickCancel, onClickBack, onClickConfirm, title,
        btnback, btnretry, btnnext, btnrevive, retrytip, scoretip, vitnum, score, blanktip, titleSp)

void MiniGameOption::show(int type, Value data, Action cancel, Action back, Action confirm) {
  HOTFIX(this, type, data, cancel, back, confirm);
  this->type = type;
  onCancel = std::move(cancel);
  onBack = std::move(back);
  onConfirm = std::move(confirm);
  object().setActive(true);
  OrlDebug::Log(str("showmenu========", type));
  if (type < FINISH || type > PAUSE) return;
  // A type without a picture keeps the title that was there.
  if (size_t(type) < titleSp.size() && titleSp[size_t(type)]) {
    title->sprite = titleSp[size_t(type)];
    title->object().setSize(title->sprite->size);
  }
  btnnext->setActive(type == FINISH);
  // FAIL and PAUSE share the retry button; the retry tip goes with FAIL, and the blank tip with
  // PAUSE.
  btnretry->setActive(type == FAIL || type == PAUSE);
  btnrevive->setActive(type == REVIVE);
  retrytip->setActive(type == REVIVE || type == FAIL);
  scoretip->setActive(type == FINISH);
  score->setText(data.text());
  blanktip->setText(type == PAUSE ? "点击空白返回游戏" : "");
  if (type == FINISH) MusicManager::play(Sound::taskDone);
  if (type == FAIL) MusicManager::play(Sound::stageLost);
}

void MiniGameOption::onClickCancel() {
  HOTFIX(this);
  // The other forms need a decision, so a tap beside them does nothing.
  if (type != PAUSE) return;
  if (onCancel) onCancel();
  object().setActive(false);
}

void MiniGameOption::onClickBack() {
  HOTFIX(this);
  // The callback may call show() and so replace onBack while it is still running; the copy keeps
  // it alive until it returns.
  if (const Action back = onBack) back();
}

void MiniGameOption::onClickConfirm() {
  HOTFIX(this);
  if (const Action confirm = onConfirm) confirm();
}

void MiniGameOption::frame(float) {
  if (entry) vitnum->setText(str(entry->vitnum));
}
