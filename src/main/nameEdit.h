#pragma once

#include <string>
#include <vector>

#include "engine/inputField.h"
#include "net/awaited.h"

// The window in which the player names the town.
class nameEdit : public Component {
 public:
  static Ref<nameEdit> instance;

  void show(bool needguide);  // the guide explains it, if it has not yet
  void readNameData();
  void createRandomName();
  void onEditChange();
  void changeName();
  void onClose();
  void onNamechgCallback(std::string name);  // the server has taken it

  void started() override;
  static void members(Class&);

 private:
  Bound<InputField> nameText;
  std::vector<std::string> firstName;
  Net::Awaited renames;
};
