#pragma once

#include "engine/object.h"
#include "map/cell.h"

class MarketFurniture;

// Lets the player hold a piece of furniture for a moment and pull it to another place of the market's hall.
class FurnitureMove : public Component {
 public:
  void lift();

  void started() override;
  void hidden() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  static void members(Class&);

 private:
  MarketFurniture& piece() const;
  void stand(Cell at);
  void showFootprint(bool free);

  bool lifted = false;
  Cell cell;          // where it would stand
  Vec2 finger, held;  // on the floor, in cells: the finger, and how far from the footprint's corner it is
};
