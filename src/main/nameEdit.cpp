/*
 * Lets the player choose the town's name and sends it to the server. show fills the input,
 * onEditChange filters what is typed, and changeName checks it and sends the request. The reply
 * goes to UserData, which stores the name and then calls onNamechgCallback on the main thread.
 * While the guide is running, the window closes only through that callback.
 */
#include "main/nameEdit.h"

#include "core/OrlDebug.h"
#include "core/UserData.h"
#include "core/chance.h"
#include "core/cooldown.h"
#include "core/ids.h"
#include "core/parse.h"
#include "core/tables/general.h"
#include "core/tip.h"
#include "core/utils.h"
#include "engine/hotfix.h"
#include "game/General.pb.h"
#include "main/MainButtonUi.h"
#include "main/UserInfo.h"
#include "net/msg.h"
#include "task/Guide.h"
#include "toast/ToastManager.h"

using Tarn::UserData;

MEMBERS(nameEdit, Component, instance, nameText, firstName, show, readNameData, createRandomName,
        onEditChange, changeName, onClose, onNamechgCallback)

Ref<nameEdit> nameEdit::instance;

namespace {

constexpr int naming = Tarn::Ids::GUIDE_ENTRY::NAMING_GUIDE;

}  // namespace

void nameEdit::started() {
  // The first one started stays the instance; later ones don't replace it.
  if (!instance) instance = this;
}

void nameEdit::show(bool needguide) {
  HOTFIX(this, needguide);
  object().setActive(true);
  // Must come before createRandomName, which draws from the list filled here.
  readNameData();
  if (UserData::townName.empty())
    createRandomName();
  else
    nameText->setText(UserData::townName);
  if (MainButtonUi::_instance && Guide::checkNeedGuide(naming, 0))
    MainButtonUi::_instance->invokeTriggerGuide(naming);
}

void nameEdit::readNameData() {
  HOTFIX(this);
  // show runs this at each opening, so the names would pile up without clearing.
  firstName.clear();
  for (const auto& [key, row] : NameJsonData::dataDic) firstName.emplace_back(row->FirstName);
}

void nameEdit::createRandomName() {
  HOTFIX(this);
  // With an empty list, size() - 1 would wrap around to a huge index.
  if (firstName.empty()) return;
  nameText->setText(firstName[chance<size_t>(0, firstName.size() - 1)]);
}

// Chinese characters and digits only.
void nameEdit::onEditChange() {
  HOTFIX(this);
  const std::string typed = trimmed(nameText->text()), allowed = utils::getSimpleOrNum(typed);
  // Writes back only when a character was dropped; blanks at the ends alone leave the input as it
  // is.
  if (allowed != typed) nameText->setText(allowed);
}

void nameEdit::changeName() {
  HOTFIX(this);
  if (!mayAsk(MSG::ChangeNameReq)) return;
  const std::string name = trimmed(nameText->text());
  if (name.empty()) return ToastManager::tip(Tip::nameEmpty);
  // An unchanged name needs no request. During the guide it is sent all the same, since onClose
  // would do nothing and the guide is told of the naming only after the reply.
  if (!Guide::guiding && name == UserData::townName) return onClose();
  ChangeNameReq request;
  request.set_name(name);
  renames.send(request, {MSG::ChangeNameRes});
}

void nameEdit::onClose() {
  HOTFIX(this);
  if (!Guide::guiding) object().setActive(false);
}

void nameEdit::onNamechgCallback(std::string name) {
  HOTFIX(this, name);
  OrlDebug::Log("=======> on change name success");
  if (name.empty()) return;
  // Hidden directly and not through onClose, which would keep the window open during the guide.
  object().setActive(false);
  if (UserInfo::instance) UserInfo::instance->updateInfo(nullptr, false);
  if (MainButtonUi::_instance) MainButtonUi::_instance->onUpdateHead();
  Guide::did(Act::Named);
  if (const auto tip = TipJsonData::getItemData(Tip::renamed); tip && ToastManager::Instance)
    ToastManager::Instance->CreatToast(tip->F_des, nullptr, 0, false);
}
