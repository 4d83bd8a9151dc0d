#include "engine/rawImage.h"

#include "engine/object.h"
#include "engine/texture.h"

MEMBERS(RawImage, Graphic, texture, part)

void RawImage::draw(Painter& painter) {
  const Rect box = object().rect();
  const float top = 1 - part.top(), bottom = 1 - part.y;  // pictures count from the top
  const Vertex corners[] = {{{box.x, box.top()}, {part.x, top}, color},
                            {{box.right(), box.top()}, {part.right(), top}, color},
                            {{box.right(), box.y}, {part.right(), bottom}, color},
                            {{box.x, box.y}, {part.x, bottom}, color}};
  constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
  painter.triangles(object().toWorld(), std::const_pointer_cast<Texture>(texture), corners, indices);
}
