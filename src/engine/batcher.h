#pragma once

#include <vector>

#include "engine/clip.h"
#include "engine/painter.h"
#include "engine/renderer.h"

// The painter: reckons everything into pixels of the target, leaves out what can't be seen, and hands runs of
// the same texture to a renderer in one piece.
class Batcher : public Painter {
 public:
  // Everything from here to end() goes into one picture; see Renderer::begin.
  void begin(Renderer& renderer, const std::shared_ptr<Texture>& target, Vec2 size);
  void end();
  // How places become pixels from the target's top left, and the part of the target that may be touched.
  void look(const Affine& view, const Rect& part);
  void fill(Color color);  // that part

  void triangles(const Affine& place, const std::shared_ptr<Texture>& texture,
                 std::span<const Vertex> vertices, std::span<const uint16_t> indices, Tint tint) override;
  void picture(const Affine& place, const Sprite& sprite, const Rect& where, Color color, Tint tint) override;
  void pushClip(const Affine& place, std::span<const Vec2> polygon) override;
  void popClip() override;
  void pushOpacity(float opacity) override;
  void popOpacity() override;
  Rect visible() const override;
  bool sees(const Affine& place, const Rect& what) const override;
  float pixelsPerUnit(const Affine& place) const override;
  bool blind() const override;
  Affine onPixels(const Affine& place) const override;

 private:
  struct Clip {
    Rect part;          // of the target, in pixels
    size_t shapes = 0;  // how many of the other shapes count
  };

  void use(const std::shared_ptr<Texture>& texture, float texelsPerPixel);
  void flush();
  void quad(const Affine& toPixels, const Rect& where, const Rect& uv, uint32_t color);
  void addClipped(Piece& piece);
  void addThrough(size_t shape, const Piece& piece);
  bool insidePart(const Rect& pixels) const;
  template <class Draw>
  void withLine(Draw draw);

  Renderer* renderer = nullptr;
  Affine view;
  Vec2 size;
  std::vector<Clip> clips;
  std::vector<ClipShape> shapes;
  std::vector<float> opacities;

  std::shared_ptr<Texture> texture;  // of the run
  int level = 0;
  std::vector<Corner> corners;
  std::vector<int> indices;
  std::vector<SoftCorner> soft;  // kept for their memory
  Piece piece;
  std::vector<Vec2> polygon;
};
