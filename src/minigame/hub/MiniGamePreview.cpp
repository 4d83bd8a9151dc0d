/*
 * Fills a list of mini games with their dates and whether they have opened yet. Show() clears the
 * view and asks; the answer comes through onDataRes() to UpdateActivity(), which drops finished
 * games, sorts the rest by opening and writes one row for each. Listening lasts as long as the
 * object.
 */
#include "minigame/hub/MiniGamePreview.h"

#include <algorithm>

#include "core/Loom.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/SmallGame.pb.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "net/send.h"
#include "social/longDate.h"
#include "ui/itemCell.h"

MEMBERS(MiniGamePreview, ServerView, Show, InitListener, ClearListener, requestList, UpdateActivity, content,
        noneTip, onDataRes)

using Message::MessageEvent;
using Tarn::MsgManager;

namespace {

std::string dayOf(int64_t millis) {
  // The sample year only lends its length in bytes, so any year of four digits is cut off:
  // "2026年3月5日" becomes "3月5日".
  return longDate(millis).substr(std::string("2026年").size());
}

}  // namespace

void MiniGamePreview::created() {
  InitListener();
}

void MiniGamePreview::destroyed() {
  ClearListener();
}

void MiniGamePreview::InitListener() {
  HOTFIX(this);
  // Removing first keeps a repeated call from registering the object twice.
  ClearListener();
  MsgManager::AddListener(MSG::SmallgamesRes, this);
}

void MiniGamePreview::ClearListener() {
  HOTFIX(this);
  MsgManager::RemoveListener(MSG::SmallgamesRes, this);
}

void MiniGamePreview::Show() {
  HOTFIX(this);
  object().setActive(true);
  // Rows of an earlier visit would otherwise stay in sight until the answer comes.
  endCells(*content, 0);
  noneTip->setActive(false);
  askAgain();
}

std::string MiniGamePreview::tag() const {
  return std::to_string(object().number());
}

void MiniGamePreview::requestList() {
  HOTFIX(this);
  SmallgamesReq request;
  request.set_msghash(tag());
  Net::send(request);
}

void MiniGamePreview::onDataRes(MSG msg, const MessageEvent& messageEvent) {
  HOTFIX(this, msg, messageEvent);
  if (msg != MSG::SmallgamesRes) return;
  Loom::QueueOnMainThread(mine([this, res = messageEvent.as<SmallgamesRes>()] { UpdateActivity(*res); }));
}

void MiniGamePreview::UpdateActivity(const SmallgamesRes& sRes) {
  HOTFIX(this, sRes);
  endCells(*content, 0);
  if (sRes.msghash() != tag()) return;
  noneTip->setActive(sRes.infos_size() == 0);
  const int64_t now = Net::Connection::now();
  std::vector<const SmallgameInfo*> games;
  // The pointers lead into `sRes` and hold only during this call. A game that ends in this very
  // second is left out.
  for (const SmallgameInfo& game : sRes.infos())
    if (game.endtime() / 1000 > now) games.push_back(&game);
  // Games that open at the same time keep the server's order.
  std::ranges::stable_sort(games, {}, &SmallgameInfo::opentime);
  for (int i = 0; i < int(games.size()); ++i) {
    const SmallgameInfo& game = *games[size_t(i)];
    SceneObject& row = cellAt(*content, i);
    row.setActive(true);
    row.child(0).get<Text>()->setText(game.name());
    row.child(1).get<Text>()->setText(dayOf(game.opentime()) + "-" + dayOf(game.endtime()));
    // In the second of its opening a game already counts as running.
    row.child(2).child(0).get<Text>()->setText(now < game.opentime() / 1000 ? "即将开放" : "正在进行");
  }
}
