#include "ui/Help.h"

#include "core/OrlDebug.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "main/MainButtonUi.h"

MEMBERS(Help, PopUpWindow, Tip, board, show)

void Help::show(int type) {
  HOTFIX(this, type);
  OrlDebug::Log(str("==========> check data ", type));
  const auto row = TipJsonData::getItemData(type);
  Tip->setText(row ? std::string(row->F_explain) : "");
}

void showHelp(int type) {
  if (MainButtonUi::_instance) MainButtonUi::_instance->showHelp(type);
}
