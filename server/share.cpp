// Photos of the town that players have shared. Only the tasks want to know.
#include "game/Task.pb.h"
#include "tasks.h"

namespace {

const bool counts =
    on<protocol::TaskShareReq>([](Player& player, const protocol::TaskShareReq&, Reply& reply) {
      progress(player, Counted::Shared, 0, 1, reply);
    });

}  // namespace
