/*
 * Moves a figure back and forth along a row of points, resting or working where a point's name
 * asks for it. begin starts the walk routine, which plays the stop, lets advance pick the next
 * point, turns the figure and waits for the tween. PathWalk starts this anew each time it is
 * shown.
 */
#include "building/MarkedWalk.h"

#include "core/chance.h"
#include "engine/hotfix.h"

MEMBERS(MarkedWalk, Component, spine, index, direct)
MEMBERS(PathWalk, MarkedWalk, mvtrans, mvpointlist, init, Show, Hide)

MarkedWalk::Points MarkedWalk::pointsOf(const Ref<SceneObject>& holder) {
  return holder ? holder->children() : Points{};
}

void MarkedWalk::begin(Points points, SceneObject& walker) {
  // A walk still running would go on moving the same figure. At least two points are needed, since
  // advance always steps to a neighbour.
  end();
  index = 0;
  direct = 1;
  walker.setPosition(walker.parent()->fromWorld(points[0]->worldPosition().xy()));
  walking = walk(std::move(points), walker);
}

void MarkedWalk::end() {
  walking.stop();
  step.stop();
}

void MarkedWalk::hidden() {
  end();
}

void MarkedWalk::advance(int last) {
  // With last = 2 the index runs 0, 1, 2, 1, 0, 1.
  if (index >= last) direct = -1;
  if (index < 1) direct = 1;
  index += direct;
}

Routine MarkedWalk::walk(Points points, Ref<SceneObject> walker) {
  // After the first stop, the walking animation still playing tells which side the figure shows on
  // arrival.
  for (bool fromBehind = false;; fromBehind = spine->playing().find("back") != std::string::npos) {
    const std::string mark = points[size_t(index)]->name;
    const bool works = mark == "work";
    if (works || mark == "idle" || (mark == "rand" && chance(0, 3) > 0)) {
      const Gait::Side& side = fromBehind ? gait.back : gait.front;
      spine->play(works ? side.work[chance<size_t>(0, side.work.size() - 1)] : side.idle, true);
      const Vec2 time = works ? gait.works : gait.idles;
      co_await seconds(chance(time.x, time.y));
    }
    const Vec2 from = points[size_t(index)]->worldPosition().xy();
    advance(int(points.size()) - 1);
    const Vec2 to = points[size_t(index)]->worldPosition().xy();
    look(to - from);
    // In its parent: the building may be moved meanwhile.
    step = Tween::move(walker, walker->parent()->fromWorld(to), (to - from).length() * gait.pace);
    co_await step.ease(Ease::Linear);
  }
}

// Figures are drawn as they walk to the right and down, or to the left and up.
void MarkedWalk::look(Vec2 way) {
  // On a level way it keeps its last animation and side.
  if (way.y == 0) return;
  const bool away = way.y > 0;
  const char* animation = (away ? gait.back : gait.front).walk;
  if (spine->playing() != animation) spine->play(animation, true);
  // To the right and up, or to the left and down, is against the drawing, so it is mirrored.
  if (way.x != 0) spine->flipX = (way.x > 0) == away;
}

// --- Along points of its own ---

void PathWalk::init() {
  HOTFIX(this);
  mvpointlist = pointsOf(mvtrans);
  if (!spine || mvpointlist.size() < 2) return object().setActive(false);
  begin(mvpointlist, object());
}

void PathWalk::shown() {
  init();
}

void PathWalk::Show() {
  HOTFIX(this);
  // An active object gets no new shown, so the walk is restarted by hand.
  if (object().active())
    init();
  else
    object().setActive(true);
}

void PathWalk::Hide() {
  HOTFIX(this);
  object().setActive(false);
}
