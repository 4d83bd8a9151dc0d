#pragma once

#include "ui/IconDrag.h"

class ScrollView;
class Text;

// A product in the list of a factory. Pulled up out of the list it follows the finger; dropped on the machine
// or its queue it is made. Sideways the list is pulled.
class FactoryProduceIcon : public IconDrag {
 public:
  int id = 0;           // the item
  int synthesisId = 0;  // its recipe
  int unlockLevel = 0;

  void initScrollRect(Ref<ScrollView> list);
  // How many the player can make now; without a name the old one stays.
  void updateInfo(int num, const std::string& name);
  void initDragState(bool enabled);                      // the player's level allows it
  bool produce(int produceID);                           // everything that goes into it is there
  void OpenSkipUI();                                     // says how it is made
  void ExitPointer(const PointerEvent& event) override;  // ends a press or a drag without making anything
  void exitDrag();

  void shown() override;
  void OnPointerExit(const PointerEvent&) override {}  // a quick finger leaves it before it is dragged
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  static void members(Class&);

 private:
  bool isPulled(const PointerEvent& event) const;
  bool isOverFactory() const;
  void letListGo(const PointerEvent& event);
  void pullOut();
  void putBack();
  bool drop();
  void showLabels(bool on);

  Bound<SceneObject> nameBoard, numBoard;  // the first child of each is the text
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> baseParent;  // its place in the list
  Vec2 beginPos;                // of the finger, in the interface's units
  int preIndex = 0;             // among the objects of its place
  bool dragenabled = false;
  bool pullsList = false;  // which follows the finger until the icon does
  bool outflag = false;    // pulled out of the list
};
