// Commands of the GM panel, and of tests that steer the server through the game:
//   item ID COUNT [S] gives, or takes with a negative count; all of them expire after S seconds
//   level N           raises the level
//   exp N             gives experience
//   buff ID SECONDS   puts a buff in force, or lengthens it
//   tip ID [WORD...]  sends a tip
//   task ID           sends a tip about a task
//   red TYPE ID 0|1   switches a badge
//   visit [ID]        leads to another player's town, or to the neighbour's
//   home              and back
//   weather [ID]      chooses the weather of all towns from the next login on: 101 is snow. Without a
//                     number it follows the year again
//   offline [TIP]     says farewell
//   drop              breaks the connection off
//   refuse STATE      refuses the next login
//   activity ID STATE SECONDS  announces it (2), ends it (4) or leaves it out (0), for a while
#include "gm.h"

#include <sstream>

#include "activities.h"
#include "buffs.h"
#include "game/General.pb.h"
#include "items.h"
#include "player.h"
#include "town.h"
#include "weather.h"

using namespace protocol;

namespace {

const bool commands = on<UseGmTokenReq>([](Player& player, const UseGmTokenReq& request, Reply& reply) {
  if (!reply.server.of<Commands>().allowed) return;
  std::istringstream words(request.token());
  std::string command;
  int first = 0, second = 0, third = 0;
  words >> command >> first;
  if (command == "tip") {
    auto& tip = reply.push<TipRes>();
    tip.set_id(first);
    for (std::string word; words >> word;) tip.add_parameters(word);
    return;
  }
  words >> second >> third;
  if (command == "item") {
    player.of<Bag>().items[first].expiry = third ? int(reply.server.millis() / 1000) + third : 0;
    give(player, {{first, second}}, reply);
  }
  if (command == "level") setLevel(player, first, reply);
  if (command == "exp") gainExperience(player, first, reply);
  if (command == "buff") grantBuff(player, first, int64_t(second) * 1000, reply);
  if (command == "activity") setActivity(reply.server, first, second, third);
  if (command == "visit") visit(player, first ? first : neighbour, reply);
  if (command == "home") visit(player, player.id, reply);
  if (command == "weather") reply.server.of<Weather>().chosen = first;
  if (command == "drop") reply.server.game().drop();
  if (command == "refuse") reply.server.game().refusal = first;
  if (command == "offline") reply.push<OfflineRes>().set_tipid(first ? first : -1);
  if (command == "task") {
    auto& tip = reply.push<GeneralTipRes>();
    tip.set_tiptype(2);
    tip.set_tipid(first);
  }
  if (command == "red") {
    RedPointInfo& info = *reply.push<RedPointRes>().add_infos();
    info.set_type(first);
    info.set_id(second);
    info.set_show(third);
  }
});

}  // namespace
