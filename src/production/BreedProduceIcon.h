#pragma once

#include <set>

#include "ui/IconDrag.h"

class Image;
class Text;
class UBuilding;

// The feed of a farm. The player drags it over the pens: each hungry animal that it touches gets some, as
// long as there is any.
class BreedProduceIcon : public IconDrag {
 public:
  int id = 0;           // what the animals give for it
  int synthesisId = 0;  // the recipe
  int costid = 0;       // the feed itself

  void offer(Ref<UBuilding> farm);                                 // what is fed there
  void updateState(int id, int synthesisId, int num, int costid);  // so many of the feed are left
  void updateNum();
  bool produce(int produceID);  // there is enough for one more animal
  int CheckNeedFeedNum();       // that one takes
  void ExitPointer(const PointerEvent& event) override;

  void frame(float seconds) override;
  void OnPointerExit(const PointerEvent&) override {}  // a quick finger leaves it before it is dragged
  void OnBeginDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnTriggerEnter(SceneObject& other) override { feed(other); }
  void OnTriggerStay(SceneObject& other) override { feed(other); }
  static void members(Class&);

 private:
  void feed(SceneObject& box);

  std::set<int> sendstate;  // the boxes that have got something in this drag
  Ref<SceneObject> baseParent;
  Vec2 rest;
  int preIndex = 0;  // among the objects of its place

  Bound<Text> itemNum, itemName;
};
