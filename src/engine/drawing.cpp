#include "engine/drawing.h"

#include "engine/app.h"
#include "engine/assets.h"
#include "engine/batcher.h"
#include "engine/camera.h"
#include "engine/stage.h"
#include "engine/texture.h"

MEMBERS(Visual, Component, touchable)
MEMBERS(WorldVisual, Visual, sortingLayer, sortingOrder)

namespace {

Batcher painter;  // keeps its memory from frame to frame

// Screen points count from the bottom, pixels of a picture from the top.
Affine upsideDown(float height) {
  return {1, 0, 0, -1, 0, height};
}

void drawCamera(const Camera& camera, float height) {
  const Rect view = camera.view();
  painter.look(upsideDown(height) * camera.toPixels(), {view.x, height - view.top(), view.w, view.h});
  painter.fill(camera.background);
  Stage::draw(painter, camera.layerBits());
}

bool isDrawnBelow(const Component& component) {
  const unsigned handles = component.type().handles;
  return handles & hVisual && !(handles & hDrawsTree) && component.active();
}

// Answers which of the components were drawn, one bit each.
uint64_t drawOwn(const SceneObject& object, Painter& painter) {
  uint64_t drawn = 0;
  const auto& components = object.components();
  for (size_t i = 0; i < components.size(); ++i) {
    if (!isDrawnBelow(*components[i])) continue;
    guarded([&] {
      Visual& visual = static_cast<Visual&>(*components[i]);
      if (!visual.wrapsChildren() && !painter.sees(object.toWorld(), visual.bounds())) return;
      visual.draw(painter);
      drawn |= uint64_t(1) << i;
    });
  }
  return drawn;
}

void finishOwn(const SceneObject& object, Painter& painter, uint64_t drawn) {
  for (size_t i = object.components().size(); i--;)
    if (drawn >> i & 1)
      guarded([&] { static_cast<Visual&>(*object.components()[i]).drawAfterChildren(painter); });
}

}  // namespace

void drawScreen(Renderer& renderer, const std::shared_ptr<Texture>& target) {
  for (const Ref<Camera>& camera : Camera::all()) {
    if (!camera->target) continue;
    painter.begin(renderer, camera->target, camera->target->size());
    drawCamera(*camera, camera->target->size().y);
    painter.end();
  }
  const Vec2 size = Screen::size();
  painter.begin(renderer, target, size);
  if (target) painter.fill({0, 0, 0, 1});  // the screen is black already
  for (const Ref<Camera>& camera : Camera::all())
    if (!camera->target) drawCamera(*camera, size.y);
  for (const Ref<Canvas>& canvas : Canvas::all()) {
    painter.look(upsideDown(size.y) * canvas->toPixels(), {0, 0, size.x, size.y});
    drawTree(canvas->object(), painter);
  }
  painter.end();
}

// A cell of a long list, with some room for what sticks out of it.
static bool isOutOfSight(const SceneObject& cell, const Painter& painter) {
  constexpr float around = 40;
  const Rect box = cell.rect();
  return cell.box() && !painter.sees(cell.toWorld(), {box.x - around, box.y - around, box.w + 2 * around,
                                                      box.h + 2 * around});
}

void drawTree(SceneObject& object, Painter& painter) {
  if (!object.activeInScene()) return;
  const uint64_t drawn = object.has(hVisual) ? drawOwn(object, painter) : 0;
  if (!painter.blind())
    for (int i = 0; i < object.childCount(); ++i) {
      SceneObject& child = object.child(i);
      if (object.has(hCells) && isOutOfSight(child, painter)) continue;
      if (!child.has(hDrawsTree) || !child.get<Canvas>()) drawTree(child, painter);
    }
  if (drawn) finishOwn(object, painter, drawn);
}

bool prepareNext(const Atlas& atlas) {
  if (App::headless()) return false;
  constexpr int usual = 3;  // levels: others are seen from very far only
  for (const auto& [name, sprite] : atlas.sprites)
    for (int level = 0; level < std::min(usual, sprite->texture->levelCount()); ++level)
      if (App::renderer().prepare(sprite->texture, level)) return true;
  return false;
}
