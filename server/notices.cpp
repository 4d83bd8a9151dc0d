// Notices of events, with presents for those who read them, and announcements that cross the main screen.
#include "notices.h"

#include <algorithm>

#include "calendar.h"
#include "engine/files.h"
#include "game.h"
#include "game/General.pb.h"
#include "game/Notice.pb.h"
#include "items.h"
#include "lasting.h"

using namespace protocol;

namespace {

enum State { Unread = 1, Read, Claimed };

struct Known {
  std::map<int, int> states;  // by notice
  bool greeted = false;
};
LASTS(Known, states)

int& stateOf(Player& player, int notice) {
  return player.of<Known>().states.try_emplace(notice, Unread).first->second;
}

const bool picture = Server::web("/notice", [](Server&, const WebRequest& request) -> WebAnswer {
  const auto name = request.query.find("picture");
  const bool plain = name != request.query.end() && std::ranges::all_of(name->second, [](char letter) {
                       return letter >= 'a' && letter <= 'z';
                     });
  const auto bytes = plain ? readFile("server/notices/" + name->second + ".png") : std::nullopt;
  if (!bytes) return {"", 404};
  return {.body = *bytes, .type = "image/png"};
});

void tellBadge(Player& player, Reply& reply) {
  constexpr int ofNotices = 2;
  RedPointInfo& badge = *reply.push<RedPointRes>().add_infos();
  badge.set_type(ofNotices);
  badge.set_show(std::ranges::any_of(reply.server.of<Notices>().all, [&](const auto& notice) {
    return !notice.rewards.empty() && stateOf(player, notice.id) < Claimed;
  }));
}

const bool lists = on<NoticeListReq>([](Player& player, const NoticeListReq&, Reply& reply) {
  const Notices& notices = reply.server.of<Notices>();
  auto& list = reply.send<NoticeListRes>();
  for (const auto& notice : notices.all) {
    NoticeInfo& info = *list.add_infos();
    info.set_id(notice.id);
    info.set_title(notice.title);
    if (!notice.picture.empty())
      info.set_imgurl(reply.server.address() + "/notice?picture=" + notice.picture);
    info.set_state(stateOf(player, notice.id));
    info.set_acitityid(notice.activity);
    for (const auto& [item, count] : notice.rewards) {
      Item& reward = *info.add_rewards();
      reward.set_itemid(item);
      reward.set_num(count);
    }
  }
  tellBadge(player, reply);
  if (notices.announcements.empty() || std::exchange(player.of<Known>().greeted, true)) return;
  auto& marquee = reply.push<MarqueeRes>();
  for (const std::string& text : notices.announcements) marquee.add_infos()->set_context(text);
});

const bool handles = on<NoticeHandleReq>([](Player& player, const NoticeHandleReq& request, Reply& reply) {
  const auto& all = reply.server.of<Notices>().all;
  const auto notice = std::ranges::find(all, request.id(), &Notices::Notice::id);
  if (notice == all.end()) return;
  int& state = stateOf(player, notice->id);
  if (request.state() > state && request.state() <= Claimed) {
    state = notice->rewards.empty() ? int(Claimed) : request.state();  // there is nothing left to take
    if (state == Claimed && !notice->rewards.empty()) {
      give(player, notice->rewards, reply);
      show(reply, 1, notice->rewards);
    }
  }
  auto& answer = reply.send<NoticeHandleRes>();
  answer.set_id(notice->id);
  answer.set_state(state);
  tellBadge(player, reply);
});

}  // namespace

void announceEvents(Server& server) {
  constexpr const char* markets[] = {"暖冬市集", "春日市集", "夏日市集", "金秋市集"};  // by season
  const std::string market = markets[seasonOf(server.millis())];
  server.of<Notices>() = {.all = {{.id = 1,
                                   .title = market,
                                   .picture = "market",
                                   .rewards = {{Bag::Jewel, 10}, {Bag::Coin, 800}}},
                                  {.id = 2, .title = "冰雪节", .picture = "snow"}},
                          .announcements = {"欢迎来到雾岭！" + market + "正在进行，记得到公告里领取礼物。"}};
}
