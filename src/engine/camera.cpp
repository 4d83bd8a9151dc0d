/*
 * Keeps the lists of active cameras and canvases and reckons between the world and screen points.
 * shown() and hidden() enter and remove an object, and the lists with an `order` are sorted again
 * when all() is asked for. The screen size is shared by all of it: Screen::resize changes it and
 * fits the canvases anew. The other conversions of a camera or canvas rest on its toPixels().
 */
#include "engine/camera.h"

#include <numbers>

#include "engine/drawing.h"
#include "engine/scene.h"
#include "engine/texture.h"
#include "engine/treeOrder.h"

MEMBERS(Camera, Component, halfHeight, background, order, layers, target, viewMin, viewMax, toScreen, toWorld)
MEMBERS(Canvas, Component, order, fromScreen, toScreen)
MEMBERS(WorldCanvas, WorldVisual)

namespace {

constexpr Vec2 reference{1920, 1080};

Vec2 screen = reference;
std::vector<Ref<Camera>> cameras;
std::vector<Ref<Canvas>> canvases;
std::vector<Ref<WorldCanvas>> worldCanvases;

// `order` may have been set to something else since the last frame.
template <class T>
void sortByOrder(std::vector<Ref<T>>& all) {
  auto lower = [](const Ref<T>& a, const Ref<T>& b) { return a->order < b->order; };
  if (!std::is_sorted(all.begin(), all.end(), lower)) std::stable_sort(all.begin(), all.end(), lower);
}

template <class T>
void join(std::vector<Ref<T>>& all, T& one) {
  // Sorting by the tree undoes the sorting by `order`, which the next all() brings back; being
  // stable, that leaves equal orders in tree order.
  all.push_back(one);
  std::stable_sort(all.begin(), all.end(),
                   [](const Ref<T>& a, const Ref<T>& b) { return comesBefore(a->object(), b->object()); });
}

}  // namespace

Vec2 Screen::size() {
  return screen;
}

void Screen::resize(Vec2 pixels) {
  // At least one pixel each way, so Canvas::scale() is never zero when fit() divides by it.
  screen = {std::max(1.0f, pixels.x), std::max(1.0f, pixels.y)};
  for (const Ref<Canvas>& canvas : std::vector(canvases)) canvas->fit();
}

// --- Camera ---

void Camera::shown() {
  join(cameras, *this);
}

void Camera::hidden() {
  std::erase(cameras, Ref<Camera>(*this));
}

const std::vector<Ref<Camera>>& Camera::all() {
  sortByOrder(cameras);
  return cameras;
}

Ref<Camera> Camera::main() {
  for (const Ref<Camera>& camera : all())
    if (!camera->target) return camera;
  return nullptr;
}

Rect Camera::view() const {
  const Vec2 whole = target ? target->size() : screen;
  const Vec2 from = whole * viewMin, to = whole * viewMax;
  return {from.x, from.y, to.x - from.x, to.y - from.y};
}

Affine Camera::toPixels() const {
  const Rect part = view();
  const Vec2 middle = part.center();
  // A view 1080 pixels high with halfHeight 5.4 gives 1080 / 10.8 = 100 pixels per unit. The shift
  // below puts the camera's own place in the middle of the view: on a 1920 x 1080 screen, an
  // unturned camera at (2, 1) shows (3, 1) at pixel (1060, 540).
  const float scale = part.h / (2 * halfHeight);
  const Vec3 at = object().worldPosition();
  const float turn = -object().worldTurn() * std::numbers::pi_v<float> / 180;
  const float c = scale * std::cos(turn), s = turn == 0 ? 0 : scale * std::sin(turn);
  return {c, s, -s, c, middle.x - c * at.x + s * at.y, middle.y - s * at.x - c * at.y};
}

Vec2 Camera::toScreen(Vec3 world) const {
  return toPixels()(world.xy());
}

Vec3 Camera::toWorld(Vec2 screen) const {
  return {toPixels().inverse()(screen), object().worldDepth()};
}

// For a turned camera this is the upright box around what it sees, so it holds more than the view.
Rect Camera::visible() const {
  return toPixels().inverse().bounds(view());
}

uint64_t Camera::layerBits() const {
  uint64_t bits = layers.empty() ? ~uint64_t(0) : 0;
  // Layer numbers must stay below 64, since a wider shift is undefined.
  for (const std::string& layer : layers) bits |= uint64_t(1) << layerNumber(layer);
  return bits;
}

// --- Canvas ---

void Canvas::shown() {
  join(canvases, *this);
  fit();
}

void Canvas::hidden() {
  std::erase(canvases, Ref<Canvas>(*this));
}

const std::vector<Ref<Canvas>>& Canvas::all() {
  sortByOrder(canvases);
  return canvases;
}

// The whole reference picture always fits; a wider or higher window shows more on two sides.
float Canvas::scale() {
  return std::min(screen.x / reference.x, screen.y / reference.y);
}

// A screen of 960 x 1080 has the scale 0.5, so the canvas becomes 1920 x 2160 units.
void Canvas::fit() {
  object().setSize(screen / scale());
}

Affine Canvas::toPixels() const {
  // The inverse takes out the canvas' own place and scale, so its origin lands in the middle of
  // the screen wherever the object lies.
  const float s = scale();
  return Affine{s, 0, 0, s, screen.x / 2, screen.y / 2} * object().toWorld().inverse();
}

Vec2 Canvas::toScreen(Vec2 place) const {
  return toPixels()(place);
}

Vec2 Canvas::fromScreen(Vec2 at) const {
  return toPixels().inverse()(at);
}

// --- WorldCanvas ---

void WorldCanvas::shown() {
  join(worldCanvases, *this);
}

void WorldCanvas::hidden() {
  std::erase(worldCanvases, Ref<WorldCanvas>(*this));
}

const std::vector<Ref<WorldCanvas>>& WorldCanvas::all() {
  return worldCanvases;
}

void WorldCanvas::draw(Painter& painter) {
  drawTree(object(), painter);
}

// How far the objects below reach is not known before they are drawn.
Rect WorldCanvas::bounds() const {
  // Finite on purpose of the sums: -far + 2 * far is far again, while infinities would give no
  // number.
  constexpr float far = 1e9f;
  return {-far, -far, 2 * far, 2 * far};
}
