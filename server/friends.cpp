// Friends: who knows whom, and who would like to. The neighbours say yes to everybody.
#include "friends.h"

#include <algorithm>

#include "chat.h"
#include "core/tip.h"
#include "game/Friend.pb.h"
#include "game/General.pb.h"
#include "items.h"
#include "lasting.h"
#include "player.h"
#include "town.h"

using namespace protocol;

namespace {

// Friends a player may have; the neighbours are exempt, see full.
constexpr size_t most = 20;

// Both lists hold player ids. A friendship stands in the lists of both sides, while a request
// stands only with the one who is asked.
struct Friends {
  std::vector<int> all;
  std::vector<int> asking{neighbour};  // one of the neighbours has heard of the newcomer already
};
LASTS(Friends, all, asking)

bool has(const std::vector<int>& list, int id) {
  return std::ranges::count(list, id);
}

// Appends a description for each id in order. Ids for which no resident is found are left out, so
// the result can be shorter than the list.
template <class List>
void describeAll(const std::vector<int>& ids, Server& server, List& out) {
  for (const int id : ids)
    if (Player* one = resident(server, id)) describe(*one, *out.Add());
}

// Everybody whom this concerns sees it at once.
void tellFriends(Player& player, Server& server) {
  // Sends the whole list, not the change.
  FriendsListRes list;
  describeAll(player.of<Friends>().all, server, *list.mutable_friends());
  server.game().push(player, list);
}

void tellBadge(Player& player, Server& server) {
  constexpr int ofFriends = 7;
  RedPointRes news;
  RedPointInfo& badge = *news.add_infos();
  badge.set_type(ofFriends);
  // Also sent when nobody is asking, as that is what puts the badge out.
  badge.set_show(!player.of<Friends>().asking.empty());
  server.game().push(player, news);
}

void tellAsking(Player& player, Server& server) {
  FriendRequestListRes list;
  describeAll(player.of<Friends>().asking, server, *list.mutable_players());
  server.game().push(player, list);
  tellBadge(player, server);
}

// Enters each in the other's list and strikes open requests in both directions. It doesn't look at
// the limit, so callers check full first. The order matters for the greeting: a neighbour has to
// come second.
void befriend(Player& one, Player& other, Server& server) {
  for (auto [who, whom] : {std::pair(&one, &other), std::pair(&other, &one)}) {
    Friends& friends = who->of<Friends>();
    std::erase(friends.asking, whom->id);
    if (!has(friends.all, whom->id)) friends.all.push_back(whom->id);
  }
  if (isNeighbour(other.id)) greet(one, other, server);
}

// The neighbours have room for everybody.
bool full(Player& player) {
  // With 19 friends there is room for one more, with 20 there is none.
  return !isNeighbour(player.id) && player.of<Friends>().all.size() >= most;
}

const bool lists = on<FriendsListReq>([](Player& player, const FriendsListReq&, Reply& reply) {
  describeAll(player.of<Friends>().all, reply.server, *reply.send<FriendsListRes>().mutable_friends());
});

const bool listsAsking =
    on<FriendRequestListReq>([](Player& player, const FriendRequestListReq&, Reply& reply) {
      describeAll(player.of<Friends>().asking, reply.server,
                  *reply.send<FriendRequestListRes>().mutable_players());
      tellBadge(player, reply.server);
    });

const bool asks = on<FriendRequestReq>([](Player& player, const FriendRequestReq& request, Reply& reply) {
  Player* other = resident(reply.server, request.playerid());
  if (!other) return tip(reply, Tip::friendUnknown);
  if (other == &player) return tip(reply, Tip::friendSelf);
  if (has(player.of<Friends>().all, other->id)) return tip(reply, Tip::friendAlready);
  // Both sides need room, since a request may turn into a friendship at once.
  if (full(player) || full(*other)) return tip(reply, Tip::friendsFull);
  reply.send<FriendRequestRes>().set_playerid(other->id);

  auto& asking = other->of<Friends>().asking;
  // Whoever asks someone who has already asked him has thereby agreed, so no second confirmation
  // is needed.
  if (isNeighbour(other->id) || has(player.of<Friends>().asking, other->id)) {
    befriend(player, *other, reply.server);
    tellFriends(player, reply.server);
    tellFriends(*other, reply.server);
    // The other's request may just have been struck from this list, and the badge may have to go
    // out.
    tellAsking(player, reply.server);
  } else if (!has(asking, player.id)) {
    asking.push_back(player.id);
    tellAsking(*other, reply.server);
  }
});

const bool responds = on<FriendRespondReq>([](Player& player, const FriendRespondReq& request, Reply& reply) {
  bool agreed = false;
  for (const int id : request.playerid()) {
    auto& asking = player.of<Friends>().asking;
    // Only ids that are really asking count. Otherwise a client could name anybody and become his
    // friend without a request.
    Player* other = has(asking, id) ? resident(reply.server, id) : nullptr;
    if (!other) continue;
    // Checked anew for each id, because every yes takes a place. With 19 friends and three
    // requests accepted, the first goes through, the second brings the tip, and the last two stay
    // open.
    if (request.agree() && (full(player) || full(*other))) {
      tip(reply, Tip::friendsFull);
      break;
    }
    // A refusal ends here: the request is gone and the one who asked isn't told.
    std::erase(asking, id);
    if (!request.agree()) continue;
    befriend(player, *other, reply.server);
    tellFriends(*other, reply.server);
    agreed = true;
  }
  // Repeats all ids of the request, even those skipped. The flag is set if at least one friendship
  // came about.
  auto& answer = reply.send<FriendRespondRes>();
  *answer.mutable_playerid() = request.playerid();
  answer.set_agree(agreed);
});

const bool parts = on<FriendDeleteReq>([](Player& player, const FriendDeleteReq& request, Reply& reply) {
  // Nothing erased means they weren't friends, and the request ends without an answer. The other
  // player is looked up only after this check.
  if (!std::erase(player.of<Friends>().all, request.playerid())) return;
  Player& other = reply.server.player(request.playerid());
  // Strikes the other side too, or the friendship would last in one list only.
  std::erase(other.of<Friends>().all, player.id);
  tellFriends(other, reply.server);
  reply.send<FriendDeleteRes>().set_playerid(other.id);
});

}  // namespace

// One list is enough to ask, as befriending and parting change both.
bool areFriends(Player& player, int other) {
  return has(player.of<Friends>().all, other);
}
