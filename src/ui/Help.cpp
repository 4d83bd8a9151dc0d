#include "ui/Help.h"

#include "core/OrlDebug.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "ui/MainButtonUi.h"

MEMBERS(Help, BaseWindow, Tip, board, show, close)

// The text is there before the window appears.
void Help::ShowWindow(int type, bool needEffect, Ref<UBuilding> manager, Action callback, bool FromMainUI,
                      Action) {
  HOTFIX(this, type, needEffect, manager, callback, FromMainUI);
  if (callback) callback();
  BaseWindow::ShowWindow(type, needEffect, manager, nullptr, FromMainUI, nullptr);
}

void Help::show(int type) {
  HOTFIX(this, type);
  OrlDebug::Log(str("==========> check data ", type));
  const auto row = TipJsonData::getItemData(type);
  Tip->setText(row ? std::string(row->F_explain) : "");
}

void Help::close() {
  HOTFIX(this);
  if (MainButtonUi::_instance) MainButtonUi::_instance->CloseWindow(WindowType::Help, &freeMain);
}
