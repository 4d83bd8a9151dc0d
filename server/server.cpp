#include "server.h"

#include <httplib.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <thread>

#include "accounts.h"
#include "engine/log.h"
#include "engine/sleepers.h"
#include "engine/time.h"
#include "game.h"
#include "lasting.h"
#include "update.h"

namespace {

std::map<std::string, Server::WebHandler>& handlers() {
  static std::map<std::string, Server::WebHandler> all;
  return all;
}

// The handler of the path itself, or else of the longest folder around it.
const Server::WebHandler* handlerOf(std::string path) {
  const auto& all = handlers();
  if (auto exact = all.find(path); exact != all.end()) return &exact->second;
  while (!path.empty()) {
    path.resize(path.rfind('/', path.size() - 2) + 1);
    if (auto folder = all.find(path); folder != all.end()) return &folder->second;
    if (path == "/") break;
  }
  return nullptr;
}

std::string lower(std::string text) {
  for (char& c : text) c = char(std::tolower(static_cast<unsigned char>(c)));
  return text;
}

// A thread for each connection: the library's own few would wait for those who say nothing.
class Threads : public httplib::TaskQueue {
 public:
  // Newer versions of the library ask whether it was taken.
  using Taken = decltype(std::declval<httplib::TaskQueue&>().enqueue({}));
  Taken enqueue(std::function<void()> serve) override {
    ++running;
    std::thread([this, serve = std::move(serve)] {
      serve();
      --running;
    }).detach();
    return Taken(true);
  }
  void shutdown() override {
    while (running) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }

 private:
  std::atomic<int> running = 0;
};

struct Called {
  std::string name;
};
LASTS(Called, name)

struct Times {
  int64_t latest = 0;  // at which somebody has played, within the hour
  int64_t added = 0;   // to the clock
};
LASTS(Times, latest, added)

}  // namespace

struct Server::Inside {
  httplib::Server web;
  std::thread thread;
  int port = 0;
  std::atomic<double> delay = 0;
  std::atomic<int> holding = 0;  // answers that are held back now
  std::atomic<bool> closing = false;
  std::atomic<int64_t> ahead = 0, added = 0;
  std::recursive_mutex lock;
  std::map<int, Player> players;
  std::map<std::string, WebAnswer> instead;
  bool serving = false;
  std::vector<std::function<void()>> news;  // held back until the request is over
  std::unique_ptr<Game> game;               // the first to go: its connections use all the rest

  void answer(Server& server, const httplib::Request& asked, httplib::Response& out) {
    WebRequest request{asked.method, asked.path, asked.body, {}, {}};
    for (const auto& [name, value] : asked.params) request.query[name] = value;
    for (const auto& [name, value] : asked.headers) request.headers[lower(name)] = value;
    if (delay > 0) server.holdUntil(Clock::seconds() + delay, asked.remote_port);
    const WebAnswer answer = answerTo(server, request);
    if (answer.status > 200) out.status = answer.status;  // else it depends on the range asked for
    const bool breaks = !answer.status || answer.breakAfter;
    if (!breaks) return out.set_content(answer.body, answer.type);
    const std::string sent = answer.body.substr(0, answer.status ? answer.breakAfter : 0);
    out.set_content_provider(answer.body.size() + 1, answer.type,
                             [sent](size_t at, size_t, httplib::DataSink& sink) {
                               if (at < sent.size()) sink.write(sent.data() + at, sent.size() - at);
                               return false;
                             });
  }

  WebAnswer answerTo(Server& server, const WebRequest& request) {
    std::lock_guard guard(lock);
    if (auto found = instead.find(request.path); found != instead.end()) return found->second;
    const WebHandler* handler = handlerOf(request.path);
    if (!handler) return {"{}", 404};
    WebAnswer answer{"{}", 500};
    guarded([&] {
      WebAnswer made;
      server.serve([&] { made = (*handler)(server, request); });
      answer = std::move(made);
    });
    return answer;
  }
};

