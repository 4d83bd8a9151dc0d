#include "engine/batcher.h"

#include <cmath>
#include <numbers>

#include "engine/log.h"
#include "engine/texture.h"

namespace {

uint32_t pack(Color color) {  // multiplied by its alpha already
  auto byte = [](float value) { return uint32_t(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

Color multiplied(Color color, float opacity) {
  const float alpha = std::clamp(color.a * opacity, 0.0f, 1.0f);
  return {color.r * alpha, color.g * alpha, color.b * alpha, alpha};
}

Rect shared(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.0f, std::min(a.right(), b.right()) - x),
          std::max(0.0f, std::min(a.top(), b.top()) - y)};
}

// Four corners that run along the axes.
bool upright(std::span<const Vec2> polygon) {
  if (polygon.size() != 4) return false;
  for (size_t i = 0; i < 4; ++i) {
    const Vec2 way = polygon[(i + 1) % 4] - polygon[i];
    if (std::min(std::abs(way.x), std::abs(way.y)) > 0.01f) return false;
  }
  return true;
}

float squared(float x, float y) {
  return x * x + y * y;
}

// An enlarged picture is read between its pixels, and at its edge it would take in what lies beside it in the
// texture. So much of the edge pixels is left out that the outermost point read is the middle of one.
float inset(float texels, float squaredPixels) {
  if (squaredPixels <= texels * texels || squaredPixels <= 1) return 0;
  const float pixels = std::sqrt(squaredPixels);
  return (pixels - texels) / (pixels - 1) / 2;
}

PixelArea wholePixels(const Rect& area) {
  const int x = int(std::floor(area.x)), y = int(std::floor(area.y));
  return {x, y, int(std::ceil(area.right())) - x, int(std::ceil(area.top())) - y};
}

struct Bounds {
  Rect pixels, uv;
};
Bounds bounds(std::span<const SoftCorner> corners) {
  Vec2 low = corners[0].at, high = low, uvLow = corners[0].uv, uvHigh = uvLow;
  for (const SoftCorner& c : corners) {
    low = {std::min(low.x, c.at.x), std::min(low.y, c.at.y)};
    high = {std::max(high.x, c.at.x), std::max(high.y, c.at.y)};
    uvLow = {std::min(uvLow.x, c.uv.x), std::min(uvLow.y, c.uv.y)};
    uvHigh = {std::max(uvHigh.x, c.uv.x), std::max(uvHigh.y, c.uv.y)};
  }
  return {{low.x, low.y, high.x - low.x, high.y - low.y},
          {uvLow.x, uvLow.y, uvHigh.x - uvLow.x, uvHigh.y - uvLow.y}};
}

// How much smaller than in the texture a triangle is shown.
float texelsPerPixel(const SoftCorner& a, const SoftCorner& b, const SoftCorner& c, Vec2 texture) {
  const float pixels = std::abs(Vec2::cross(b.at - a.at, c.at - a.at));
  const float texels = std::abs(Vec2::cross((b.uv - a.uv) * texture, (c.uv - a.uv) * texture));
  return texels > pixels && pixels > 0 ? std::sqrt(texels / pixels) : 1;
}

}  // namespace

void Batcher::begin(Renderer& renderer, const std::shared_ptr<Texture>& target, Vec2 size) {
  this->renderer = &renderer;
  this->size = size;
  clips.assign(1, {{0, 0, size.x, size.y}});
  opacities.assign(1, 1);
  renderer.begin(target);
}

void Batcher::end() {
  flush();
  texture = nullptr;
  renderer->end();
}

void Batcher::look(const Affine& view, const Rect& part) {
  this->view = view;
  clips.assign(1, {shared(part, {0, 0, size.x, size.y})});
  opacities.assign(1, 1);
}

void Batcher::fill(Color color) {
  if (color.a <= 0) return;
  use(nullptr, 1);
  quad({}, clips[0].part, {}, pack(multiplied(color, 1)));
}

// --- What is seen ---

Rect Batcher::visible() const {
  return view.inverse().bounds(clips.back().part);
}

bool Batcher::sees(const Affine& place, const Rect& what) const {
  return (view * place).bounds(what).overlaps(clips.back().part) && opacities.back() > 0;
}

bool Batcher::blind() const {
  return opacities.back() <= 0 || clips.back().part.w <= 0 || clips.back().part.h <= 0;
}

// What reaches beyond the target itself need not be cut; the renderer leaves that out.
bool Batcher::insidePart(const Rect& pixels) const {
  const Rect& part = clips.back().part;
  if (part == Rect{0, 0, size.x, size.y}) return true;
  return pixels.x >= part.x && pixels.y >= part.y && pixels.right() <= part.right() &&
         pixels.top() <= part.top();
}

float Batcher::pixelsPerUnit(const Affine& place) const {
  const Affine p = view * place;
  return std::sqrt(std::abs(p.a * p.d - p.b * p.c));
}

Affine Batcher::onPixels(const Affine& place) const {
  const Affine p = view * place;
  if (p.b != 0 || p.c != 0 || view.b != 0 || view.c != 0) return place;
  Affine moved = place;
  moved.tx += (std::round(p.tx) - p.tx) / view.a;
  moved.ty += (std::round(p.ty) - p.ty) / view.d;
  return moved;
}

// --- Clips and opacity ---

void Batcher::pushClip(const Affine& place, std::span<const Vec2> given) {
  Clip clip = clips.back();
  const Affine toPixels = view * place;
  polygon.clear();
  for (Vec2 point : given) polygon.push_back(toPixels(point));
  clip.part = shared(clip.part, Rect::around(polygon));
  if (polygon.size() > 2 && !upright(polygon)) {
    if (shapes.size() == clip.shapes) shapes.emplace_back();
    shapes[clip.shapes++].set(polygon);
  }
  clips.push_back(clip);
}

void Batcher::popClip() {
  if (clips.size() > 1) clips.pop_back();
}

void Batcher::pushOpacity(float opacity) {
  opacities.push_back(opacities.back() * std::clamp(opacity, 0.0f, 1.0f));
}

void Batcher::popOpacity() {
  if (opacities.size() > 1) opacities.pop_back();
}

// --- Runs of the same texture ---

void Batcher::use(const std::shared_ptr<Texture>& wanted, float texelsPerPixel) {
  int wantedLevel = 0;
  if (texelsPerPixel > 1.8f)
    for (int last = wanted->levelCount() - 1; texelsPerPixel > 1.8f && wantedLevel < last; ++wantedLevel)
      texelsPerPixel /= 2;
  if (wanted == texture && wantedLevel == level) return;
  flush();
  texture = wanted;
  level = wantedLevel;
}

void Batcher::flush() {
  if (!indices.empty()) guarded([&] { renderer->draw(texture, level, corners, indices); });
  corners.clear();
  indices.clear();
}

void Batcher::quad(const Affine& toPixels, const Rect& where, const Rect& uv, uint32_t color) {
  const int first = int(corners.size());
  const Vec2 start = toPixels({where.x, where.y});
  const Vec2 right{toPixels.a * where.w, toPixels.b * where.w},
      up{toPixels.c * where.h, toPixels.d * where.h};
  const Corner quad[] = {{start + up, color, {uv.x, uv.y}},
                         {start + up + right, color, {uv.right(), uv.y}},
                         {start + right, color, {uv.right(), uv.top()}},
                         {start, color, {uv.x, uv.top()}}};
  const int two[] = {first, first + 1, first + 2, first, first + 2, first + 3};
  corners.insert(corners.end(), std::begin(quad), std::end(quad));
  indices.insert(indices.end(), std::begin(two), std::end(two));
}

void Batcher::addClipped(Piece& piece) {
  const Rect& part = clips.back().part;
  for (const Border& border : {Border{{1, 0}, part.x}, Border{{-1, 0}, -part.right()}, Border{{0, 1}, part.y},
                               Border{{0, -1}, -part.top()}}) {
    border.cut(piece);
    if (piece.size() < 3) return;
  }
  addThrough(0, piece);
}

// Through the shapes from the given one on.
void Batcher::addThrough(size_t shape, const Piece& piece) {
  if (shape < clips.back().shapes)
    return shapes[shape].cut(piece, [&](const Piece& left) { addThrough(shape + 1, left); });
  const int first = int(corners.size());
  for (const SoftCorner& corner : piece) corners.push_back({corner.at, pack(corner.color), corner.uv});
  for (int i = 2; i < int(piece.size()); ++i)
    for (int corner : {0, i - 1, i}) indices.push_back(first + corner);
}

// A white line around a shape is the shape, drawn in white a little to each side.
template <class Draw>
void Batcher::withLine(Draw draw) {
  constexpr int ways = 12;
  const float width = std::max(1.5f, 3 * size.y / 1080);
  const Affine middle = view;
  for (int i = 0; i < ways; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * float(i) / ways;
    view.tx = middle.tx + width * std::cos(angle);
    view.ty = middle.ty + width * std::sin(angle);
    draw(Tint::Silhouette);
  }
  view = middle;
  draw(Tint::Plain);
}

// --- Drawing ---

void Batcher::picture(const Affine& place, const Sprite& sprite, const Rect& where, Color color, Tint tint) {
  if (!sprite || !sprite->texture) return;
  if (tint == Tint::Outline)
    return withLine([&](Tint look) {
      picture(place, sprite, where, look == Tint::Plain ? color : Color{1, 1, 1, color.a}, look);
    });

  const Affine toPixels = view * place;
  const Rect pixels = toPixels.bounds(where);
  const float opacity = opacities.back();
  if (!pixels.overlaps(clips.back().part) || color.a * opacity <= 0) return;

  const std::shared_ptr<Texture>& plain = sprite->texture;
  const Rect& area = sprite->area;
  const float across = squared(toPixels.a, toPixels.b) * where.w * where.w;
  const float texels = area.w * area.w > across ? area.w / std::sqrt(across) : 1;
  use(tint == Tint::Plain ? plain : plain->tinted(tint, wholePixels(area)), texels);

  const float tall = squared(toPixels.c, toPixels.d) * where.h * where.h;
  const Vec2 in{inset(area.w, across), inset(area.h, tall)};
  const float right = 1 / float(plain->width()), down = 1 / float(plain->height());
  const Rect uv{(area.x + in.x) * right, (area.y + in.y) * down, (area.w - 2 * in.x) * right,
                (area.h - 2 * in.y) * down};
  const Color shade = multiplied(color, opacity);
  const bool whole = clips.back().shapes == 0 && insidePart(pixels);
  const std::vector<Vec2>& outline = sprite->outline;
  if (whole && outline.empty()) return quad(toPixels, where, uv, pack(shade));

  piece.clear();
  const auto add = [&](Vec2 part) {  // of the picture, from its lower left
    piece.push_back({toPixels({where.x + part.x * where.w, where.y + part.y * where.h}),
                     {uv.x + part.x * uv.w, uv.top() - part.y * uv.h},
                     shade});
  };
  if (outline.empty())
    for (const Vec2 part : {Vec2{0, 1}, {1, 1}, {1, 0}, {0, 0}}) add(part);
  for (const Vec2 point : outline)
    add(Vec2{point.x / sprite->size.x, point.y / sprite->size.y} + sprite->pivot);
  whole ? addThrough(0, piece) : addClipped(piece);
}

void Batcher::triangles(const Affine& place, const std::shared_ptr<Texture>& texture,
                        std::span<const Vertex> vertices, std::span<const uint16_t> indices, Tint tint) {
  if (vertices.empty() || indices.size() < 3 || blind()) return;
  if (tint == Tint::Outline)
    return withLine([&](Tint look) { triangles(place, texture, vertices, indices, look); });

  const Affine toPixels = view * place;
  const float opacity = opacities.back();
  soft.clear();
  for (const Vertex& v : vertices)
    soft.push_back({toPixels(v.at),
                    {std::clamp(v.uv.x, 0.0f, 1.0f), std::clamp(v.uv.y, 0.0f, 1.0f)},
                    multiplied(v.color, opacity)});
  const auto [pixels, uv] = bounds(soft);
  if (!pixels.overlaps(clips.back().part)) return;

  if (texture) {
    const Rect area{uv.x * texture->width(), uv.y * texture->height(), uv.w * texture->width(),
                    uv.h * texture->height()};
    const float texels =
        texelsPerPixel(soft[indices[0]], soft[indices[1]], soft[indices[2]], texture->size());
    use(tint == Tint::Plain ? texture : texture->tinted(tint, wholePixels(area)), texels);
  } else {
    use(nullptr, 1);
  }

  if (clips.back().shapes == 0 && insidePart(pixels)) {
    const int first = int(corners.size());
    for (const SoftCorner& corner : soft) corners.push_back({corner.at, pack(corner.color), corner.uv});
    for (uint16_t index : indices) this->indices.push_back(first + index);
    return;
  }
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    piece.clear();
    for (size_t corner = i; corner < i + 3; ++corner) piece.push_back(soft[indices[corner]]);
    addClipped(piece);
  }
}
