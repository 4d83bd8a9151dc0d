#pragma once

#include "engine/object.h"

class SpriteRenderer;

// Blows away what lies around it once something touches it.
class Bomb : public Component {
 public:
  float explosionRadius = 5;  // units of the field
  Bound<SceneObject> Fx;

  void Explode();
  bool IsDescendantOf(Ref<SceneObject> obj, std::string name);
  void DestroyObj();

  void OnTriggerEnter(SceneObject& other) override;
  static void members(Class&);

 private:
  bool exploded = false;
};

// Runs to and fro until it is caught.
class Repeatedly : public Component {
 public:
  float speed = 2, direction = 1;
  float maxX = 100, minX = -100;
  Ref<SpriteRenderer> spriteRenderer;

  void created() override;
  void physics() override;
  static void members(Class&);
};

// Shows something for a moment when the claw arrives.
class FruitEffects : public Component {
 public:
  Ref<SceneObject> effectPrefab;

  void OnTriggerEnter(SceneObject& other) override;
  static void members(Class&);
};
