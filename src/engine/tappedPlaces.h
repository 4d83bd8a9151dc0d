#pragma once

#include <limits>
#include <vector>

#include "engine/press.h"

// Where the player has tapped of late, and what has come there since.
//
// A tap means what he has seen. What has just taken the place of something else is new to him: it swallows
// the next two taps of a finger that taps on, and everything in its first half second. Then it takes them,
// however quickly he taps. Only what is Priced waits until he has paused, or has come to it from his
// playground and taps on there for a second. Who waits, and taps when an answer comes, is deaf for no longer
// than anybody needs to react. What goes on to something else by itself, and not as an answer to a tap, takes
// none of a finger that was on its way already, wherever he has tapped before.
class TappedPlaces {
 public:
  // Once a frame, before its touches: looks what stands there now.
  void watch();

  // A finger has come down on `hit`. False when it means what stood there before.
  bool takes(Vec2 at, const Ref<SceneObject>& hit);
  void learn(Vec2 at, const Ref<SceneObject>& hit);  // the player has seen what he touches
  void outdate(SceneObject& changed);                // it does something else, though it looks the same
  void forget();                                     // all but where he plays

  static constexpr float trembling = 80;  // of a finger that means one place; interface units

 private:
  static constexpr double never = std::numeric_limits<double>::infinity();

  struct Place {
    Vec2 at;
    Ref<SceneObject> meant;  // has taken the last press; none once it has gone, or does something else
    Ref<SceneObject> there;  // now
    double tapped = watched(), changed = 0;
    int swallowed = 0;     // taps since the change
    double aimed = never;  // since when he taps on here; never, if he did so before the change

    bool isAt(Vec2 place) const;
    bool tapsOn() const;
    bool isNew(Vec2 place, const Ref<SceneObject>& hit) const;  // what he hits
    void miss(Vec2 place, const Ref<SceneObject>& thing);
    void change();
  };
  struct Change {
    Ref<SceneObject> thing;
    double at;
  };
  Place* near(Vec2 at);
  bool hasJustChanged(const Ref<SceneObject>& hit) const;

  std::vector<Place> places;  // the latest last
  std::vector<Change> changes;
};