Server::Server(Options options)
    : Parts(options.file.empty() ? nullptr : std::make_shared<Archive>(options.file, options.anew)),
      inside(std::make_unique<Inside>()) {
  httplib::Server& web = inside->web;
  web.new_task_queue = [] { return new Threads; };
  web.set_tcp_nodelay(true);        // else every second answer comes 40 ms late
  web.set_keep_alive_max_count(1);  // else the server's end waits seconds for idle connections
  // The library's own would let two servers share a port, and each gets half of the requests.
  web.set_socket_options([](int socket) {
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  });
  of<Updates>().content = options.content;
  auto answer = [this](const httplib::Request& request, httplib::Response& out) {
    inside->answer(*this, request, out);
  };
  web.Get(".*", answer);
  web.Post(".*", answer);
  if (options.webPort)
    inside->port = web.bind_to_port("127.0.0.1", options.webPort) ? options.webPort : 0;
  else
    inside->port = web.bind_to_any_port("127.0.0.1");
  if (inside->port <= 0) throw std::runtime_error("the port of the local server is taken");
  inside->game = std::make_unique<Game>(*this);
  of<Route>().gamePort = inside->game->port();
  inside->thread = std::thread([&web] { web.listen_after_bind(); });  // all that it asks for is there
  while (!web.is_running()) std::this_thread::yield();
}

Server::~Server() {
  inside->closing = true;
  inside->web.stop();
  inside->game->drop();
  for (; inside->holding; std::this_thread::yield())
    if (Clock::driven()) Clock::advance(1);  // nobody else moves the time any more
  inside->thread.join();
}

Game& Server::game() {
  return *inside->game;
}
void Server::holdUntil(double moment, int asker) {
  ++inside->holding;
  if (!inside->closing) Clock::holdUntil(moment, asker);
  --inside->holding;
}

std::string Server::address() const {
  return "http://127.0.0.1:" + std::to_string(inside->port);
}
void Server::setDelay(double seconds) {
  inside->delay = seconds;
}
double Server::delay() const {
  return inside->delay;
}
void Server::setAhead(double seconds) {
  inside->ahead = int64_t(seconds * 1000);
}
void Server::answerInstead(const std::string& path, std::optional<WebAnswer> answer) {
  std::lock_guard guard(inside->lock);
  inside->instead.erase(path);
  if (answer) inside->instead[path] = *answer;
}
int64_t Server::millis() const {
  return Clock::localMillis() + inside->ahead + inside->added;
}

// Who has played while the clock was ahead has left a town with ships and shops that wait for that time. So
// it goes on from there when the clock is put right. In whole days, for midnight is still the clock's. One
// that was behind, as after an empty battery, looks the same at first. But when it is put right, it alone
// tells the time again, and nobody has stayed away for years.
void Server::followClock() {
  constexpr int64_t day = 24 * 3'600'000, longAway = 7 * day;
  Times& times = of<Times>();
  const int64_t behind = times.latest - (Clock::localMillis() + inside->ahead);
  if (behind - times.added > day) times.added = (behind + day - 1) / day * day;
  if (behind <= day && times.added > longAway) times.added = 0;
  inside->added = times.added;
}

void Server::played() {
  constexpr int64_t hour = 3'600'000;
  if (Times& times = of<Times>(); millis() >= times.latest + hour) times.latest = millis();
}
std::recursive_mutex& Server::lock() {
  return inside->lock;
}

Player& Server::player(int id) {
  std::lock_guard hold(inside->lock);
  constexpr int nobody = 0;  // has not logged in
  Player& player = inside->players.try_emplace(id, id == nobody ? nullptr : archive, id).first->second;
  player.of<Called>();  // may get another name now
  return player;
}

Player::Player(std::shared_ptr<Archive> archive, int id)
    : Parts(std::move(archive), id), id(id), name(of<Called>().name) {}

void Server::serve(const std::function<void()>& request) {
  std::lock_guard hold(inside->lock);
  inside->serving = true;
  try {
    followClock();
    request();
    if (archive) archive->commit();
  } catch (...) {
    if (archive) archive->undo();
    inside->serving = false;
    inside->news.clear();
    throw;
  }
  inside->serving = false;
  for (const auto& tell : std::exchange(inside->news, {})) tell();
}

void Server::say(std::function<void()> news) {
  std::lock_guard hold(inside->lock);
  if (!inside->serving) return news();
  inside->news.push_back(std::move(news));
}

bool Server::web(const std::string& path, WebHandler handler) {
  if (!handlers().emplace(path, std::move(handler)).second)
    throw std::logic_error("two features answer " + path);
  return true;
}
