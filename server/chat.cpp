// The chat. What is said to one player waits until he fetches it; what is said to all is heard by those who
// are there, and by those whose line has broken meanwhile. The neighbours answer as chats.json says.
#include "chat.h"

#include <algorithm>
#include <deque>
#include <nlohmann/json.hpp>

#include "core/tip.h"
#include "engine/utf.h"
#include "friends.h"
#include "game/Chat.pb.h"
#include "game/General.pb.h"
#include "items.h"
#include "lasting.h"
#include "player.h"
#include "tables.h"
#include "town.h"

using namespace protocol;
using nlohmann::json;

namespace {

enum Channel { Private = 1, Group = 2 };
constexpr int longest = 60;        // characters, as the client's field allows
constexpr size_t waiting = 100;    // lines of one writer; older ones are forgotten
constexpr size_t remembered = 29;  // lines to all: as many as clients keep

struct Line {
  std::string text;
  int64_t sent = 0;
};
LASTS(Line, text, sent)
struct Answer {
  int channel = 0, neighbour = 0;
  std::string text;
  int64_t due = 0;
};
LASTS(Answer, channel, neighbour, text, due)
// Both are on their way until the game answers the probe behind them.
struct Fetched {
  int writer = 0;
  std::deque<Line> lines;
  int probe = 0;  // none in older files, which have kept all that was ever fetched
};
LASTS(Fetched, writer, lines, probe)
struct Echo {
  int channel = 0, partner = 0;
  Line line;
  int probe = 0;
};
LASTS(Echo, channel, partner, line, probe)
struct Talks {
  std::map<int, std::deque<Line>> unread;  // by who wrote them
  std::deque<Fetched> fetched;
  std::deque<Echo> echoes;  // of what the player has said
  std::vector<Answer> coming;
  // The key is the address of a list inside phrases(), which means nothing to another run of the
  // server; so this member is left out of those that last.
  std::map<const json*, size_t> said;  // how many of these answers
};
LASTS(Talks, unread, fetched, echoes, coming)
struct Everybody {
  // Says who gets the lines to all, and from what time on enterChat repeats them to somebody who
  // comes back.
  std::map<int, int64_t> players;     // since when they are there
  std::deque<ChatSendOtherRes> said;  // of late, oldest first
};

// Announces the writer, not his words: a private line stays in unread until the client asks for
// it, one to all is pushed by tellAll right behind.
void ring(Player& player, int channel, Player& writer, Server& server) {
  ChatNewRes news;
  news.set_channel(channel);
  describe(writer, *news.mutable_player());
  server.game().push(player, news);
}

void tellOne(Player& player, Player& writer, const std::string& text, Server& server) {
  std::deque<Line>& lines = player.of<Talks>().unread[writer.id];
  lines.push_back({text, server.millis()});
  // The 101st unread line of one writer pushes out his first. Other writers' lines are counted
  // apart.
  if (lines.size() > waiting) lines.pop_front();
  ring(player, Private, writer, server);
}

void tellAll(Player& writer, const std::string& text, Server& server) {
  ChatSendOtherRes line;
  line.set_channel(Group);
  describe(writer, *line.mutable_player());
  line.set_chat(text);
  line.set_sendtime(server.millis());
  Everybody& everybody = server.of<Everybody>();
  everybody.said.push_back(line);
  if (everybody.said.size() > remembered) everybody.said.pop_front();
  for (const auto& [id, since] : everybody.players) {
    Player& other = server.player(id);
    // The writer has his own words already, as the echo that answers his request.
    if (&other == &writer) continue;
    ring(other, Group, writer, server);
    server.game().push(other, line);
  }
}

// --- The neighbours ---

const json& phrases() {
  // Read once and kept for good: answersTo hands out references into it, and Talks counts by
  // addresses in it.
  static const json all = Tables::file("server/chats.json");
  return all;
}

// By the longest word that is in the text.
const json& answersTo(const std::string& text) {
  const json* best = &phrases()["otherwise"];
  size_t length = 0;
  for (const json& topic : phrases()["topics"])
    for (const std::string word : topic["words"])
      if (word.size() > length && text.find(word) != text.npos)
        best = &topic["answers"], length = word.size();
  return *best;
}

void replace(std::string& text, const std::string& mark, const std::string& with) {
  // The search goes on behind what was put in; a name that contains the mark itself would
  // otherwise be replaced without end.
  for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + with.size()))
    text.replace(at, mark.size(), with);
}

