#pragma once

#include "engine/component.h"
#include "ui/WindowManager.h"

class NotEnoughUIManager;
class UBuilding;

// Lets a cell with an item answer to a finger. Held, it says what the item is or how it is made. When a
// product is dragged although something for it is missing, that can be bought. It stands on the object that
// has the cell's button, if there is one.
class TextMsgManager : public Component {
 public:
  enum Kind : int { thing, product, needed };  // of which something that can be made shows its recipe
  int Type = thing;
  std::string ProductType;  // "Breed" or "Factory": what a product needs
  Ref<SceneObject> Parent;  // says with "itemId" and "itemType" what the cell shows; else the cell itself
  float longPressThreshold = 0.2f;  // seconds
  int ItemId = 0, itemType = 0;     // as found there

  // What a product or a needed thing is, and the window that shows its recipe.
  void Init(int itemId, int num, Ref<UBuilding> building, int type, int windowType);
  bool CheckNotEnough(int id);  // lists what is missing for a product
  void BreedShowUI();           // and opens the list

  void OnLongPress();
  void GetId();  // finds ItemId and itemType
  void CloseItemMessage();

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  void dragged();
  void endDrag();
  Ref<NotEnoughUIManager> notEnough() const;

  int id = 0, num = 0, BuildingType = 0, windowType = WindowType::SkipUI;
  Ref<UBuilding> curryBuilding;
  bool isPressing = false;
  float pressTime = 0;
  Vec2 initialPosition;
  int finger = 0;
  bool isUIShow = false;  // the bubble is open
};
