#pragma once

#include <initializer_list>
#include <memory>

#include "net/msgId.h"

namespace google::protobuf {
class Message;
}

namespace Net {

class ClientSocket;

// A request that must not be made twice, since it costs something or begins something: it goes out once,
// until the answer has come or the server has refused with a tip, the line has broken or some seconds have
// passed on a line that isn't silent.
class Awaited {
 public:
  // False when it didn't go out. Where the mere arrival of an answer doesn't tell, answered() says that it
  // was so.
  bool send(const google::protobuf::Message& message, std::initializer_list<MSG::Id> answers = {});
  void answered() { sent = nullptr; }
  bool waits() const;
  static void heard(MSG id);  // before the listeners do
  // Whether an answer was still to come over this line: when it breaks, nobody knows what the server has
  // done.
  static bool any(const ClientSocket& line);

 private:
  struct Request;
  std::shared_ptr<const Request> sent;
};

}  // namespace Net
