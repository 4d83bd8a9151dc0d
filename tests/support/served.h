#pragma once

#include <gmock/gmock.h>

#include <memory>
#include <optional>
#include <string>

#include "engine/files.h"
#include "engine/log.h"
#include "server/accounts.h"
#include "server/game.h"
#include "server/guide.h"
#include "server/items.h"
#include "server/town.h"
#include "tests/support/otherPlayer.h"

// The player's first building of a type.
inline int firstBuilding(Server& server, Player& player, int type) {
  std::lock_guard hold(server.lock());
  for (const auto& [id, one] : player.of<Standing>().buildings)
    if (one.type == type) return id;
  ADD_FAILURE() << "no building " << type;
  return 0;
}

// "PortSendReq buildingId: $2301 portId: 1", where a type of building stands for the first one of it.
inline void ask(Server& server, Player& player, OtherPlayer& client, std::string request) {
  for (size_t at = request.find('$'); at != request.npos; at = request.find('$', at)) {
    const size_t end = std::min(request.find_first_not_of("0123456789", at + 1), request.size());
    const int id = firstBuilding(server, player, std::stoi(request.substr(at + 1)));
    request.replace(at, end - at, std::to_string(id));
  }
  const size_t space = std::min(request.find(' '), request.size());
  client.ask(request.substr(0, space), request.substr(space));
}

// A server with a file, which can be started again, and players who have a connection and no game.
class Served : public testing::Test {
 protected:
  struct Visitor {
    std::string name;
    int id = 0;
    std::unique_ptr<OtherPlayer> client = nullptr;
  };

  std::optional<Server> server;

  void start() {
    server.reset();
    server.emplace(Server::Options{.file = dataFolder() / "town.db"});
    server->serve([&] { server->of<Newcomers>().guided = false; });
  }
  void logIn(Visitor& one) {
    server->serve([&] {
      Account& account = server->of<Accounts>().addReady(one.name, "secret");
      account.gameToken = one.name;
      one.id = account.id;
    });
    one.client = std::make_unique<OtherPlayer>(server->game().port(), one.name);
    one.client->news();
  }
  Player& player(const Visitor& one) { return server->player(one.id); }

  std::map<int, double> bag(const Visitor& one) {
    std::lock_guard hold(server->lock());
    std::map<int, double> counts;
    for (const auto& [id, held] : player(one).of<Bag>().items) counts[id] = held.num;
    return counts;
  }

  // What the player hears then.
  std::string ask(Visitor& one, const std::string& request) {
    ::ask(*server, player(one), *one.client, request);
    return one.client->news();
  }
};
