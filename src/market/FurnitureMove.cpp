/*
 * Turns presses on a piece of furniture into a move over the hall's floor. A press notes the point
 * on the floor under the finger, a long press lifts the piece, dragging takes it from cell to
 * cell, and letting go either puts it back or asks the server for the new place. `lifted` ties
 * these together: without it, dragging only updates the finger and letting go does nothing.
 */
#include "market/FurnitureMove.h"

#include <cmath>

#include "core/MusicManager.h"
#include "engine/assets.h"
#include "engine/hotfix.h"
#include "engine/image.h"
#include "engine/pointer.h"
#include "game/Market.pb.h"
#include "market/MarketConfig.h"
#include "market/MarketFurniture.h"
#include "market/MarketScene.h"
#include "net/send.h"
#include "ui/ExtendButton.h"
#include "ui/itemCell.h"

MEMBERS(FurnitureMove, Component, lift)

namespace {

constexpr float hanging = 14;  // how high it hangs over its place

Vec2 groundUnder(const PointerEvent& event) {
  return MarketConfig::groundAt(MarketScene::instance->furnitureContent->fromWorld(event.world));
}

}  // namespace

MarketFurniture& FurnitureMove::piece() const {
  return *object().get<MarketFurniture>();
}

void FurnitureMove::started() {
  if (ExtendButton* button = get<ExtendButton>()) button->onLongPress.add({this, &FurnitureMove::lift});
}

void FurnitureMove::hidden() {
  // If the hall closes in the middle of a move, no pointer event need follow, so the marks are
  // cleared here.
  if (std::exchange(lifted, false)) showFootprint(false);
}

void FurnitureMove::OnPointerDown(const PointerEvent& event) {
  // lift() gets no event of its own and relies on the point noted here.
  finger = groundUnder(event);
}

// Called again and again while the button is held.
void FurnitureMove::lift() {
  HOTFIX(this);
  // A repeated call would start again from Coord() and throw the piece back to its old cell.
  if (lifted) return;
  lifted = true;
  cell = piece().Coord();
  // Keeps the piece from jumping under the finger. Held at 5.3 with its corner at 4, it is 1.3
  // away; with the finger at 6.6 the corner comes to 5.3, which rounds to cell 5.
  held = finger - Vec2{float(cell.x), float(cell.y)};
  object().toFront();
  stand(cell);
}

void FurnitureMove::OnDrag(const PointerEvent& event) {
  finger = groundUnder(event);
  if (!lifted) return;
  const Vec2 corner = finger - held;
  const Cell next{int(std::lround(corner.x)), int(std::lround(corner.y))};
  if (next != cell) stand(next);
}

void FurnitureMove::stand(Cell at) {
  cell = at;
  const Cell size = piece().footprint();
  Vec3 center;
  const Vec2 place = MarketConfig::GetLocalPosition(at.x, at.y, size.x, size.y, center);
  object().setPosition({place.x, place.y + hanging, 0});
  showFootprint(true);
}

void FurnitureMove::showFootprint(bool shown) {
  SceneObject& marks = *MarketScene::instance->footprint;
  marks.setActive(shown);
  if (!shown) return;
  const Sprite look =
      Assets::sprite(MarketScene::instance->isFree(piece(), cell) ? "UI/Market/Ver2/Base/free"
                                                                  : "UI/Market/Ver2/Base/taken");
  const Cell size = piece().footprint();
  const int count = size.x * size.y;
  for (int i = 0; i < count; ++i) {
    SceneObject& mark = cellAt(marks, i);
    // Cells count from 1, so the middle of cell 1 is at 0.5. The marks run along x first: in a
    // footprint of two by two, mark 3 is one further along both x and y.
    const Vec2 place =
        MarketConfig::placeOf({float(cell.x + i % size.x) - 0.5f, float(cell.y + i / size.x) - 0.5f});
    mark.setActive(true);
    mark.setPosition({place.x, place.y, 0});
    mark.get<Image>()->sprite = look;
  }
  endCells(marks, count);
}

// The server has the last word.
void FurnitureMove::OnPointerUp(const PointerEvent&) {
  if (!std::exchange(lifted, false)) return;
  showFootprint(false);
  MarketScene& scene = *MarketScene::instance;
  // The same cell or a taken one needs no request. The piece's record is still the old one, and
  // since lift() drew the piece in front of everything, the order has to be made anew.
  if (cell == piece().Coord() || !scene.isFree(piece(), cell)) {
    scene.InitFurniture(piece().Info());
    return scene.SortAllObjects();
  }
  MarketFurnitureMoveReq request;
  request.set_furnitureid(piece().furnitureId);
  request.set_x(cell.x);
  request.set_y(cell.y);
  Net::send(MSG::MarketFurnitureMoveReq, request);
}
