#pragma once

#include "core/orderedMap.h"
#include "ui/BaseWindow.h"

class Image;
class InputField;
class ServiceReply;
class Text;

// Where real goods are to be sent. The addresses stay on the phone, each player's for himself.
class ExchangeAddressWnd : public BaseWindow {
 public:
  using Address = OrderedMap<std::string, std::string>;  // address, name, phone, type

  std::vector<Address> addrList;
  int defaultIndex = -1;  // the one that is filled in at first; -1 for none

  void init(ServiceReply data, int num);  // a row of t_goods_exchange, and how many
  Address getTempAddress();               // the usual one; empty where there is none
  void updateInfo(Address data);
  void onClickConfirm();
  void onClickClose();

  // The list of addresses, in front of the form.
  void onClickAddressList();
  void onClickCloseAddressList();
  void saveAddress(Address data, int index);  // behind the last one it is a new one
  void deleteAddress(int index);
  void setDefault(int index);

  static void members(Class&);

 private:
  void showList();
  void store();

  Bound<Text> goodsName, goodsNum;
  Bound<Image> goodsIcon;
  Bound<InputField> addressText, nameText, phoneText;
  Bound<SceneObject> addressBtn, addrListContent;
  Bound<BaseWindow> addrListWnd;
};
