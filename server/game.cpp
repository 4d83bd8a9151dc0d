#include "game.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <list>
#include <map>
#include <random>
#include <thread>
#include <unordered_map>

#include "Msg.pb.h"
#include "core/tip.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/sleepers.h"
#include "engine/time.h"
#include "game/General.pb.h"
#include "protocol/idOf.h"

using google::protobuf::Message;

namespace {

constexpr char single = 0x7F, group = 0x7E;
constexpr size_t headerLength = 13, entryHeader = 8;
constexpr uint32_t longest = 1 << 20;  // bytes of a request; more than any has

// Tips that answer a request that has failed.
constexpr int systemError = 1;

// "LoginReq", or the number of what has none.
std::string nameOf(int id) {
  const std::string& name = protocol::MSG_Name(protocol::MSG(id));
  return name.empty() ? std::to_string(id) : name.substr(3);
}

struct Filed {
  const Message* example;
  Game::Handler handler;
};
std::unordered_map<int, Filed>& handlers() {
  static std::unordered_map<int, Filed> all;
  return all;
}

// All else needs a login.
bool isForEverybody(int request) {
  for (const int id :
       {protocol::MsgAckReq, protocol::MsgLoginReq, protocol::MsgKeepAliveClientReq, protocol::MsgKeepLive})
    if (request == id) return true;
  return false;
}

void append(std::string& out, int32_t number) {
  for (int shift = 24; shift >= 0; shift -= 8) out += char(uint32_t(number) >> shift);
}

int32_t read32(const std::string& bytes, size_t at) {
  uint32_t number = 0;
  for (size_t i = 0; i < 4; ++i) number = number << 8 | uint8_t(bytes[at + i]);
  return int32_t(number);
}

std::string entry(const Message& message) {
  const std::string body = message.SerializeAsString();
  std::string bytes;
  append(bytes, idOf(message));
  append(bytes, int32_t(body.size()));
  return bytes + body;
}

std::string frame(const Message& message, int sequence) {
  std::string bytes(1, single);
  append(bytes, sequence);
  return bytes + entry(message);
}

// Several pushes go out as one frame.
std::string pushed(const std::vector<std::string>& entries) {
  if (entries.empty()) return {};
  std::string bytes(1, entries.size() == 1 ? single : group);
  append(bytes, 0);
  if (entries.size() == 1) return bytes + entries[0];
  std::string all;
  for (const std::string& one : entries) all += one;
  append(bytes, 1);  // the version of the player's data
  append(bytes, int32_t(all.size() + 2));
  bytes += char(entries.size() >> 8);
  bytes += char(entries.size());
  return bytes + all;
}

struct Connection {
  int descriptor;
  int port;  // the client's
  int player = 0;
  std::thread thread;
  std::atomic<bool> over = false;
  bool replaced = false;  // by a newer one of the same player
  std::atomic<uint64_t> handled = 0, sent = 0;
  std::map<uint64_t, double> noted;  // tests: when so many bytes had come, by the clock
};

bool end(Connection& connection) {
  connection.thread.join();
  return close(connection.descriptor) == 0;
}

// A socket that hears on this port of the machine; 0 takes a free one. Who has knocked may have gone before
// he is let in, and nobody waits for the next one then.
int hear(int port) {
  const int listening = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  const int on = 1;
  setsockopt(listening, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(uint16_t(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  if (bind(listening, reinterpret_cast<sockaddr*>(&address), sizeof address) || listen(listening, 16))
    throw std::runtime_error("the game connection has no port");
  return listening;
}

int portOf(int listening) {
  sockaddr_in address{};
  socklen_t size = sizeof address;
  getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size);
  return ntohs(address.sin_port);
}

}  // namespace

struct Game::Inside {
  Server& server;
  const int listening, port;
  std::atomic<bool> away = false, closing = false;
  std::thread thread;
  std::mutex lock;  // of the list
  std::list<Connection> connections;

  explicit Inside(Server& server) : server(server), listening(hear(0)), port(portOf(listening)) {}

  void accept(Game& game) {
    while (!closing) {
      pollfd asked{listening, POLLIN, 0};
      if (away) std::this_thread::sleep_for(std::chrono::milliseconds(1));
      if (away || poll(&asked, 1, 50) != 1) continue;
      sockaddr_in client{};
      socklen_t size = sizeof client;
      const int descriptor = ::accept(listening, reinterpret_cast<sockaddr*>(&client), &size);
      if (descriptor < 0) continue;
      const int on = 1;
      setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
      // All others wait while one client doesn't read.
      const timeval patience{1, 0};
      setsockopt(descriptor, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
      std::lock_guard hold(lock);
      connections.remove_if([](Connection& old) { return old.over && end(old); });
      Connection& connection = connections.emplace_back();
      connection.descriptor = descriptor;
      connection.port = ntohs(client.sin_port);
      connection.thread = std::thread([this, &game, &connection] { serve(game, connection); });
    }
  }

  void serve(Game& game, Connection& connection) {
    guarded([&] { listen(game, connection); });
    shutdown(connection.descriptor, SHUT_RDWR);
    connection.over = true;
  }

  void listen(Game& game, Connection& connection) {
    std::string received;
    char buffer[65536];
    while (true) {
      const ssize_t count = recv(connection.descriptor, buffer, sizeof buffer, 0);
      if (count <= 0) break;
      received.append(buffer, count);
      while (received.size() >= headerLength) {
        const size_t length = headerLength + lengthAt(received, 9, longest);
        if (received.size() < length) break;
        take(game, connection, received.substr(0, length));
        received.erase(0, length);
        connection.handled += length;
      }
    }
  }

  // Whoever sends another length is hung up on.
  static size_t lengthAt(const std::string& bytes, size_t at, size_t most) {
    const auto length = uint32_t(read32(bytes, at));
    if (length > most) throw std::length_error(str("no request has ", length, " bytes"));
    return length;
  }

  void take(Game& game, Connection& connection, const std::string& bytes) {
    const int sequence = read32(bytes, 1), id = read32(bytes, 5);
    if (id) return answer(game, connection, sequence, id, bytes.substr(headerLength));
    for (size_t at = headerLength; at + entryHeader <= bytes.size();) {  // a group of requests
      const size_t begin = at + entryHeader, length = lengthAt(bytes, at + 4, bytes.size() - begin);
      answer(game, connection, sequence, read32(bytes, at), bytes.substr(begin, length));
      at = begin + length;
    }
  }

  void answer(Game& game, Connection& connection, int sequence, int id, const std::string& body) {
    const auto filed = handlers().find(id);
    if (filed == handlers().end()) return Log::warning("the local server doesn't know request ", nameOf(id));
    std::unique_ptr<Message> request(filed->second.example->New());
    if (!request->ParseFromString(body))
      return Log::warning("the local server can't read request ", nameOf(id));
    if (!connection.player && !isForEverybody(id)) return;
    if (game.silent) return;
    server.holdUntil(cameAt(connection) + server.delay(), connection.port);
    bool done = false;
    guarded([&] {
      server.serve([&] {
        if (connection.replaced || (id == protocol::MsgLoginReq && hasHungUp(connection))) return;
        Reply reply(server);
        reply.number = sequence;
        filed->second.handler(server.player(connection.player), *request, reply);
        if (connection.player || reply.enters) server.played();
        server.say([&game, &connection, this, enters = reply.enters, bytes = framed(reply, sequence)] {
          if (enters) admit(game, connection, enters);
          write(game, connection, bytes);
        });
      });
      done = true;
    });
    if (!done) server.say([&] { write(game, connection, framed(refusal(id), sequence)); });
  }

  // The next request. It may have waited here while an older one was held back.
  double cameAt(Connection& connection) {
    std::lock_guard hold(lock);
    const auto then = connection.noted.upper_bound(connection.handled);
    return then == connection.noted.end() ? Clock::seconds() : then->second;
  }

  // A login that is still to be done then would put out the newer line over which the player has come back.
  static bool hasHungUp(const Connection& connection) {
    pollfd asked{connection.descriptor, POLLRDHUP, 0};
    return poll(&asked, 1, 0) == 1;
  }

  // What has failed, or couldn't be written down, hasn't happened. The player is told.
  Reply refusal(int id) {
    Reply reply(server);
    const int why = diskIsFull() ? Tip::notSaved : systemError;
    if (id == protocol::MsgLoginReq)
      reply.send<protocol::LoginRes>().set_state(why);
    else if (id == protocol::MsgKeepAliveClientReq)  // the game's own question, and the line does stand
      reply.send<protocol::KeepAliveClientRes>().set_servertime(server.millis());
    else
      reply.push<protocol::TipRes>().set_id(why);
    return reply;
  }

  // An account plays on one device at a time: the older one hears why it can't go on, and what it still asks
  // for isn't done any more. A game that has lost its line and comes back has closed the old one itself, and
  // hears nothing there.
  void admit(Game& game, Connection& connection, int player) {
    constexpr int playsElsewhere = 3;  // the tip
    protocol::OfflineRes farewell;
    farewell.set_tipid(playsElsewhere);
    std::lock_guard hold(lock);
    for (Connection& older : connections) {
      if (older.player != player || older.over || &older == &connection) continue;
      older.replaced = true;
      write(game, older, frame(farewell, 0));
      shutdown(older.descriptor, SHUT_RDWR);
    }
    connection.player = player;
  }

  static std::string framed(const Reply& reply, int sequence) {
    std::string out;
    for (const auto& message : reply.first) out += frame(*message, 0);
    std::vector<std::string> pushes;
    for (size_t i = 0; i < reply.messages.size(); ++i) {
      // The client drops a keep-alive's answer that bears a number.
      const Message& message = *reply.messages[i];
      if (i == 0)
        out += frame(message, idOf(message) == protocol::MsgKeepAliveClientRes ? 0 : sequence);
      else
        pushes.push_back(entry(message));
    }
    for (const auto& message : reply.pushes) pushes.push_back(entry(*message));
    return out + pushed(pushes);
  }

  // In two pieces, as a network may cut them.
  void write(Game& game, Connection& connection, const std::string& bytes) {
    if (bytes.empty()) return;
    connection.sent += bytes.size();
    thread_local std::minstd_rand chance(1);
    const size_t cut = game.cutting ? chance() % bytes.size() : 0;
    for (const std::string& piece : {bytes.substr(0, cut), bytes.substr(cut)})
      if (::send(connection.descriptor, piece.data(), piece.size(), MSG_NOSIGNAL) != ssize_t(piece.size()))
        return void(shutdown(connection.descriptor, SHUT_RDWR));
  }
};

Game::Game(Server& server) : inside(std::make_unique<Inside>(server)) {
  inside->thread = std::thread([this] { inside->accept(*this); });
}

Game::~Game() {
  inside->closing = true;
  inside->thread.join();
  drop();
  for (Connection& connection : inside->connections) end(connection);
  close(inside->listening);
}

int Game::port() const {
  return inside->port;
}

void Game::setAway(bool away) {
  if (away == inside->away.exchange(away)) return;
  if (away) return void(shutdown(inside->listening, SHUT_RDWR));
  const int again = hear(inside->port);
  dup2(again, inside->listening);
  close(again);
}

void Game::drop() {
  std::lock_guard hold(inside->lock);
  for (Connection& connection : inside->connections) shutdown(connection.descriptor, SHUT_RDWR);
}

void Game::push(const Player& player, const Message& message) {
  inside->server.say([this, id = player.id, bytes = frame(message, 0)] {
    std::lock_guard hold(inside->lock);
    for (Connection& connection : inside->connections)
      if (connection.player == id && !connection.over) inside->write(*this, connection, bytes);
  });
}

bool Game::settled(uint64_t clientSent, uint64_t clientHandled) {
  std::lock_guard state(inside->server.lock());
  std::lock_guard hold(inside->lock);
  if (inside->connections.empty()) return clientSent == 0;
  Connection& last = inside->connections.back();
  last.noted.erase(last.noted.begin(), last.noted.upper_bound(last.handled));
  if (clientSent > last.handled) last.noted.try_emplace(clientSent, Clock::seconds());
  // A client that has heard nothing yet means a newer one, which is still to be accepted.
  if (last.over) return clientHandled > 0;
  const bool asked = last.handled == clientSent || Clock::holds(last.port);
  return asked && last.sent == clientHandled;
}

bool Game::handle(const Message& example, Handler handler) {
  if (!handlers().try_emplace(idOf(example), Filed{&example, std::move(handler)}).second)
    throw std::logic_error("two features answer " + example.GetDescriptor()->name());
  return true;
}
