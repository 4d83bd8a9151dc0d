#include "engine/skeleton.h"

#include <numbers>

const Skeleton::Animation* Skeleton::find(std::string_view animation) const {
  for (const Animation& one : animations)
    if (one.name == animation) return &one;
  return nullptr;
}

void Skeleton::rest(Pose& pose) const {
  pose.bones.clear();
  for (const Bone& bone : bones) pose.bones.push_back(bone.rest);
  pose.slots.clear();
  for (const Slot& slot : slots) pose.slots.push_back(slot.rest);
}

void Skeleton::apply(const Animation& animation, float time, Pose& pose) const {
  for (const BoneMoves& moves : animation.bones) {
    const Stance& rest = bones[moves.bone].rest;
    Stance& now = pose.bones[moves.bone];
    if (!moves.at.empty()) now.at = rest.at + moves.at.at(time);
    if (!moves.turn.empty()) now.turn = rest.turn + moves.turn.at(time);
    if (!moves.scale.empty()) now.scale = rest.scale * moves.scale.at(time);
  }
  for (const SlotMoves& moves : animation.slots) {
    Show& now = pose.slots[moves.slot];
    if (!moves.picture.empty()) now.picture = moves.picture.at(time);
    if (!moves.color.empty()) now.color = slots[moves.slot].rest.color * moves.color.at(time);
    if (!moves.z.empty()) now.z = moves.z.at(time);
  }
}

Affine placeOf(const Skeleton::Stance& stance) {
  const float angle = stance.turn * std::numbers::pi_v<float> / 180;
  const float x = std::cos(angle), y = std::sin(angle);
  return {x * stance.scale.x, y * stance.scale.x, -y * stance.scale.y,
          x * stance.scale.y, stance.at.x,        stance.at.y};
}

Skeleton::Stance lerp(const Skeleton::Stance& a, const Skeleton::Stance& b, float t) {
  return {lerp(a.at, b.at, t), lerp(a.turn, b.turn, t), lerp(a.scale, b.scale, t)};
}

// Figures are drawn one after the other, so one memory serves all.
std::vector<Affine>& Skeleton::places(const Skeleton& skeleton, const Pose& pose) {
  thread_local std::vector<Affine> places;
  places.clear();
  for (size_t i = 0; i < pose.bones.size(); ++i) {
    const Affine own = placeOf(pose.bones[i]);
    const int parent = skeleton.bones[i].parent;
    places.push_back(parent < 0 ? own : places[parent] * own);
  }
  return places;
}

std::vector<int>& Skeleton::order(const Pose& pose) {
  thread_local std::vector<int> order;
  order.clear();
  for (int i = 0; i < int(pose.slots.size()); ++i) {
    order.push_back(i);  // nearly always in order
    for (int at = i; at > 0 && pose.slots[order[at - 1]].z > pose.slots[i].z; --at)
      std::swap(order[at - 1], order[at]);
  }
  return order;
}
