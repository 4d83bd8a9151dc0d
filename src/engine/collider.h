#pragma once

#include "engine/object.h"
#include "engine/shape.h"
#include "engine/sprite.h"

class MeshRenderer;

// An area that touches hit and that tells when it meets another one: OnTriggerEnter, -Stay and -Exit are
// called on both objects. Nothing is pushed aside. Interface objects and those of the map don't meet.
class Collider : public Component {
 public:
  Vec2 offset;  // from the object, in its own units

  bool contains(Vec2 place) const;  // in the world
  bool touches(const Collider& other) const;

  // --- Searching the map; a layer is that of the objects, and empty means all ---
  static std::vector<Ref<Collider>> at(Vec2 place, const std::string& layer = {});
  static std::vector<Ref<Collider>> within(Vec2 center, float radius, const std::string& layer = {});
  // The objects there, in the order in which a touch finds them.
  static std::vector<SceneObject*> topmostAt(Vec2 place);

  void shown() override;
  void hidden() override;

  static void members(Class&);

 protected:
  virtual void outline(Shape& shape) const = 0;  // in the object's own units, without the offset

 private:
  friend class Colliders;
  void worldShape(Shape& shape) const;
  size_t seat = 0;
};

// Without a size it is as large as what is seen of the object.
class BoxCollider : public Collider {
 public:
  Vec2 size;
  static void members(Class&);

 protected:
  void outline(Shape& shape) const override;
};

class CircleCollider : public Collider {
 public:
  float radius = 0.5f;
  static void members(Class&);

 protected:
  void outline(Shape& shape) const override;
};

// Without points it follows the outline of the sprite on the same object.
class PolygonCollider : public Collider {
 public:
  std::vector<Vec2> points;
  void surround(const MeshRenderer& mesh);  // with the tightest line that bends nowhere inwards
  static void members(Class&);

 protected:
  void outline(Shape& shape) const override;

 private:
  mutable Sprite known;  // to which the next belongs
  mutable std::vector<Vec2> spriteOutline;
};