// One after the other, so that nobody repeats himself at once.
void answer(Player& player, int channel, Player& neighbour, const json& phrases, Server& server) {
  constexpr int64_t thinking = 2000, perCharacter = 120;
  Talks& talks = player.of<Talks>();
  // The count picks the next phrase and wraps round: with three phrases, the fourth answer is the
  // first one again. Each list has its own count for each player.
  std::string text = phrases[talks.said[&phrases]++ % phrases.size()];
  replace(text, "{你}", player.name);
  replace(text, "{我}", neighbour.name);
  replace(text, "{级}", std::to_string(neighbour.of<Profile>().level));
  // Counting from the last answer still to come keeps the queue in order of time, which
  // hearNeighbours relies on. An answer of 10 characters is due 2000 + 10 * 120 = 3200
  // milliseconds after the one before it, or after now if none is waiting.
  const int64_t before = talks.coming.empty() ? server.millis() : talks.coming.back().due;
  talks.coming.push_back({channel, neighbour.id, text, before + thinking + perCharacter * Utf::length(text)});
}

// --- Requests ---

void describe(const Echo& echo, ChatSendMyRes& out) {
  out.set_channel(echo.channel);
  out.set_playerid(echo.partner);
  out.set_chat(echo.line.text);
  out.set_sendtime(echo.line.sent);
}

// Shows the player his own line and keeps a copy until hasHeard learns that it has arrived;
// repeatTalk sends again what is still kept.
void echo(Player& player, int channel, int partner, const std::string& text, Reply& reply) {
  std::deque<Echo>& echoes = player.of<Talks>().echoes;
  echoes.push_back({channel, partner, {text, reply.server.millis()}, probe(player, reply)});
  if (echoes.size() > waiting) echoes.pop_front();
  describe(echoes.back(), reply.send<ChatSendMyRes>());
}

void sayTo(Player& player, int partner, const std::string& text, Reply& reply) {
  // A stranger and a friend who can't be found end alike, in the tip and without an echo, so the
  // client never shows a line that went nowhere.
  Player* other = areFriends(player, partner) ? resident(reply.server, partner) : nullptr;
  if (!other) return tip(reply, Tip::chatNoFriend);
  echo(player, Private, partner, text, reply);
  // A neighbour keeps no unread lines; his answer is put in the queue of the player who wrote to
  // him.
  if (isNeighbour(partner))
    answer(player, Private, *other, answersTo(text), reply.server);
  else
    tellOne(*other, player, text, reply.server);
}

void sayToAll(Player& player, int partner, const std::string& text, Reply& reply) {
  echo(player, Group, partner, text, reply);
  tellAll(player, text, reply.server);
  // Each time another one feels addressed.
  constexpr int neighbours = 3;
  // The length alone decides: 4 characters give 4 % 3 = 1, the second of the three.
  const int who = neighbour + Utf::length(text) % neighbours;
  answer(player, Group, *resident(reply.server, who), answersTo(text), reply.server);
}

const bool says = on<ChatSendReq>([](Player& player, const ChatSendReq& request, Reply& reply) {
  const std::string text = oneLine(request.chat());
  if (text.empty()) return tip(reply, Tip::messageEmpty);
  // Measured after oneLine has had its say, and in characters, not bytes: Chinese text takes
  // several bytes for each.
  if (Utf::length(text) > longest) return tip(reply, Tip::chatTooLong);
  if (request.channel() == Private) sayTo(player, request.playerid(), text, reply);
  if (request.channel() == Group) sayToAll(player, request.playerid(), text, reply);
});

// Who wrote last comes first.
const bool listsWriters = on<ChatPersonListReq>([](Player& player, const ChatPersonListReq&, Reply& reply) {
  std::vector<std::pair<int64_t, int>> writers;
  // The time is negated so that the ascending sort puts the latest first. The call of back() needs
  // at least one line for each writer, which holds because handsOver removes the whole entry with
  // its lines.
  for (const auto& [id, lines] : player.of<Talks>().unread) writers.emplace_back(-lines.back().sent, id);
  std::ranges::sort(writers);
  auto& list = reply.send<ChatPersonListRes>();
  for (const auto& [time, id] : writers) describe(reply.server.player(id), *list.add_player());
});

