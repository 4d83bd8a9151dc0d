// Rewarded videos: how many are left today, and what each was for.
#include "videos.h"

#include <algorithm>

#include "calendar.h"
#include "core/tip.h"
#include "game/Vedio.pb.h"
#include "items.h"
#include "lasting.h"

using namespace protocol;

LASTS(Videos, left, day, started, seen, rewards)

namespace {

constexpr int eachDay = 5;

int& left(Player& player, int module, int64_t now) {
  Videos& videos = player.of<Videos>();
  if (newDay(videos.day, now)) videos.left.clear();
  return videos.left.try_emplace(module, eachDay).first->second;
}

const bool starts = on<RewardAdStartReq>([](Player& player, const RewardAdStartReq& request, Reply& reply) {
  if (left(player, request.adid().moduleid(), reply.server.millis()) < 1)
    return tip(reply, Tip::videosWatched);
  player.of<Videos>().started = request;
  player.of<Videos>().seen = false;
  auto& answer = reply.send<RewardAdStartRes>();
  *answer.mutable_adid() = request.adid();
  answer.set_checkcode(request.checkcode());
  *answer.mutable_optionid() = request.optionid();
});

// Each video counts once, however often its end is told.
const bool ends = on<RewardAdEndReq>([](Player& player, const RewardAdEndReq& request, Reply& reply) {
  Videos& videos = player.of<Videos>();
  const RewardAdStartReq& started = videos.started;
  if (!started.has_adid() || started.checkcode() != request.checkcode()) return;
  if (!std::exchange(videos.seen, true)) {
    --left(player, started.adid().moduleid(), reply.server.millis());
    ++videos.rewards[started.adid().moduleid()];
  }
  auto& answer = reply.send<RewardAdEndRes>();
  *answer.mutable_adid() = started.adid();
  answer.set_checkcode(started.checkcode());
  *answer.mutable_optionid() = started.optionid();
});

const bool counts = on<RewardAdNumReq>([](Player& player, const RewardAdNumReq& request, Reply& reply) {
  auto& answer = reply.send<RewardAdNumRes>();
  for (const AdId& id : request.adid()) {
    *answer.add_adid() = id;
    answer.add_num(left(player, id.moduleid(), reply.server.millis()));
  }
});

}  // namespace

bool useVideo(Player& player, int module) {
  int& rewards = player.of<Videos>().rewards[module];
  return rewards > 0 && rewards--;
}

void returnVideo(Player& player, int module, int64_t now) {
  if (!useVideo(player, module)) return;
  int& rest = left(player, module, now);
  rest = std::min(rest + 1, eachDay);  // it may have been yesterday's
}
