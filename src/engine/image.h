#pragma once

#include "engine/graphic.h"

ENUM(Fill, Whole, Horizontal, Vertical, Radial)
ENUM(Side, Left, Right, Bottom, Top)

// A sprite in the object's rectangle, or a plain colour without one. A sprite with borders is stretched
// between them.
class Image : public Graphic {
 public:
  Sprite sprite;
  Tint tint = Tint::Plain;
  bool tiled = false;      // repeated at its own size instead of stretched
  bool keepShape = false;  // as large as fits, with the proportions of the sprite
  float hitAlpha = 0;      // touches go through where the sprite is less opaque

  // How much of the picture is there: a bar, or what a clock's hand has passed.
  Fill fill = Fill::Whole;
  Side fillFrom = Side::Left;
  bool clockwise = true;
  float fillAmount = 1;

  void setNaturalSize();

  void draw(Painter& painter) override;
  bool hits(Vec2 place) const override;

  static void members(Class&);

 private:
  struct Mesh;
  Rect shownRect(const Sprite& shown) const;
  void remake(const Sprite& shown, Color color);

  std::shared_ptr<Mesh> mesh_;  // kept while nothing changes
};
