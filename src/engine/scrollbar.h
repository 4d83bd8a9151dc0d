#pragma once

#include "engine/scrollView.h"

// Shows where a scroll view is, and how much of it can be seen. Its handle can be pulled.
class Scrollbar : public Visual {
 public:
  Ref<ScrollView> view;  // without one, the nearest above
  Ref<SceneObject> handle;
  bool vertical = true;
  bool hides = true;  // while there is nothing to scroll

  void draw(Painter&) override { place(); }
  void OnDrag(const PointerEvent& event) override;

  static void members(Class&);

 private:
  ScrollView* scrolled() const;
  void place();
};
