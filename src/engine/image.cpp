#include "engine/image.h"

#include <numbers>
#include <tuple>

#include "engine/control.h"
#include "engine/object.h"
#include "engine/texture.h"

MEMBERS(Image, Graphic, sprite, tint, tiled, keepShape, hitAlpha, fill, fillFrom, clockwise, fillAmount,
        setNaturalSize)

namespace {

using Polygon = std::vector<Vertex>;

// Keeps what lies on the side to which `way` points.
struct HalfPlane {
  Vec2 through, way;

  Polygon cut(const Polygon& whole) const {
    Polygon left;
    for (size_t i = 0; i < whole.size(); ++i) {
      const Vertex &a = whole[i], &b = whole[(i + 1) % whole.size()];
      const float inA = Vec2::dot(a.at - through, way), inB = Vec2::dot(b.at - through, way);
      if (inA >= 0) left.push_back(a);
      if ((inA > 0 && inB < 0) || (inA < 0 && inB > 0)) {
        const float part = inA / (inA - inB);
        left.push_back({lerp(a.at, b.at, part), lerp(a.uv, b.uv, part), a.color});
      }
    }
    return left;
  }
};

// One axis of a picture: from place to place, with the part of the sprite that is shown there, from 0 to 1.
struct Span {
  float from, to, partFrom, partTo;
};

std::vector<Span> whole(float start, float length) {
  return {{start, start + length, 0, 1}};
}

// The borders keep their size, unless there is no room for both.
std::vector<Span> sliced(float start, float length, float low, float high, float natural) {
  const float fitting = low + high > length ? length / (low + high) : 1;
  const float a = start + low * fitting, b = start + length - high * fitting;
  const float partA = low / natural, partB = 1 - high / natural;
  return {{start, a, 0, partA}, {a, b, partA, partB}, {b, start + length, partB, 1}};
}

std::vector<Span> tiles(float start, float length, float natural) {
  std::vector<Span> all;
  natural = std::max(natural, length / 200);
  for (float at = 0; at < length; at += natural) {
    const float shown = std::min(natural, length - at);
    all.push_back({start + at, start + at + shown, 0, shown / natural});
  }
  return all;
}

Vec2 direction(Side side) {
  constexpr Vec2 ways[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
  return ways[int(side)];
}

Vec2 turned(Vec2 way, float angle) {
  const float c = std::cos(angle), s = std::sin(angle);
  return {c * way.x - s * way.y, s * way.x + c * way.y};
}

// The areas that a fill leaves, each between half planes.
std::vector<std::vector<HalfPlane>> areas(const Image& image, const Rect& box) {
  const float amount = std::clamp(image.fillAmount, 0.0f, 1.0f);
  const Vec2 start = direction(image.fillFrom);
  if (image.fill == Fill::Radial) {
    // Up to half a turn is what lies behind the start and before the end; beyond, half a turn comes first.
    const float turn = (image.clockwise ? -2 : 2) * std::numbers::pi_v<float>;
    const auto between = [&](float from, float to) {
      return std::vector<HalfPlane>{{box.center(), turned(start, turn * (from + 0.25f))},
                                    {box.center(), turned(start, turn * (to - 0.25f))}};
    };
    if (amount <= 0.5f) return {between(0, amount)};
    return {between(0, 0.5f), between(0.5f, amount)};
  }
  const bool across = image.fill == Fill::Horizontal;
  const bool backwards = image.fillFrom == Side::Right || image.fillFrom == Side::Top;
  const Vec2 way = Vec2{across ? 1.0f : 0, across ? 0 : 1.0f} * (backwards ? 1.0f : -1.0f);
  const float part = backwards ? 1 - amount : amount;
  return {{{Vec2{box.x, box.y} + box.size() * part, way}}};
}

}  // namespace

struct Image::Mesh {
  std::tuple<Sprite, Rect, Color, bool, Fill, Side, bool, float> madeFor;
  std::vector<Vertex> vertices;
  std::vector<uint16_t> indices;

