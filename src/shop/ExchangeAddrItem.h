#pragma once

#include <optional>

#include "shop/ExchangeAddressWnd.h"

class Button;
class Toggle;

// A row in the list of addresses, or the one that offers a further address.
class ExchangeAddrItem : public Component {
 public:
  using Address = ExchangeAddressWnd::Address;
  enum { Shown, Edited };
  int index = 0, mode = Shown;
  bool isdefault = false;

  void init(std::optional<Address> data, int index, Ref<ExchangeAddressWnd> manager);
  void onClickAddAddress();  // the row itself
  void onClickEdit();
  void onClickSave();
  void onClickDelete();
  void onClickCancel();
  void onClickClose();
  void onDefaultChange();
  void updateDefault(bool state);

  static void members(Class&);

 private:
  void show();
  void edit(bool on);

  Ref<ExchangeAddressWnd> manager;
  std::optional<Address> addrData;  // none in the row that offers one more
  Bound<Toggle> defaultToggle;
  Bound<InputField> nameText, phoneText, addrText;
  Bound<SceneObject> infoNode, addTip, btnEdit, btnSave, btnDelete, btnCancel;
};
