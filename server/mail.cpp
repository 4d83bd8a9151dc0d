// The mail box. What a letter brings is given once, and only while the letter is valid.
#include "mail.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "activities.h"
#include "game/General.pb.h"
#include "game/Mail.pb.h"
#include "items.h"
#include "lasting.h"
#include "tables.h"

using namespace protocol;
using Letter = MailBag::Letter;

LASTS(MailBag::Letter, id, state, title, text, code, rewards, sent, expires)
LASTS(MailBag, letters, opened)

namespace {

// Rewards wait here between keepForLetter and bringKept, also across a restart.
struct Kept {
  std::map<int, std::map<int, int>> rewards;  // by activity
};
LASTS(Kept, rewards)

constexpr int64_t day = 86400000, year = 365 * day;

// What everybody finds at first stands in letters.json.
std::vector<Letter> firstLetters(int64_t now) {
  std::vector<Letter> letters;
  // Ids count up from 1 in the order of the file, as the list's size before each push gives the
  // next.
  for (const auto& row : Tables::file("server/letters.json"))
    letters.push_back({.id = int(letters.size()) + 1,
                       .title = row["title"],
                       .text = row["text"],
                       .code = row.contains("code") ? row["code"].dump() : "",
                       .rewards = costOf(row.value("rewards", "")),
                       .sent = now,
                       .expires = now + row["days"].get<int64_t>() * day});
  return letters;
}

// The way to the letters for all that follows here: it brings the first ones, then drops what has
// expired, so callers meet valid letters only. It may erase, so iterators from before a call can't
// be used after it.
std::vector<Letter>& lettersOf(Player& player, int64_t now) {
  MailBag& bag = player.of<MailBag>();
  // The flag is set in the same step, so first letters that were thrown away don't come back.
  if (!std::exchange(bag.opened, true))
    for (Letter& letter : firstLetters(now)) bag.letters.push_back(std::move(letter));
  std::erase_if(bag.letters, [now](const Letter& letter) { return letter.expires <= now; });
  return bag.letters;
}

const bool lists = on<MailListReq>([](Player& player, const MailListReq&, Reply& reply) {
  auto& list = reply.send<MailListRes>();
  for (const Letter& letter : lettersOf(player, reply.server.millis())) {
    MailInfo& info = *list.add_mail();
    info.set_title(letter.title);
    info.set_text(letter.text);
    info.mutable_state()->set_mailid(letter.id);
    info.mutable_state()->set_state(letter.state);
    info.set_overdue(letter.expires);
    info.set_createtime(letter.sent);
    info.set_annextype(letter.code.empty() ? 0 : 1);
    info.set_annexinfo(letter.code);
    for (const auto& [item, count] : letter.rewards) {
      Item& reward = *info.add_rewards();
      reward.set_itemid(item);
      reward.set_num(count);
    }
  }
});

// A letter goes forward only, and is thrown away only once nothing is left in it. Who takes all gifts at once
// hasn't seen the codes yet.
bool mayBecome(const Letter& letter, int state) {
  // Such a letter stays unread and must become Read before its gifts can be taken.
  if (state == MailBag::Taken && letter.state == MailBag::Unread && !letter.code.empty()) return false;
  // Unread may go straight to Taken, and Taken to Deleted, but Read to Deleted is refused. The
  // same state again is refused too, so rewards can't be taken twice.
  return state > letter.state && state <= MailBag::Deleted &&
         (state != MailBag::Deleted || letter.state == MailBag::Taken);
}

const bool handles = on<MailHandleReq>([](Player& player, const MailHandleReq& request, Reply& reply) {
  auto& letters = lettersOf(player, reply.server.millis());
  auto& answer = reply.send<MailHandleRes>();
  // Gifts of all letters are summed, so that one give and one pop-up cover the request.
  std::map<int, int> gained;
  for (const int id : request.mailid()) {
    const auto letter = std::ranges::find(letters, id, &Letter::id);
    if (letter == letters.end()) {  // it has expired in the open box, or another tap has thrown it away
      constexpr int expired = 314;
      MailState& gone = *answer.add_mailchangestate();
      gone.set_mailid(id);
      gone.set_state(MailBag::Deleted);
      if (request.state() == MailBag::Taken) tip(reply, expired);
      continue;
    }
    // A refused letter gets no entry in the answer, while the others in the request still go on.
    if (!mayBecome(*letter, request.state())) continue;
    // The state changes before the rewards are added, so an id that stands twice in the request is
    // paid once.
    letter->state = request.state();
    if (letter->state == MailBag::Taken)
      for (const auto& [item, count] : letter->rewards) gained[item] += count;
    MailState& changed = *answer.add_mailchangestate();
    changed.set_mailid(id);
    changed.set_state(letter->state);
  }
  // Deleted letters stay until the loop is over. An id that is repeated then still finds its
  // letter and is refused, instead of being reported as gone.
  std::erase_if(letters, [](const Letter& letter) { return letter.state == MailBag::Deleted; });
  if (!gained.empty()) {
    give(player, gained, reply);
    show(reply, 1, gained);
  }
  tellMailBadge(player, reply);
});

}  // namespace

void tellMailBadge(Player& player, Reply& reply) {
  constexpr int ofMail = 1;
  RedPointInfo& badge = *reply.push<RedPointRes>().add_infos();
  badge.set_type(ofMail);
  // A read letter counts only while it has rewards; a code alone no longer lights the badge once
  // it is read.
  badge.set_show(std::ranges::any_of(lettersOf(player, reply.server.millis()), [](const Letter& letter) {
    return letter.state == MailBag::Unread || (letter.state == MailBag::Read && !letter.rewards.empty());
  }));
}

void sendLetter(Player& player, Letter letter, Reply& reply) {
  const int64_t now = reply.server.millis();
  std::vector<Letter>& letters = lettersOf(player, now);
  // The new letter goes above all ids in the box: beside 1, 2 and 5 it becomes at least 6.
  for (const Letter& other : letters) letter.id = std::max(letter.id, other.id + 1);
  letter.sent = now;
  letters.push_back(std::move(letter));
  tellMailBadge(player, reply);
}

void keepForLetter(Player& player, int activity, const std::map<int, int>& rewards) {
  // Without this, the next line would make an empty entry, and bringKept would send a letter with
  // nothing in it.
  if (rewards.empty()) return;
  std::map<int, int>& kept = player.of<Kept>().rewards[activity];
  // Several calls for one activity add up, so 3 and then 2 of an item arrive as 5 in one letter.
  for (const auto& [item, count] : rewards) kept[item] += count;
}

// Some of it was paid for, so the letter stays for long.
void bringKept(Player& player, Reply& reply) {
  // The store is emptied as the loop begins, so each activity's rewards are sent once.
  for (const auto& [activity, rewards] : std::exchange(player.of<Kept>().rewards, {}))
    sendLetter(player,
               {.title = nameOfActivity(activity),
                .text = "这一期活动结束啦！你还有奖励没有领取，都放在这封邮件里了，请收好。",
                .rewards = rewards,
                .expires = reply.server.millis() + year},
               reply);
}