  void add(const Polygon& polygon) {
    const size_t first = vertices.size();
    if (polygon.size() < 3 || first + polygon.size() > UINT16_MAX) return;
    vertices.insert(vertices.end(), polygon.begin(), polygon.end());
    for (size_t i = 2; i < polygon.size(); ++i)
      for (size_t corner : {size_t(0), i - 1, i}) indices.push_back(uint16_t(first + corner));
  }
};

void Image::setNaturalSize() {
  if (sprite) object().setSize(sprite->size);
}

Rect Image::shownRect(const Sprite& shown) const {
  const Rect box = object().rect();
  if (!keepShape || !shown || shown->size.x <= 0 || shown->size.y <= 0) return box;
  const Vec2 size = shown->size * std::min(box.w / shown->size.x, box.h / shown->size.y);
  return {box.center().x - size.x / 2, box.center().y - size.y / 2, size.x, size.y};
}

void Image::remake(const Sprite& shown, Color shade) {
  const Rect box = shownRect(shown);
  const auto inputs = std::tie(shown, box, shade, tiled, fill, fillFrom, clockwise, fillAmount);
  if (mesh_ && mesh_->madeFor == inputs) return;
  mesh_ = std::make_shared<Mesh>();
  mesh_->madeFor = inputs;

  std::vector<Span> columns = whole(box.x, box.w), rows = whole(box.y, box.h);
  Rect uv;
  if (shown) {
    const SpriteData& own = *shown;
    const Vec2 size = own.texture->size();
    uv = {own.area.x / size.x, own.area.y / size.y, own.area.w / size.x, own.area.h / size.y};
    if (tiled) {
      columns = tiles(box.x, box.w, own.size.x);
      rows = tiles(box.y, box.h, own.size.y);
    } else {
      if (own.left + own.right > 0) columns = sliced(box.x, box.w, own.left, own.right, own.size.x);
      if (own.bottom + own.top > 0) rows = sliced(box.y, box.h, own.bottom, own.top, own.size.y);
    }
  }
  const auto corner = [&](float x, float y, float partX, float partY) {
    return Vertex{{x, y}, {uv.x + partX * uv.w, uv.y + (1 - partY) * uv.h}, shade};
  };
  const auto left = fill == Fill::Whole ? std::vector<std::vector<HalfPlane>>(1) : areas(*this, box);
  for (const Span& y : rows)
    for (const Span& x : columns) {
      if (x.to <= x.from || y.to <= y.from) continue;
      const Polygon quad{corner(x.from, y.to, x.partFrom, y.partTo), corner(x.to, y.to, x.partTo, y.partTo),
                         corner(x.to, y.from, x.partTo, y.partFrom),
                         corner(x.from, y.from, x.partFrom, y.partFrom)};
      for (const auto& area : left) {
        Polygon piece = quad;
        for (const HalfPlane& half : area) piece = half.cut(piece);
        mesh_->add(piece);
      }
    }
}

void Image::draw(Painter& painter) {
  Dress dress{&sprite, color, tint};
  if (object().has(hControl))
    if (const Control* control = object().get<Control>()) control->dress(dress);
  const Sprite& shown = *dress.sprite;

  const bool plain =
      shown && fill == Fill::Whole && !tiled && shown->left + shown->right + shown->top + shown->bottom == 0;
  if (plain) return painter.picture(object().toWorld(), shown, shownRect(shown), dress.color, dress.tint);
  remake(shown, dress.color);
  painter.triangles(object().toWorld(), shown ? shown->texture : nullptr, mesh_->vertices, mesh_->indices,
                    dress.tint);
}

bool Image::hits(Vec2 place) const {
  const Rect box = shownRect(sprite);
  if (!touchable || !box.contains(place)) return false;
  if (hitAlpha <= 0 || !sprite) return true;
  const Rect& area = sprite->area;
  const Vec2 part = (place - Vec2{box.x, box.y}) * Vec2{1 / box.w, 1 / box.h};
  const int x = int(area.x + part.x * area.w), y = int(area.y + (1 - part.y) * area.h);
  return sprite->texture->alpha(x, std::min(y, int(area.top()) - 1)) >= hitAlpha * 255;
}
