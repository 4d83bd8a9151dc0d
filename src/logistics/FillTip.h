#pragma once

#include <string>

#include "engine/component.h"

class Button;
class Image;
class NotEnoughUIManager;
class Text;

// What the tip can be opened for: an order of the port, a carriage of a train.
class Fillable : public Component {
 public:
  struct Slot {
    int order = 0;  // or the train
    int itemId = 0, num = 0;
    int experience = 0;  // that it brings
    bool isFull = false;
  };
  virtual Slot slot(int index) = 0;  // from 1; without an item where there is none
  virtual Vec3 getItemPosition(int index) = 0;
  virtual void fill(int index, int repayOption) = 0;  // asks the server; 0, or the item that pays instead

  static void members(Class&);
};

// A small pop-up beside a slot: what belongs there, and the buttons that load it or something in its place.
class FillTip : public Component {
 public:
  static Ref<FillTip> instance;  // opened last

  void show(int buildingType, int moduleType, Ref<Fillable> target, int index);
  void onFill(bool repay);
  void close();
  void UpdateShowUI();  // what was missing has been bought
  void updatePosition();
  void UpdateReward();  // what is missing can be bought

  static void members(Class&);

 private:
  void showRepay();

  Bound<Image> icon, repayIcon;
  Bound<Text> itemNum, repayNum, repayTip, expNum;
  Bound<Button> repayBtn;
  Bound<SceneObject> infoNode, board, arrow;
  Ref<Fillable> target;
  int moduleType = 0, buildingType = 0, index = 0;
  int itemId = 0, needNum = 0, notEnoughNum = 0;
  int repayUnit = 0, repayCost = 0;
};
