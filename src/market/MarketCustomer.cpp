/*
 * Plays one customer's visit from the door and back as a chain of routines. enter() sets up his
 * looks and starts shop(), which awaits visit() for each wish; visit() uses walk() to go cell by
 * cell, and walk() uses go() for each stretch. `cell` is where he stands or is heading, and
 * `arrived` tells whether the last walk() reached its goal, so it must be read before the next
 * one.
 */
#include "market/MarketCustomer.h"

#include "core/AssetsConf.h"
#include "core/AssetsManager.h"
#include "core/chance.h"
#include "engine/assets.h"
#include "engine/group.h"
#include "engine/image.h"
#include "engine/tween.h"
#include "game/Market.pb.h"
#include "market/MarketConfig.h"
#include "market/MarketCustomers.h"
#include "market/MarketFurniture.h"
#include "market/MarketScene.h"

MEMBERS(MarketCustomer, Component, looks, figure, group, thought, thoughtIcon, bought)

namespace {

constexpr Cell door{1, 2};
constexpr Vec2 outside{0.1f, 1.9f};
constexpr float perCell = 0.6f;  // seconds

Vec2 middleOf(Cell cell) {
  return {float(cell.x) - 0.5f, float(cell.y) - 0.5f};
}

}  // namespace

// On the scale of the furniture's Index(), for footprints of two cells by one.
float MarketCustomer::depth() const {
  // Each cell to larger x or smaller y adds 125. The middle of a footprint at (1, 1) is (1, 0.5)
  // on the ground, which gives 625, next to the 624.925 that GetLocalPosition() has for it.
  const Vec2 ground = MarketConfig::groundAt(object().position().xy());
  return 125 * (ground.x - ground.y) + 562.5f;
}

void MarketCustomer::enter(Ref<MarketCustomers> market, std::vector<Ref<MarketFurniture>> wishes) {
  if (!looks.empty()) figure->skin = looks[chance<size_t>(0, looks.size() - 1)];
  const Vec2 place = MarketConfig::placeOf(outside);
  object().setPosition({place.x, place.y, 0});
  thought->setActive(false);
  bought->object().setActive(false);
  group->opacity = 0;
  Tween::opacity(group, 1, 0.4f);
  shop(market, std::move(wishes));
}

Routine MarketCustomer::shop(Ref<MarketCustomers> market, std::vector<Ref<MarketFurniture>> wishes) {
  cell = door;
  co_await go(middleOf(door));
  bool pays = false;
  for (const Ref<MarketFurniture>& counter : wishes) {
    if (!counter) continue;
    co_await visit(counter);
    // The counter can vanish while he walks, so it is checked again after the wait.
    if (!arrived || !counter) continue;
    const auto goods = counter->Info();
    think(counter->stocked() ? AssetsManager::LoadItemIcon(goods->sellitemid())
                             : Assets::sprite("UI/Common/dots"));
    co_await seconds(chance(1.6f, 3.2f));
    thought->setActive(false);
    // Taking the sale removes it, so nobody else carries the same one away. With 0 he leaves the
    // counter without goods.
    const int item = market ? market->take(counter->furnitureId) : 0;
    if (!item) continue;
    pays = true;
    bought->sprite = AssetsManager::LoadItemIcon(item);
    bought->object().setActive(true);
    co_await seconds(0.5f);
  }
  // The desk is looked up only now, as it may have changed during the visit; only those who have
  // bought something go there.
  const auto* desk = MarketScene::Furnitures().get(1);
  if (pays && desk && *desk) {
    co_await visit(*desk);
    if (arrived) {
      think(Assets::sprite(AssetsConf::resPath + MarketFurniture::NmscjfPath));
      co_await seconds(1.4f);
      thought->setActive(false);
    }
  }
  co_await walk(door);
  // Not awaited, so he fades while he steps out. Where the door can't be reached he fades on the
  // spot, and the wait matches the fade.
  Tween::opacity(group, 0, 0.6f);
  if (arrived)
    co_await go(outside);
  else
    co_await seconds(0.6f);
  object().destroy();
}

// To one of the cells in front of it, or behind it where there is no way to those.
Routine MarketCustomer::visit(Ref<MarketFurniture> piece) {
  const Cell size = piece->footprint(), corner = piece->Coord() + Cell{chance(0, std::max(size.x - 1, 0)), 0};
  // In front is one row lower in y. For a counter two cells wide, either of its columns may be
  // chosen.
  co_await walk(corner + Cell{0, -1});
  if (arrived) co_return look({1, 1}, false);
  co_await walk(corner + Cell{0, size.y});
  if (arrived) look({-1, -1}, false);
}

Routine MarketCustomer::walk(Cell to) {
  while (cell != to) {
    // The way is sought anew for every cell, so furniture moved in the meantime is walked around.
    // The same cell back means there is no way, and without the break the loop would not end.
    const Cell next = MarketCustomers::step(cell, to);
    if (next == cell) break;
    cell = next;
    co_await go(middleOf(cell));
  }
  arrived = cell == to;
}

Routine MarketCustomer::go(Vec2 to) {
  const Vec2 place = MarketConfig::placeOf(to), way = place - object().position().xy();
  look(way, true);
  // Time goes by the distance in cells, which keeps the pace even: from outside to the middle of
  // the door is about 0.57 cells, or 0.34 seconds.
  const float cells = (to - MarketConfig::groundAt(object().position().xy())).length();
  co_await Tween::move(object(), {place.x, place.y, 0}, cells * perCell).ease(Ease::Linear);
}

// Figures are drawn as they walk to the right and down, or to the left and up.
void MarketCustomer::look(Vec2 way, bool walks) {
  const bool away = way.y > 0;
  const char* animation = walks ? (away ? "animation/back walk" : "animation/walk")
                                : (away ? "animation/back_idle" : "animation/idle");
  // Starting it again at each cell would make the walk stutter.
  if (figure->playing() != animation) figure->play(animation, true);
  // Right and down stays as drawn, and so does left and up; right and up, or left and down, is
  // mirrored.
  figure->flipX = (way.x > 0) == away;
}

void MarketCustomer::think(const Sprite& of) {
  thoughtIcon->sprite = of;
  thought->setActive(true);
  thought->setScale(0.4f);
  Tween::scale(thought, 1, 0.25f).ease(Ease::OutBack);
}
