#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/keys.h"
#include "engine/sprite.h"

// How a figure is built and how it moves; all figures of a kind share it. content/Figure/README.md tells the
// format.
class Skeleton {
 public:
  // Where a bone is in its parent.
  struct Stance {
    Vec2 at;
    float turn = 0;  // degrees
    Vec2 scale{1, 1};
  };
  struct Bone {
    std::string name;
    int parent = -1;  // parents come first
    Stance rest;
  };

  struct Picture {
    Sprite sprite;
    Affine place;  // in the bone that carries it
    Rect where;
  };
  using Skin = std::vector<Picture>;  // by the pictures' numbers

  // What a slot shows.
  struct Show {
    int picture = -1;
    Color color;
    float z = 0;  // slots are drawn from low to high
  };
  struct Slot {
    std::string name;
    int bone = 0;
    Show rest;
  };

  // Changes to how the bones and slots rest: places and angles are added, sizes multiplied.
  struct BoneMoves {
    int bone;
    Keys<Vec2> at;
    Keys<float> turn;
    Keys<Vec2> scale;
  };
  struct SlotMoves {
    int slot;
    Keys<int> picture;
    Keys<Color> color;
    Keys<float> z;
  };
  struct Animation {
    std::string name;
    float length = 0;  // in seconds
    std::vector<BoneMoves> bones;
    std::vector<SlotMoves> slots;
  };

  std::vector<Bone> bones;
  std::vector<Slot> slots;
  std::map<std::string, Skin, std::less<>> skins;  // the plain one has no name
  std::vector<Animation> animations;
  Rect bounds;  // around everything it can show

  const Animation* find(std::string_view animation) const;

  // --- Posing ---

  struct Pose {
    std::vector<Stance> bones;
    std::vector<Show> slots;
  };
  void rest(Pose& pose) const;
  void apply(const Animation& animation, float time, Pose& pose) const;
  // Calls `show(picture, place, color)` for what can be seen, from back to front.
  template <class F>
  void each(const Pose& pose, const Skin& skin, F show) const;

 private:
  static std::vector<Affine>& places(const Skeleton& skeleton, const Pose& pose);
  static std::vector<int>& order(const Pose& pose);
};

Affine placeOf(const Skeleton::Stance& stance);
Skeleton::Stance lerp(const Skeleton::Stance& a, const Skeleton::Stance& b, float t);

template <class F>
void Skeleton::each(const Pose& pose, const Skin& skin, F show) const {
  const auto& places = Skeleton::places(*this, pose);
  for (int i : order(pose)) {
    const Show& slot = pose.slots[i];
    if (slot.picture < 0 || slot.color.a <= 0) continue;
    const Picture& picture = skin[slot.picture];
    if (picture.sprite) show(picture, places[slots[i].bone] * picture.place, slot.color);
  }
}
