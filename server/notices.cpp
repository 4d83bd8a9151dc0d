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

// The order matters: the handlers compare states with < and >, and a notice only moves upwards.
enum State { Unread = 1, Read, Claimed };
constexpr const char* markets[] = {"暖冬市集", "春日市集", "夏日市集", "金秋市集"};  // by season

struct Known {
  std::map<int, int> states;  // by notice
  int64_t season = -1;        // as Notices has it
  bool greeted = false;

  // A notice not met before is entered as Unread. Plain indexing of the map would give 0, which is
  // no state at all.
  int& operator[](int notice) { return states.try_emplace(notice, Unread).first->second; }
};
LASTS(Known, states, season)

// Another season has other notices, which nobody knows yet.
Known& knownBy(Player& player, Server& server) {
  // This is a reference, not a copy: once announceEvents has put other notices in place, the lines
  // below must see the new number.
  const int64_t& season = server.of<Notices>().season;
  if (season >= 0 && season != seasonsOf(server.millis())) announceEvents(server);
  Known& known = player.of<Known>();
  // For example, season 225 leaves 1 when divided by the four markets, so a file that holds 1
  // counts as the same season and gets 225 written in its place.
  const bool same = known.season == season % std::ssize(markets);  // older files don't know the year
  if (known.season < 0 || same) known.season = season;
  // The whole record goes, not just the states: greeted is false again, so the new announcements
  // cross the screen once more.
  if (isAnother(season, known.season)) known = {.season = season};
  return known;
}

const bool picture = Server::web("/notice", [](Server&, const WebRequest& request) -> WebAnswer {
  const auto name = request.query.find("picture");
  // Only the letters a to z may stand in the name, so neither a dot nor a slash from the query
  // gets into the path below.
  const bool plain = name != request.query.end() && std::ranges::all_of(name->second, [](char letter) {
                       return letter >= 'a' && letter <= 'z';
                     });
  const auto bytes = plain ? readFile("server/notices/" + name->second + ".png") : std::nullopt;
  if (!bytes) return {"", 404};
  return {.body = *bytes, .type = "image/png"};
});

const bool lists = on<NoticeListReq>([](Player& player, const NoticeListReq&, Reply& reply) {
  Known& known = knownBy(player, reply.server);
  const Notices& notices = reply.server.of<Notices>();
  auto& list = reply.send<NoticeListRes>();
  for (const auto& notice : notices.all) {
    NoticeInfo& info = *list.add_infos();
    info.set_id(notice.id);
    info.set_title(notice.title);
    if (!notice.picture.empty())
      info.set_imgurl(reply.server.address() + "/notice?picture=" + notice.picture);
    info.set_state(known[notice.id]);
    info.set_acitityid(notice.activity);
    for (const auto& [item, count] : notice.rewards) {
      Item& reward = *info.add_rewards();
      reward.set_itemid(item);
      reward.set_num(count);
    }
  }
  tellNoticeBadge(player, reply);
  // The order of the two tests matters: greeted is only set when there is something to announce.
  // It isn't among the fields given to LASTS.
  if (notices.announcements.empty() || std::exchange(known.greeted, true)) return;
  auto& marquee = reply.push<MarqueeRes>();
  for (const std::string& text : notices.announcements) marquee.add_infos()->set_context(text);
});

const bool handles = on<NoticeHandleReq>([](Player& player, const NoticeHandleReq& request, Reply& reply) {
  Known& known = knownBy(player, reply.server);
  const auto& all = reply.server.of<Notices>().all;
  const auto notice = std::ranges::find(all, request.id(), &Notices::Notice::id);
  if (notice == all.end()) return;
  int& state = known[notice->id];
  // A state can only rise, and not beyond Claimed. Asking for Claimed a second time compares 3
  // with 3 and fails, which is what keeps the present from being given twice. The answer below is
  // sent either way, with the state as it stands.
  if (request.state() > state && request.state() <= Claimed) {
    // A notice without rewards goes straight to Claimed, even when the client only reports it as
    // read.
    state = notice->rewards.empty() ? int(Claimed) : request.state();  // there is nothing left to take
    if (state == Claimed && !notice->rewards.empty()) {
      give(player, notice->rewards, reply);
      show(reply, 1, notice->rewards);
    }
  }
  auto& answer = reply.send<NoticeHandleRes>();
  answer.set_id(notice->id);
  answer.set_state(state);
  tellNoticeBadge(player, reply);
});

}  // namespace

// Pushes the badge whether it is to be shown or hidden, so calling this after each change is
// enough to clear it.
void tellNoticeBadge(Player& player, Reply& reply) {
  constexpr int ofNotices = 2;
  RedPointInfo& badge = *reply.push<RedPointRes>().add_infos();
  Known& known = knownBy(player, reply.server);
  badge.set_type(ofNotices);
  badge.set_show(std::ranges::any_of(reply.server.of<Notices>().all, [&](const auto& notice) {
    // A notice that has been read but not claimed still counts; one without rewards never does.
    return !notice.rewards.empty() && known[notice.id] < Claimed;
  }));
}

void announceEvents(Server& server) {
  const int64_t season = seasonsOf(server.millis());
  const std::string market = markets[season % std::ssize(markets)];
  // Replaces everything at once. The ids 1 and 2 come back each season, so the players' old states
  // would be taken for the new notices if knownBy didn't drop them.
  server.of<Notices>() = {.all = {{.id = 1,
                                   .title = market,
                                   .picture = "market",
                                   .rewards = {{Bag::Jewel, 10}, {Bag::Coin, 800}}},
                                  {.id = 2, .title = "冰雪节", .picture = "snow"}},
                          .announcements = {"欢迎来到雾岭！" + market + "正在进行，记得到公告里领取礼物。"},
                          .season = season};
}
