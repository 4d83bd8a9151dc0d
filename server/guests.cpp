#include "guests.h"

#include <set>

namespace {

struct Guests {
  std::set<int> all;
};

}  // namespace

void moveGuest(Player& guest, int from, int to, Server& server) {
  if (from) server.player(from).of<Guests>().all.erase(guest.id);
  if (to) server.player(to).of<Guests>().all.insert(guest.id);
}

void tellGuests(Player& host, const google::protobuf::Message& news, Server& server) {
  for (const int id : host.of<Guests>().all) server.game().push(server.player(id), news);
}
