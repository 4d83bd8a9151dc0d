#include "shop/ExchangeAddressWnd.h"

#include <algorithm>

#include "core/AssetsManager.h"
#include "core/JsonHelper.h"
#include "core/PlayerPrefsOverride.h"
#include "core/parse.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/inputField.h"
#include "engine/text.h"
#include "shop/ExchangeAddrItem.h"
#include "startup/serviceReply.h"
#include "toast/ToastManager.h"
#include "ui/itemCell.h"

MEMBERS(ExchangeAddressWnd, BaseWindow, addrList, defaultIndex, init, getTempAddress, updateInfo,
        onClickConfirm, onClickClose, onClickAddressList, onClickCloseAddressList, saveAddress, deleteAddress,
        setDefault, goodsName, goodsNum, goodsIcon, addressText, nameText, phoneText, addressBtn,
        addrListContent, addrListWnd)

namespace {

const std::string key = "tempAddress", usual = "default", other = "normal";

bool isDefault(const ExchangeAddressWnd::Address& address) {
  const std::string* type = address.get("type");
  return type && *type == usual;
}

}  // namespace

// --- The form ---

void ExchangeAddressWnd::init(ServiceReply data, int num) {
  HOTFIX(this, data, num);
  const Action opened = mine([=, this] {
    addrListWnd->object().setActive(false);
    for (const auto& field : {addressText, nameText, phoneText}) field->setText("");
    goodsName->setText(data.text("F_title"));
    goodsNum->setText(str(num));
    goodsIcon->sprite = AssetsManager::LoadExchangeGoodsIcon(data.text("F_goods_photo"));
    defaultIndex = -1;
    const Address address = getTempAddress();
    addressBtn->setActive(!addrList.empty());
    if (!address.empty()) updateInfo(address);
  });
  setOpen(true, opened, true, nullptr);
}

// What can't be read counts for nothing, and no log quotes it.
ExchangeAddressWnd::Address ExchangeAddressWnd::getTempAddress() {
  HOTFIX_VALUE(this);
  const auto stored = nlohmann::ordered_json::parse(PlayerPrefsOverride::GetString(key), nullptr, false);
  if (!stored.is_array()) return {};
  std::vector<Address> read;
  for (const auto& one : stored) {
    Address& address = read.emplace_back();
    if (!one.is_object()) return {};
    for (const auto& [name, text] : one.items()) {
      if (!text.is_string()) return {};
      address[name] = text.get<std::string>();
    }
  }
  addrList = std::move(read);
  const auto found = std::ranges::find_if(addrList, isDefault);
  if (found == addrList.end()) return {};
  defaultIndex = int(found - addrList.begin());
  return *found;
}

void ExchangeAddressWnd::updateInfo(Address data) {
  HOTFIX(this, data);
  addressText->setText(data["address"]);
  nameText->setText(data["name"]);
  phoneText->setText(data["phone"]);
  if (addrListWnd->object().active()) onClickCloseAddressList();
}

void ExchangeAddressWnd::onClickConfirm() {
  HOTFIX(this);
  const std::string address = trimmed(addressText->text()), name = trimmed(nameText->text()),
                    phone = trimmed(phoneText->text());
  if (address.empty()) return ToastManager::tip("收货地址不能为空");
  if (name.empty()) return ToastManager::tip("收货人姓名不能为空");
  if (phone.empty()) return ToastManager::tip("收货人电话不能为空");
  HideWindow(false, nullptr, false);
  if (!addrList.empty()) return;
  addrList.push_back({{"address", address}, {"name", name}, {"phone", phone}, {"type", usual}});
  store();
}

void ExchangeAddressWnd::onClickClose() {
  HOTFIX(this);
  HideWindow(true, nullptr, true);
}

// --- The list ---

void ExchangeAddressWnd::onClickAddressList() {
  HOTFIX(this);
  if (!addrList.empty()) addrListWnd->setOpen(true, mine([this] { showList(); }), true, nullptr);
}

void ExchangeAddressWnd::onClickCloseAddressList() {
  HOTFIX(this);
  addrListWnd->HideWindow(true, nullptr, true);
}

// The last row offers one more.
void ExchangeAddressWnd::showList() {
  const int count = int(addrList.size());
  for (int i = 0; i <= count; ++i) {
    SceneObject& row = cellAt(*addrListContent, i);
    row.setActive(true);
    row.get<ExchangeAddrItem>()->init(i < count ? std::optional(addrList[size_t(i)]) : std::nullopt, i, this);
  }
  endCells(*addrListContent, count + 1);
}

void ExchangeAddressWnd::store() {
  auto list = nlohmann::ordered_json::array();
  for (const Address& address : addrList) {
    auto& one = list.emplace_back(nlohmann::ordered_json::object());
    for (const auto& [name, text] : address) one[name] = text;
  }
  PlayerPrefsOverride::SetString(key, JsonHelper::ToJsonStr(list));
}

void ExchangeAddressWnd::saveAddress(Address data, int index) {
  HOTFIX(this, data, index);
  if (index >= 0 && index < int(addrList.size()))
    addrList[size_t(index)] = data;
  else
    addrList.push_back(data);
  store();
  showList();
}

void ExchangeAddressWnd::deleteAddress(int index) {
  HOTFIX(this, index);
  if (index >= 0 && index < int(addrList.size())) addrList.erase(addrList.begin() + index);
  store();
  const auto found = std::ranges::find_if(addrList, isDefault);
  defaultIndex = found == addrList.end() ? -1 : int(found - addrList.begin());
  showList();
}

void ExchangeAddressWnd::setDefault(int index) {
  HOTFIX(this, index);
  if (index == defaultIndex || index < 0 || index >= int(addrList.size())) return;
  for (Address& address : addrList) address["type"] = other;
  addrList[size_t(index)]["type"] = usual;
  defaultIndex = index;
  store();
  showList();
}
