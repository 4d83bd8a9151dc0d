#pragma once

#include <span>

#include "engine/enum.h"
#include "engine/sprite.h"
#include "engine/vec.h"

struct Vertex {
  Vec2 at;  // where the painter's transform is from: the object's or the world's units
  Vec2 uv;  // 0 to 1, from the texture's top left
  Color color;
};

// Outline: with a white line around it. Silhouette: the shape alone, in the vertex colour.
ENUM(Tint, Plain, Grey, Outline, Silhouette)

// Takes what is to be drawn, in order, and hands it on in batches of the same texture.
class Painter {
 public:
  virtual ~Painter() = default;

  // Triangles under `place` (object to world). Without a texture they are filled with the colours.
  virtual void triangles(const Affine& place, const std::shared_ptr<Texture>& texture,
                         std::span<const Vertex> vertices, std::span<const uint16_t> indices,
                         Tint tint = Tint::Plain) = 0;
  // A picture in a rectangle, the usual case.
  virtual void picture(const Affine& place, const Sprite& sprite, const Rect& where, Color color,
                       Tint tint = Tint::Plain) = 0;

  // Everything until the matching pop is multiplied or clipped. Clips are convex polygons in `place`.
  virtual void pushClip(const Affine& place, std::span<const Vec2> polygon) = 0;
  virtual void popClip() = 0;
  virtual void pushOpacity(float opacity) = 0;
  virtual void popOpacity() = 0;

  virtual Rect visible() const = 0;  // what of the world can be seen
  // False when nothing of this rectangle can be seen; what lies off the target needn't be drawn.
  virtual bool sees(const Affine& place, const Rect& what) const = 0;
  virtual bool blind() const = 0;  // nothing at all can be seen until the next pop
  // Pixels of the target in one unit under `place`; a text makes its characters at this size.
  virtual float pixelsPerUnit(const Affine& place) const = 0;
  // The same place, moved to whole pixels: a text drawn there stays sharp.
  virtual Affine onPixels(const Affine& place) const = 0;
};
