#pragma once

#include <vector>

#include "engine/object.h"
#include "map/cell.h"
#include "protocol/messages.h"

class MarketCustomer;
class MarketFurniture;

// Lets people walk into the market's hall and out again. Somebody takes along what the server says has been
// sold.
class MarketCustomers : public Component {
 public:
  Ref<SceneObject> customer;  // what each is made from

  // A counter's new record has come: fewer goods than before have found a buyer.
  void notice(const MarketFurniture& counter, const MarketFurnitureInfo& now);
  int take(int furniture);  // the item that was sold there and that nobody has carried away yet; 0 for none

  // The next cell on the way between the furniture; the same one where there is no way.
  static Cell step(Cell from, Cell to);

  void shown() override;
  void hidden() override;
  void frame(float seconds) override;
  static void members(Class&);

 private:
  struct Sale {
    int furniture, item;
  };
  Routine receive();
  std::vector<Ref<MarketFurniture>> wishes() const;

  std::vector<Sale> sales;
  std::vector<Ref<MarketCustomer>> inside;
};
