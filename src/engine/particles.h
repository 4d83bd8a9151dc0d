#pragma once

#include "engine/visual.h"

// Many small pictures that fly off and fade: dust, sparks, leaves. Lengths are in the object's own units.
// Where a field holds two numbers, each particle takes one between them.
class Particles : public WorldVisual {
 public:
  Sprite sprite;

  float delay = 0;  // seconds before the first one
  float duration = 1;
  bool loop = false;
  bool playWhenShown = true;

  float rate = 0;             // particles a second
  std::vector<Vec2> bursts;   // a time and a number each: "0 20; 0.5 10"
  Vec2 life{1, 1};            // seconds
  Vec2 area;                  // they begin anywhere in a rectangle of this size
  float direction = 90;       // degrees; 90 is upwards
  float spread = 0;           // degrees to both sides together; 360 is all around
  Vec2 speed;                 // a second
  Vec2 gravity;               // what a second adds to the speed
  Vec2 size{1, 1};            // the width
  Vec2 turn;                  // degrees
  Vec2 spin;                  // degrees a second
  std::vector<float> sizes;   // over the life, as parts of the size: "0; 1; 0"
  std::vector<Color> colors;  // over the life
  bool leftBehind = false;    // they don't move with the object

  void play();  // nothing new while it plays
  void stop();  // what flies already goes on
  bool playing() const { return sending || !flying.empty(); }
  float length() const { return delay + duration + life.y; }  // until the last one has gone

  // All systems on an object and below it; effects are often made of several.
  static void playAll(SceneObject& object);
  static float longest(SceneObject& object);

  void shown() override;
  void hidden() override;
  void frame(float seconds) override;
  void draw(Painter& painter) override;
  Rect bounds() const override;
  bool hits(Vec2) const override { return false; }  // nobody can touch a spark

  static void members(Class&);

 private:
  struct Particle {
    Vec2 from, velocity, gravity;
    float age, life, size, turn, spin;
  };
  void send(float seconds);
  void add(int count);
  Particle make() const;

  std::vector<Particle> flying;
  bool sending = false;
  float clock = 0;    // in the current round
  float waiting = 0;  // parts of a particle that the rate has brought up
};
