#pragma once

#include "ui/PopUpWindow.h"

class FactoryStuffManager;
class Text;

// What a product is made of, how long that takes, and from which level on the player can make it.
class SkipItemUI : public PopUpWindow {
 public:
  static Ref<SkipItemUI> instance;

  int level = 0;                 // that the product needs
  Ref<UBuilding> curryBuilding;  // whose window asks

  void showCreateStuff(int id, int type);           // a product, with all that goes into it
  void showCreateStuff(int id, int num, int type);  // something of which so many are needed
  void Close();

  static std::string timeText(int seconds);  // "45", "01:30", "1:00:00" for a day

  void created() override;
  static void members(Class&);

 protected:
  bool opens(Ref<UBuilding> building) override;

 private:
  void add(int item, int num, int type);
  void describe(int id);

  Bound<FactoryStuffManager> stuff;  // the line that the others are made from
  Bound<SceneObject> stuffRoot, infoEnabled, infoLocked;
  Bound<Text> infoName, itemMessage, stuffTime, unlockLevel;
};
