#include "net/awaited.h"

#include "engine/time.h"
#include "net/ClientSocket.h"
#include "net/NetManager.h"
#include "net/send.h"

namespace {

constexpr double patience = 12;  // seconds

}  // namespace

bool Net::Awaited::waits() const {
  const auto socket = line.lock();
  return socket && socket->isConnected() && Clock::seconds() < until && known == tips;
}

bool Net::Awaited::send(MSG id, const google::protobuf::Message& message) {
  if (waits() || !Net::send(id, message)) return false;
  line = Connection::socket();
  until = Clock::seconds() + patience;
  known = tips;
  return true;
}
