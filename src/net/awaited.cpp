#include "net/awaited.h"

#include <unordered_map>

#include "engine/time.h"
#include "net/ClientSocket.h"
#include "net/NetManager.h"
#include "net/msg.h"
#include "net/send.h"

namespace {

constexpr double patience = 12;  // seconds

std::unordered_map<int, int> come;  // messages, by their ids

}  // namespace

void Net::Awaited::heard(MSG id) {
  ++come[id];
}

// How many messages have come that could be the answer.
int Net::Awaited::news() const {
  int count = come[MSG::TipRes];
  for (const MSG::Id id : answers) count += come[id];
  return count;
}

bool Net::Awaited::waits() const {
  const auto socket = line.lock();
  if (!socket || !socket->isConnected() || known != news()) return false;
  return Clock::seconds() < until || socket->silent();
}

bool Net::Awaited::send(const google::protobuf::Message& message, std::initializer_list<MSG::Id> answers) {
  if (waits() || !Net::send(message)) return false;
  this->answers = answers;
  line = Connection::socket();
  until = Clock::seconds() + patience;
  known = news();
  return true;
}
