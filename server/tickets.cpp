// Tickets for the mini games: every day a few people ask for goods, and pay with them.
#include <algorithm>

#include "calendar.h"
#include "game/SmallGame.pb.h"
#include "items.h"
#include "lasting.h"
#include "orders.h"

using namespace protocol;

namespace {

constexpr int ticket = 112;

struct Task {
  std::map<int, int> goods;
  int tickets = 0;
  bool done = false;
};
LASTS(Task, goods, tickets, done)
struct Tickets {
  int64_t day = -1;
  std::vector<Task> tasks;
};
LASTS(Tickets, day, tasks)

std::vector<Task>& tasksOf(Player& player, int64_t now) {
  constexpr int sizes[] = {1, 1, 2, 2, 3, 3};  // goods of each task, which are its tickets as well
  Tickets& own = player.of<Tickets>();
  if (!newDay(own.day, now)) return own.tasks;
  std::mt19937 chance{unsigned(own.day) * 31 + unsigned(player.id)};
  own.tasks.clear();
  for (const int size : sizes) {
    Task& task = own.tasks.emplace_back();
    task.tickets = size;
    for (const Wish& wish : wishes(player, size_t(size), chance)) task.goods[wish.item] = wish.count;
  }
  return own.tasks;
}

// Yesterday's tasks have other numbers: nobody pays with what he hasn't seen asked for.
int firstNumber(int64_t day) {
  constexpr int most = 10;
  return int(day) * most;
}

const bool lists =
    on<SmallGameTicketTaskInfoReq>([](Player& player, const SmallGameTicketTaskInfoReq&, Reply& reply) {
      enum State { Open = 2, Ready = 3 };
      auto& answer = reply.send<SmallGameTicketTaskInfoRes>();
      const auto& tasks = tasksOf(player, reply.server.millis());
      for (size_t i = 0; i < tasks.size(); ++i) {
        if (tasks[i].done) continue;
        ShmalGameTaskInfo& out = *answer.add_tasks();
        out.set_taskid(firstNumber(player.of<Tickets>().day) + int(i));
        out.set_state(Ready);
        for (const auto& [item, need] : tasks[i].goods) {
          const int have = int(player.of<Bag>().count(item));
          if (have < need) out.set_state(Open);
          ItemCount& count = *out.add_counts();
          count.set_itemid(item);
          count.set_need(need);
          count.set_have(have);
        }
        listItems({{ticket, tasks[i].tickets}}, *out.mutable_rewards());
      }
    });

const bool pays = on<SmallGameTicketTaskReceiveReq>(
    [](Player& player, const SmallGameTicketTaskReceiveReq& request, Reply& reply) {
      reply.send<SmallGameTicketTaskReceiveRes>();
      auto& tasks = tasksOf(player, reply.server.millis());
      const size_t place = size_t(request.taskid()) - size_t(firstNumber(player.of<Tickets>().day));
      if (place >= tasks.size() || tasks[place].done || !charge(player, tasks[place].goods, reply)) return;
      tasks[place].done = true;
      give(player, {{ticket, tasks[place].tickets}}, reply);
      show(reply, 1, {{ticket, tasks[place].tickets}});
    });

}  // namespace