const bool handsOver =
    on<ChatPersonTalkReq>([](Player& player, const ChatPersonTalkReq& request, Reply& reply) {
      Talks& talks = player.of<Talks>();
      const int writer = request.playerid();
      auto& talk = reply.send<ChatPersonTalkRes>();
      talk.set_playerid(writer);
      const auto lines = talks.unread.find(writer);
      // The client still gets an answer, with the writer and no lines.
      if (lines == talks.unread.end()) return;
      for (const Line& line : lines->second) {
        ChatInfo& info = *talk.add_chats();
        info.set_playerid(writer);
        info.set_chat(line.text);
        info.set_sendtime(line.sent);
      }
      // The lines aren't forgotten yet: they wait among the fetched until the probe is answered,
      // and go back to unread if the connection breaks before that.
      talks.fetched.push_back({writer, std::move(lines->second), probe(player, reply)});
      talks.unread.erase(lines);
    });

}  // namespace

void hasHeard(Player& player, int probe) {
  Talks& talks = player.of<Talks>();
  // An answered probe also settles those with lower numbers, so one answer can clear several
  // entries.
  const auto arrived = [=](const auto& one) { return one.probe <= probe; };
  std::erase_if(talks.fetched, arrived);
  std::erase_if(talks.echoes, arrived);
}

// What friends have said is unread again.
void repeatTalk(Player& player, Reply& reply) {
  // Drops the entries without a probe, which would otherwise all turn up as unread once more.
  hasHeard(player, 0);
  Talks& talks = player.of<Talks>();
  // Taken from the last to the first and each put in front, the lines regain their order: with A
  // and B fetched and C unread, it goes from C to B C to A B C.
  for (; !talks.fetched.empty(); talks.fetched.pop_back()) {
    const Fetched& last = talks.fetched.back();
    std::deque<Line>& lines = talks.unread[last.writer];
    lines.insert(lines.begin(), last.lines.begin(), last.lines.end());
  }
  for (Echo& echo : talks.echoes) {
    describe(echo, reply.push<ChatSendMyRes>());
    // The new probe replaces the one from the lost connection, so the echo is kept until this
    // sending is confirmed.
    echo.probe = probe(player, reply);
  }
}

void enterChat(Player& player, bool comesBack, Reply& reply) {
  Everybody& everybody = reply.server.of<Everybody>();
  // Somebody not yet on the list starts at 0. If he counts as coming back, he hears all lines
  // still remembered; a fresh login sets the present time and so hears none of the earlier ones.
  int64_t& since = everybody.players[player.id];
  if (!comesBack) since = reply.server.millis();
  for (const ChatSendOtherRes& line : everybody.said)  // the client knows which of it is new
    if (line.sendtime() > since && line.player().playerid() != player.id)
      reply.push<ChatSendOtherRes>() = line;
  // One notice is enough to show that something waits. It names the writer with the lowest id, as
  // the map is ordered by id; the others appear in the list of writers.
  const auto& unread = player.of<Talks>().unread;
  if (unread.empty()) return;
  auto& news = reply.push<ChatNewRes>();
  news.set_channel(Private);
  describe(reply.server.player(unread.begin()->first), *news.mutable_player());
}

void hearNeighbours(Player& player, Server& server) {
  std::vector<Answer>& coming = player.of<Talks>().coming;
  while (!coming.empty() && coming.front().due <= server.millis()) {
    // Copied and taken off the queue before it is told, since erasing destroys the element.
    const Answer answer = coming.front();
    coming.erase(coming.begin());
    Player& writer = server.player(answer.neighbour);
    if (answer.channel == Group)
      tellAll(writer, answer.text, server);
    else
      tellOne(player, writer, answer.text, server);
  }
}

// Goes through the same queue as other answers, so the greeting too comes after at least two
// seconds.
void greet(Player& player, Player& neighbour, Server& server) {
  answer(player, Private, neighbour, phrases()["hello"], server);
}
