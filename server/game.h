#pragma once

#include <google/protobuf/message.h>

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "server.h"

// What a request leads to. The first message answers it; all others are pushes.
class Reply {
 public:
  explicit Reply(Server& server) : server(server) {}

  template <class M>
  M& send() {
    return static_cast<M&>(*messages.emplace_back(std::make_unique<M>()));
  }
  // Likewise, but never as the answer: behind it, or ahead of it.
  template <class M>
  M& push() {
    return static_cast<M&>(*pushes.emplace_back(std::make_unique<M>()));
  }
  template <class M>
  M& ahead() {
    return static_cast<M&>(*first.emplace_back(std::make_unique<M>()));
  }

  Server& server;
  int number = 0;  // of the request; they rise over all connections of the game, until it is started anew
  int enters = 0;  // the player who has logged in with this request
  std::vector<std::unique_ptr<google::protobuf::Message>> first, messages, pushes;
};

// The game connection: frames, handlers by request, and what goes wrong on purpose.
class Game {
 public:
  explicit Game(Server& server);
  ~Game();
  int port() const;

  // To the player, if he is there; from handlers and from outside.
  void push(const Player& player, const google::protobuf::Message& message);

  void setAway(bool away);           // nobody can connect
  void drop();                       // breaks all connections off
  std::atomic<bool> silent = false;  // hears everything and answers nothing
  std::atomic<int> refusal = 0;      // the state of the next login
  std::atomic<bool> cutting = true;  // sends frames in pieces

  // Tests: whether the client has got everything it has asked for, by the bytes it sent and worked off.
  bool settled(uint64_t clientSent, uint64_t clientHandled);

  using Handler = std::function<void(Player&, const google::protobuf::Message&, Reply&)>;
  static bool handle(const google::protobuf::Message& example, Handler handler);

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};

// Files what a request does, from a static initialiser beside the feature:
// const bool renames = on<ChangeNameReq>([](Player& player, const ChangeNameReq& request, Reply& reply) { …
// });
template <class Request, class F>
bool on(F handler) {
  return Game::handle(Request::default_instance(),
                      [handler](Player& player, const google::protobuf::Message& request, Reply& reply) {
                        handler(player, static_cast<const Request&>(request), reply);
                      });
}
