// What activities consist of, page by page.
#include "nodes.h"

#include <map>

#include "activities.h"
#include "game/ActivityMsg.pb.h"
#include "items.h"

using namespace protocol;

namespace {

struct Page {
  std::string name;
  Below place;
  Offer offer;
};
// The map lives inside the function so that it exists as soon as the first showsOn call needs it.
// Those calls come from static initialisers in various files, whose order between files isn't
// fixed.
std::map<int, Page>& pages() {  // by activity or node
  static std::map<int, Page> all;
  return all;
}

// Fills in one node and then calls itself for each page whose parent is this id, so a whole tree
// ends up in one answer, with the same opening times throughout. Parents must not form a circle,
// or this would not end.
void describe(Player& player, int id, const Opening& opening, ActivityNodeInfo& node) {
  const Page& page = pages().at(id);
  node.set_id(id);
  node.set_name(nameOfActivity(id));
  node.set_uiid(page.name);
  node.set_timestart(opening.from);
  node.set_timeend(opening.to);
  if (page.offer) node.add_actions(1);
  if (page.place.token) {
    Item& token = *node.add_tokens();
    token.set_itemid(page.place.token);
    token.set_num(int(player.of<Bag>().count(page.place.token)));
  }
  for (const auto& [child, below] : pages())
    if (below.place.parent == id) describe(player, child, opening, *node.add_childactivitys());
}

const bool tells = on<ActivityNodeReq>([](Player& player, const ActivityNodeReq& request, Reply& reply) {
  auto& answer = reply.send<ActivityNodeRes>();
  answer.set_msghash(request.msghash());
  const int id = request.activityid();
  // Pages without a parent hold 0 there, so 0 can't be asked for as a node of its own.
  if (id && pages().contains(id))
    describe(player, id, openingOf(reply.server.millis()), *answer.mutable_activity());
});

const bool offers =
    on<ActivityNodeFunctionReq>([](Player& player, const ActivityNodeFunctionReq& request, Reply& reply) {
      auto& answer = reply.send<ActivityNodeFunctionRes>();
      answer.set_msghash(request.msghash());
      for (const int node : request.activitynodeids()) {
        const auto page = pages().find(node);
        // Unknown nodes and those without an offer are passed over, so the answer may hold fewer
        // entries than were asked for.
        if (page == pages().end() || !page->second.offer) continue;
        ActivityNodeFunctionInfo& offer = *answer.add_activitynodes();
        offer.set_activitynodeid(node);
        page->second.offer(player, offer, reply);
      }
    });

}  // namespace

bool showsOn(const std::string& page, int activity, Offer offer) {
  return showsOn(page, activity, Below{}, std::move(offer));
}

bool showsOn(const std::string& page, int node, Below place, Offer offer) {
  // emplace keeps the first page filed under a number; a second one changes nothing and returns
  // false.
  return pages().emplace(node, Page{page, std::move(place), std::move(offer)}).second;
}

std::string pageOf(int activity) {
  const auto page = pages().find(activity);
  return page == pages().end() ? "" : page->second.name;
}

std::string nameOfNode(int node) {
  const auto page = pages().find(node);
  return page == pages().end() ? "" : page->second.place.name;
}
