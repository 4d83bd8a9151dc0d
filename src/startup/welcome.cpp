/*
 * Sets a small town in motion and lets the player fill its free places with copies of one tree. At
 * the start the things in town get their depth and the clouds and ships begin to move; after that
 * each call of plant takes the next place.
 */
#include "startup/welcome.h"

#include "engine/button.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "engine/tween.h"

MEMBERS(Welcome, Component, town, tree, count, plantButton, drifting, rocking, places, planted, plant)

namespace {

// What stands further down hides what stands behind it.
void standAt(SceneObject& object, Vec2 place) {
  object.setPosition({place, place.y});
}

}  // namespace

void Welcome::created() {
  for (const Ref<SceneObject>& one : town->children()) standAt(*one, one->position().xy());
  enliven();
}

void Welcome::enliven() {
  for (const Ref<SceneObject>& cloud : drifting)
    Tween::moveX(cloud, cloud->position().x + 4, 40).ease(Ease::InOutSine).yoyo();
  for (const Ref<SceneObject>& ship : rocking) {
    ship->turn(-3);
    Tween::turn(ship, 3, 1.6f).ease(Ease::InOutSine).yoyo();
  }
}

void Welcome::plant() {
  HOTFIX(this);
  // planted is the number shown and also the index of the next free place, so it must stay below
  // the size here.
  if (planted >= int(places.size())) return;
  SceneObject& grown = copy(*tree, town.get());
  standAt(grown, places[planted++]);
  grown.setActive(true);
  grown.setScale(0);
  Tween::scale(grown, 1, 0.5f).ease(Ease::OutBack);

  const bool full = planted == int(places.size());
  count->setText(full ? "小镇种满了树，真漂亮！" : str("小镇里有 ", planted, " 棵新树"));
  plantButton->interactable = !full;
}
