/*
 * Brings customers into the hall and matches them to goods the server reports as sold. notice()
 * queues a sale, wishes() sends newcomers to such counters first, and take() hands the sale to the
 * first customer who asks there. Customers find their way with step(), and frame() keeps them in
 * order among the furniture. notice() compares with the record the counter still holds, so it has
 * to run before that is replaced.
 */
#include "market/MarketCustomers.h"

#include <algorithm>
#include <random>

#include "core/chance.h"
#include "game/Market.pb.h"
#include "market/MarketCustomer.h"
#include "market/MarketFurniture.h"
#include "market/MarketScene.h"
#include "net/NetManager.h"

MEMBERS(MarketCustomers, Component, customer)

namespace {

constexpr size_t mostSales = 12;  // more are not carried away one by one

bool blocked(Cell cell) {
  // Cells count from 1; anything below lies off the floor.
  return cell.x < 1 || cell.y < 1 || std::ranges::any_of(MarketScene::Furnitures(), [&](const auto& entry) {
           return entry.second && entry.second->covers(cell);
         });
}

}  // namespace

// --- What has been sold ---

void MarketCustomers::notice(const MarketFurniture& counter, const MarketFurnitureInfo& now) {
  const auto& before = counter.Info();
  // nextselltime is in milliseconds and now() in seconds. Goods that dwindle before a sale was due
  // are not taken for sold.
  const bool due = before->nextselltime() > 0 && before->nextselltime() / 1000 <= Net::Connection::now();
  // A counter that has sold out may come without an item, which still counts as the same goods.
  const bool sameGoods = now.sellitemid() == before->sellitemid() || !now.sellitemid();
  if (!due || !sameGoods || now.sellitemnum() >= before->sellitemnum()) return;
  // One entry for each record, however many units went: from 5 to 3 is a single sale.
  if (sales.size() < mostSales) sales.push_back({counter.furnitureId, before->sellitemid()});
}

int MarketCustomers::take(int furniture) {
  const auto sale = std::ranges::find(sales, furniture, &Sale::furniture);
  if (sale == sales.end()) return 0;
  const int item = sale->item;
  sales.erase(sale);
  return item;
}

// --- Coming in ---

void MarketCustomers::shown() {
  receive();
}

void MarketCustomers::hidden() {
  for (const Ref<MarketCustomer>& one : inside)
    if (one) one->object().destroy();
  inside.clear();
  // Sales that nobody has fetched are dropped, so they don't turn up at the next opening.
  sales.clear();
}

Routine MarketCustomers::receive() {
  constexpr size_t least = 2, most = 7;
  for (float pause = 0.4f;; pause = chance(1.5f, 5.f)) {
    co_await seconds(pause);
    // Customers destroy their own objects when they leave; the empty references would otherwise
    // count towards the limit.
    std::erase(inside, nullptr);
    const auto stocked = std::ranges::count_if(
        MarketScene::Furnitures(), [](const auto& entry) { return entry.second && entry.second->stocked(); });
    // The more counters have goods, the more people: three allow 5, and from five on it stays at
    // 7.
    if (!customer || inside.size() >= std::min(least + size_t(stocked), most)) continue;
    SceneObject& made = copy(*customer, &object());
    inside.push_back(made.get<MarketCustomer>());
    inside.back()->enter(*this, wishes());
  }
}

// Where something has been sold, then some counters with goods; empty ones if there is nothing else.
std::vector<Ref<MarketFurniture>> MarketCustomers::wishes() const {
  std::vector<Ref<MarketFurniture>> bought, full, empty;
  for (const auto& [id, piece] : MarketScene::Furnitures()) {
    if (!piece || piece->furnitureType != MarketFurniture::Counter) continue;
    (std::ranges::count(sales, id, &Sale::furniture) ? bought
     : piece->stocked()                              ? full
                                                     : empty)
        .push_back(piece);
  }
  const auto some = [](std::vector<Ref<MarketFurniture>>& counters, size_t most) {
    // Shuffled before it is cut, so that the choice varies from one customer to the next.
    std::ranges::shuffle(counters, std::minstd_rand(chance(1u, 1'000'000u)));
    counters.resize(std::min(counters.size(), most));
  };
  // The sales stay in the list until take(), so two customers may head for the same one; whoever
  // asks first gets it.
  some(bought, 2);
  std::vector<Ref<MarketFurniture>>& others = full.empty() ? empty : full;
  some(others, chance<size_t>(1, 2));
  bought.insert(bought.end(), others.begin(), others.end());
  return bought;
}

// --- Among the furniture ---

Cell MarketCustomers::step(Cell from, Cell to) {
  const Cell end = MarketScene::instance->floorEnd;
  Grid<char> known(end + Cell{1, 1});
  std::vector<Cell> reached{to};
  // `from` is not tested for furniture, so somebody on a cell that has just been built over can
  // still walk off it.
  if (!known.contains(from) || !known.contains(to) || from == to || blocked(to)) return from;
  known[to] = true;
  // Searches outwards from the goal, nearest cells first. The cell from which `from` is first
  // touched is therefore the next one on a shortest way. The index stays valid while `reached`
  // grows, which an iterator would not.
  for (size_t i = 0; i < reached.size(); ++i)
    for (const Cell way : {Cell{1, 0}, Cell{-1, 0}, Cell{0, 1}, Cell{0, -1}}) {
      const Cell next = reached[i] + way;
      if (next == from) return reached[i];
      if (!known.contains(next) || known[next] || blocked(next)) continue;
      known[next] = true;
      reached.push_back(next);
    }
  return from;
}

// Everybody stands between what is behind him and what is in front of him.
void MarketCustomers::frame(float) {
  std::erase(inside, nullptr);
  // Sorted from back to front, so the i customers before this one are already placed behind him.
  std::ranges::stable_sort(inside, {}, [](const auto& one) { return one->depth(); });
  for (size_t i = 0; i < inside.size(); ++i) {
    const float depth = inside[i]->depth();
    const auto behind = std::ranges::count_if(MarketScene::Furnitures(), [&](const auto& entry) {
      return entry.second && entry.second->Index() < depth;
    });
    // Counts the furniture and the customers behind him: the second customer with three pieces
    // behind gets 1 + 3 + 1 = 5.
    inside[i]->object().setSiblingIndex(1 + int(behind) + int(i));
  }
}
