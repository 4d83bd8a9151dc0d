#include "main/HeadEdit.h"

#include "building/UBuilding.h"
#include "core/LoadExcelData.h"
#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/cooldown.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "game/Player.pb.h"
#include "main/HeadCell.h"
#include "main/MainButtonUi.h"
#include "main/Setting.h"
#include "main/UserInfo.h"
#include "net/MsgManager.h"
#include "net/event.h"
#include "net/send.h"
#include "ui/itemCell.h"

using Tarn::UserData;

MEMBERS(HeadEdit, BaseWindow, currentCell, init, select, onClickConfirm, onClickClose, headCellPrefab,
        cellContent, onDataRes)

void HeadEdit::started() {
  Tarn::MsgManager::AddListener(MSG::HeadChangeRes, this);
}

void HeadEdit::destroyed() {
  Tarn::MsgManager::RemoveListener(MSG::HeadChangeRes, this);
}

bool HeadEdit::opens(Ref<UBuilding>) {
  init();
  return true;
}

// A head without a picture leaves no gap.
void HeadEdit::init() {
  HOTFIX(this);
  currentCell = nullptr;
  for (const Ref<SceneObject>& cell : cellContent->children()) cell->setActive(false);
  int place = 0;
  for (const auto& [id, row] : DefaultHeadJsonData::dataDic) {
    HeadCell& cell = *cellAt(*cellContent, place, headCellPrefab->object()).get<HeadCell>();
    const bool pictured = cell.init(id, std::string(row->F_url), this);
    cell.object().setActive(pictured);
    if (!pictured) continue;
    if (id == UserData::headId) cell.onSelect();
    ++place;
  }
}

void HeadEdit::select(Ref<HeadCell> cell) {
  HOTFIX(this, cell);
  if (currentCell) currentCell->unSelect();
  currentCell = cell;
}

// The new picture is there at once; the server hears of it.
void HeadEdit::onClickConfirm() {
  HOTFIX(this);
  if (!currentCell || !mayAsk(MSG::HeadChangeReq)) return;
  HeadChangeReq request;
  request.set_head(currentCell->HeadId());
  if (!Net::send(request)) return;
  UserData::updateHeadId(currentCell->HeadId());
  if (UserInfo::instance) UserInfo::instance->updateInfo(nullptr, false);
  if (MainButtonUi::_instance) MainButtonUi::_instance->onUpdateHead();
  object().setActive(false);
}

void HeadEdit::onClickClose() {
  HOTFIX(this);
  close();
}

void HeadEdit::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  const auto reply = messageEvent.as<HeadChangeRes>();
  if (Setting::instance) Setting::instance->UpdateHead(reply->head());
}
