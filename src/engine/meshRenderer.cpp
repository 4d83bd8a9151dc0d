/*
 * Merges the separate lists of places, texture places and colors into corners at each draw, and
 * hands them to the painter as triangles.
 */
#include "engine/meshRenderer.h"

#include "engine/texture.h"

MEMBERS(MeshRenderer, WorldVisual, vertices, uvs, colors, triangles, texture, color)

void MeshRenderer::draw(Painter& painter) {
  corners.clear();
  for (size_t i = 0; i < vertices.size(); ++i)
    corners.push_back(
        {vertices[i], i < uvs.size() ? uvs[i] : Vec2{}, i < colors.size() ? colors[i] * color : color});
  // A wrong index throws here, before the painter gets the lists.
  for (uint16_t index : triangles)
    if (index >= corners.size()) throw std::out_of_range("a mesh has no vertex " + std::to_string(index));
  painter.triangles(object().toWorld(), texture, corners, triangles);
}

Rect MeshRenderer::bounds() const {
  return Rect::around(vertices);
}
