#include "net/awaited.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "engine/time.h"
#include "net/ClientSocket.h"
#include "net/NetManager.h"
#include "net/msg.h"
#include "net/send.h"

namespace {

constexpr double patience = 12;  // seconds, without those in which the game has stood still

std::unordered_map<int, int> come;  // messages, by their ids

// How many messages have come that could be the answer.
int news(const std::vector<MSG::Id>& answers) {
  int count = come[MSG::TipRes];
  for (const MSG::Id id : answers) count += come[id];
  return count;
}

}  // namespace

struct Net::Awaited::Request {
  explicit Request(std::vector<MSG::Id> answers) : answers(std::move(answers)) {}

  const std::vector<MSG::Id> answers;
  const std::weak_ptr<ClientSocket> line = Connection::socket();
  const double until = Time::now + patience;
  const int known = news(answers);
  inline static std::vector<std::weak_ptr<const Request>> all;

  bool openOn(const ClientSocket& socket) const {
    return line.lock().get() == &socket && known == news(answers) && (Time::now < until || socket.silent());
  }
};

void Net::Awaited::heard(MSG id) {
  ++come[id];
}

bool Net::Awaited::waits() const {
  const auto socket = sent ? sent->line.lock() : nullptr;
  return socket && socket->isConnected() && sent->openOn(*socket);
}

bool Net::Awaited::any(const ClientSocket& line) {
  return std::ranges::any_of(Request::all, [&](const auto& one) {
    const auto request = one.lock();
    return request && request->openOn(line);
  });
}

bool Net::Awaited::send(const google::protobuf::Message& message, std::initializer_list<MSG::Id> answers) {
  if (waits() || !Net::send(message)) return false;
  sent = std::make_shared<Request>(answers);
  std::erase_if(Request::all, [](const auto& one) { return one.expired(); });
  Request::all.push_back(sent);
  return true;
}
