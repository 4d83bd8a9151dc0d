#include "shop/ExchangeAddrItem.h"

#include "core/parse.h"
#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/toggle.h"
#include "toast/ToastManager.h"
#include "toast/ask.h"

MEMBERS(ExchangeAddrItem, Component, index, mode, isdefault, init, onClickAddAddress, onClickEdit,
        onClickSave, onClickDelete, onClickCancel, onClickClose, onDefaultChange, updateDefault,
        defaultToggle, nameText, phoneText, addrText, infoNode, addTip, btnEdit, btnSave, btnDelete,
        btnCancel)

void ExchangeAddrItem::init(std::optional<Address> data, int index, Ref<ExchangeAddressWnd> manager) {
  HOTFIX(this, data, index, manager);
  this->index = index;
  this->manager = manager;
  addrData = data;
  show();
}

void ExchangeAddrItem::show() {
  infoNode->setActive(bool(addrData));
  addTip->setActive(!addrData);
  const auto text = [this](const char* name) { return addrData ? (*addrData)[name] : ""; };
  nameText->setText(text("name"));
  phoneText->setText(text("phone"));
  addrText->setText(text("address"));
  updateDefault(text("type") == "default");
  edit(false);
}

// The row takes no press while it is filled in.
void ExchangeAddrItem::edit(bool on) {
  mode = on ? Edited : Shown;
  for (const auto& field : {nameText, phoneText, addrText}) {
    field->setEnabled(on);
    field->get<Image>()->setEnabled(on);
  }
  get<Button>()->interactable = !on;
  defaultToggle->object().setActive(!on);
  for (const auto& button : {btnEdit, btnDelete}) button->setActive(!on);
  for (const auto& button : {btnSave, btnCancel}) button->setActive(on);
}

void ExchangeAddrItem::onClickAddAddress() {
  HOTFIX(this);
  if (mode == Edited) return;
  if (addrData) return manager->updateInfo(*addrData);
  infoNode->setActive(true);
  addTip->setActive(false);
  edit(true);
}

void ExchangeAddrItem::onClickEdit() {
  HOTFIX(this);
  if (addrData && mode == Shown) edit(true);
}

void ExchangeAddrItem::onClickSave() {
  HOTFIX(this);
  if (mode != Edited) return;
  const std::string name = trimmed(nameText->text()), phone = trimmed(phoneText->text()),
                    address = trimmed(addrText->text());
  if (name.empty()) return ToastManager::tip("收货人姓名不能为空!");
  if (phone.empty()) return ToastManager::tip("收货人电话不能为空!");
  if (address.empty()) return ToastManager::tip("收货人地址不能为空!");
  if (!addrData) addrData = Address{{"type", "normal"}};
  (*addrData)["name"] = name;
  (*addrData)["phone"] = phone;
  (*addrData)["address"] = address;
  edit(false);
  manager->saveAddress(*addrData, index);
}

void ExchangeAddrItem::onClickCancel() {
  HOTFIX(this);
  show();
}

void ExchangeAddrItem::onClickDelete() {
  HOTFIX(this);
  if (addrData) askPlayer("是否删除该条地址记录", mine([this] { manager->deleteAddress(index); }));
}

void ExchangeAddrItem::onClickClose() {
  HOTFIX(this);
  object().setActive(false);
}

void ExchangeAddrItem::onDefaultChange() {
  HOTFIX(this);
  if (!addrData || mode == Edited || defaultToggle->on() == isdefault) return;
  isdefault = defaultToggle->on();
  if (isdefault) manager->setDefault(index);
}

void ExchangeAddrItem::updateDefault(bool state) {
  HOTFIX(this, state);
  defaultToggle->setOn(state);
  isdefault = state;
}
