#pragma once

#include "engine/component.h"

// Makes its object as large as its text or its layout group needs.
class ContentFitter : public Component {
 public:
  bool horizontal = false, vertical = true;
  Vec2 least, most;  // limits; 0 for none

  void created() override { childrenChanged(); }
  void childrenChanged() override;

  static void members(Class&);

 private:
  Vec2 needed() const;
  void fit();
};
