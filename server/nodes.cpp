// What activities consist of, page by page.
#include "nodes.h"

#include <map>

#include "activities.h"
#include "game/ActivityMsg.pb.h"

using namespace protocol;

namespace {

struct Page {
  std::string name;
  Offer offer;
};
std::map<int, Page>& pages() {  // by activity
  static std::map<int, Page> all;
  return all;
}

const bool tells = on<ActivityNodeReq>([](Player&, const ActivityNodeReq& request, Reply& reply) {
  auto& answer = reply.send<ActivityNodeRes>();
  answer.set_msghash(request.msghash());
  const auto page = pages().find(request.activityid());
  if (page == pages().end()) return;
  const Opening opening = openingOf(reply.server.millis());
  ActivityNodeInfo& node = *answer.mutable_activity();
  node.set_id(page->first);
  node.set_name(nameOfActivity(page->first));
  node.set_uiid(page->second.name);
  node.set_timestart(opening.from);
  node.set_timeend(opening.to);
});

const bool offers =
    on<ActivityNodeFunctionReq>([](Player& player, const ActivityNodeFunctionReq& request, Reply& reply) {
      auto& answer = reply.send<ActivityNodeFunctionRes>();
      answer.set_msghash(request.msghash());
      for (const int node : request.activitynodeids()) {
        const auto page = pages().find(node);
        if (page == pages().end()) continue;
        ActivityNodeFunctionInfo& offer = *answer.add_activitynodes();
        offer.set_activitynodeid(node);
        page->second.offer(player, offer, reply);
      }
    });

}  // namespace

bool showsOn(const std::string& page, int activity, Offer offer) {
  return pages().emplace(activity, Page{page, std::move(offer)}).second;
}

std::string pageOf(int activity) {
  const auto page = pages().find(activity);
  return page == pages().end() ? "" : page->second.name;
}
