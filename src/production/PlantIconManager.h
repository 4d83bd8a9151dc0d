#pragma once

#include "ui/IconDrag.h"

class ScrollView;
class Text;

// A seed of the planting panel, or its sickle. Pulled out of the panel it follows the finger over the fields,
// which sow or harvest themselves under it.
class PlantIconManager : public IconDrag {
 public:
  inline static bool plantdrag = false;    // one of them is being dragged
  inline static bool harvestFlag = false;  // and it harvests
  inline static Ref<SceneObject> currentDragObj;

  int cropID = 0;       // the item that grows
  int boundID = 0;      // the one that is counted in its place while the player has some
  int synthesisId = 0;  // the recipe
  int unlockLevel = 0;
  bool dragenabled = false;  // the player's level allows it
  bool isSickle = false;
  Ref<Text> num, lockText;
  Ref<SceneObject> Select;  // marks the seed that is looked for

  void initScrollRect(Ref<ScrollView> list);
  void initDragState(bool enabled);
  void putBack();  // ends a drag without sowing or harvesting any more
  void showAmount();

  void shown() override;
  void hidden() override;
  void frame(float seconds) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent&) override {}  // a quick finger leaves it before it is dragged
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  static void Clear();
  static void members(Class&);

 private:
  bool isPulled(const PointerEvent& event) const;

  Ref<ScrollView> scrollRect;
  Ref<SceneObject> baseParent;  // its cell
  Vec2 place;                   // in it
  Vec2 beginPos;                // of the finger, in the interface's units
  Vec2 listPlace;               // of its list, which the same finger may have moved meanwhile
  bool outflag = false;         // pulled out of the panel
};
