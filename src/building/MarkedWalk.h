#pragma once

#include "engine/figure.h"
#include "engine/tween.h"

// How a kind of figures gets about: its animations, seen from the front and from behind, and its times.
struct Gait {
  struct Side {
    const char *idle, *walk;
    std::vector<const char*> work;  // one of them
  };
  Side front, back;
  Vec2 idles, works;  // seconds: the least and the most
  float pace;         // seconds for a unit of the map
};

// Goes to and fro along points. Their names say what is done there: "idle", "work", "rand" for idling most of
// the time; at all others it goes on at once.
class MarkedWalk : public Component {
 public:
  Ref<Figure> spine;
  int index = 0;   // of the point where it stands, or to which it walks
  int direct = 1;  // 1 forward, -1 back

  void hidden() override;
  static void members(Class&);

 protected:
  using Points = std::vector<Ref<SceneObject>>;
  explicit MarkedWalk(const Gait& gait) : gait(gait) {}
  // From the first point on, whatever it did before. It ends when this object is hidden.
  void begin(Points points, SceneObject& walker);
  void end();
  virtual void advance(int last);  // chooses the next point

  static Points pointsOf(const Ref<SceneObject>& holder);

 private:
  Routine walk(Points points, Ref<SceneObject> walker);
  void look(Vec2 way);

  const Gait& gait;
  Routine walking;
  Tween step;
};

// Walks along points of its own whenever it is seen.
class PathWalk : public MarkedWalk {
 public:
  Ref<SceneObject> mvtrans;  // holds the points
  std::vector<Ref<SceneObject>> mvpointlist;

  void init();  // from the first point on; without a way it is not seen
  void Show();
  void Hide();

  void shown() override;
  static void members(Class&);

 protected:
  using MarkedWalk::MarkedWalk;
};
