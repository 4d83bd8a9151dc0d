#pragma once

#include "engine/text.h"

// Spreads the characters of nearly full lines so that they fill the width. Numbers stay together.
class TextSpaceCtrl : public MeshModifier {
 public:
  enum HorizontalAligmentType : int { Left, Center, Right };
  float fSpacing = 1;  // 0 leaves the text alone

  void toUpdate();
  void ModifyMesh(std::span<Vertex> vertices) override;

  void started() override { toUpdate(); }
  void frame(float) override { toUpdate(); }
  static void members(Class&);

 private:
  static HorizontalAligmentType placement(const Text& label);

  std::string cache;  // the text looked at last
};
