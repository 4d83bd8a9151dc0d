#pragma once

#include "engine/visual.h"

// Triangles that code makes and changes.
class MeshRenderer : public WorldVisual {
 public:
  std::vector<Vec2> vertices;
  std::vector<Vec2> uvs;            // 0 to 1, from the texture's top left; needed with a texture only
  std::vector<Color> colors;        // none: all white
  std::vector<uint16_t> triangles;  // three indices each
  std::shared_ptr<Texture> texture;
  Color color;  // for all of it

  void draw(Painter& painter) override;
  Rect bounds() const override;

  static void members(Class&);

 private:
  std::vector<Vertex> corners;  // kept for its memory
};
