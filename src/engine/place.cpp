// Where scene objects are: positions, sizes and the way into the world.
#include <numbers>

#include "engine/layout.h"
#include "engine/object.h"
#include "engine/stage.h"

namespace {

constexpr float degree = std::numbers::pi_v<float> / 180;

}  // namespace

// Turns about the two other axes show as a narrower or mirrored picture.
Affine SceneObject::toParent() const {
  const float x = scale_.x * (rotation_.y == 0 ? 1 : std::cos(rotation_.y * degree));
  const float y = scale_.y * (rotation_.x == 0 ? 1 : std::cos(rotation_.x * degree));
  if (rotation_.z == 0) return {x, 0, 0, y, position_.x, position_.y};
  const float c = std::cos(rotation_.z * degree), s = std::sin(rotation_.z * degree);
  return {c * x, s * x, -s * y, c * y, position_.x, position_.y};
}

const Affine& SceneObject::toWorld() const {
  Layouts::settle();
  if (worldKnown_) return world_;
  world_ = parent_ ? parent_->toWorld() * toParent() : toParent();
  depth_ = position_.z + (parent_ ? parent_->depth_ : 0);
  worldKnown_ = true;
  return world_;
}

float SceneObject::worldDepth() const {
  toWorld();
  return depth_;
}

void SceneObject::moved() {
  if (!worldKnown_) return;  // then nothing below knows its own
  worldKnown_ = false;
  if (handles_ & hWorldVisual) Stage::moved(*this);
  for (const auto& child : children_) child->moved();
}

Vec3 SceneObject::position() const {
  Layouts::settle();
  return position_;
}

void SceneObject::setPosition(Vec3 position) {
  if (box_) box_->at += position.xy() - this->position().xy();
  if (position == position_) return;
  position_ = position;
  moved();
}

Vec3 SceneObject::worldPosition() const {
  const Affine& world = toWorld();
  return {world.tx, world.ty, depth_};
}

void SceneObject::setWorldPosition(Vec3 position) {
  if (!parent_) return setPosition(position);
  const Vec2 local = parent_->fromWorld(position.xy());
  setPosition({local, position.z - parent_->worldDepth()});
}

void SceneObject::setRotation(Vec3 degrees) {
  if (degrees == rotation_) return;
  rotation_ = degrees;
  moved();
}

float SceneObject::worldTurn() const {
  const Affine& world = toWorld();
  return std::atan2(world.b, world.a) / degree;
}

void SceneObject::setScale(Vec3 scale) {
  if (scale == scale_) return;
  scale_ = scale;
  moved();
}

// --- Boxes ---

Box& SceneObject::needBox() {
  if (!box_) {
    box_ = std::make_unique<Box>();
    box_->at = position_.xy();
  }
  return *box_;
}

// Works out place and size from the parent's rectangle, and passes a change on to the children.
void SceneObject::reshape() {
  if (!box_) return;
  const Rect around = parent_ && parent_->box_ ? parent_->ownRect() : Rect{};
  const Vec2 min = around.size() * box_->anchorMin, max = around.size() * box_->anchorMax;
  const Vec2 size = max - min + box_->extra;
  const Vec2 at = Vec2{around.x, around.y} + min + (max - min) * box_->pivot + box_->at;
  if (at != position_.xy()) {
    position_ = {at, position_.z};
    moved();
  }
  if (size == box_->size) return;
  box_->size = size;
  reshapeChildren();
  if (parent_) parent_->childrenChanged();
  childrenChanged();
}

// Stays where it is, and as large, although the anchors are in another parent now.
void SceneObject::reanchor() {
  if (!box_) return;
  const Rect around = parent_ && parent_->box_ ? parent_->ownRect() : Rect{};
  const Vec2 low = Vec2{around.x, around.y} + around.size() * box_->anchorMin;
  const Vec2 distance = around.size() * (box_->anchorMax - box_->anchorMin);
  box_->extra = box_->size - distance;
  box_->at = position_.xy() - low - distance * box_->pivot;
}

void SceneObject::reshapeChildren() {
  for (const auto& child : children_) child->reshape();
}

Rect SceneObject::ownRect() const {
  if (!box_) return {};
  return {-box_->pivot.x * box_->size.x, -box_->pivot.y * box_->size.y, box_->size.x, box_->size.y};
}

Rect SceneObject::rect() const {
  Layouts::settle();
  return ownRect();
}

Vec2 SceneObject::size() const {
  return rect().size();
}

void SceneObject::setSize(Vec2 size) {
  Box& box = needBox();
  box.extra += size - box.size;
  reshape();
}

Vec2 SceneObject::anchored() const {
  Layouts::settle();
  return box_ ? box_->at : position_.xy();
}

void SceneObject::setAnchored(Vec2 at) {
  needBox().at = at;
  reshape();
}

void SceneObject::setAnchors(Vec2 min, Vec2 max) {
  Box& box = needBox();
  box.anchorMin = min;
  box.anchorMax = max;
  reshape();
}

void SceneObject::setPivot(Vec2 pivot) {
  Box& box = needBox();
  const Vec2 shift = (pivot - box.pivot) * box.size;
  box.pivot = pivot;
  const Affine local = toParent();
  box.at += Vec2{local.a * shift.x + local.c * shift.y, local.b * shift.x + local.d * shift.y};
  reshape();
  reshapeChildren();
}

Rect SceneObject::worldRect() const {
  return toWorld().bounds(rect());
}
