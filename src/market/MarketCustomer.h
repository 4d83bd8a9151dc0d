#pragma once

#include <vector>

#include "engine/figure.h"
#include "map/cell.h"

class Group;
class Image;
class MarketCustomers;
class MarketFurniture;

// One of the people in the market: looks at some counters, pays for what he takes, and goes.
class MarketCustomer : public Component {
 public:
  void enter(Ref<MarketCustomers> market, std::vector<Ref<MarketFurniture>> wishes);
  float depth() const;  // among the furniture

  static void members(Class&);

 private:
  Routine shop(Ref<MarketCustomers> market, std::vector<Ref<MarketFurniture>> wishes);
  Routine visit(Ref<MarketFurniture> piece);
  Routine walk(Cell to);
  Routine go(Vec2 to);
  void look(Vec2 way, bool walks);
  void think(const Sprite& of);

  std::vector<std::string> looks;  // skins
  Bound<Figure> figure;
  Bound<Group> group;
  Bound<SceneObject> thought;        // a bubble
  Bound<Image> thoughtIcon, bought;  // what is in it, and what he carries
  Cell cell;
  bool arrived = false;
};
