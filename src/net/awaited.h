#pragma once

#include <memory>

#include "net/msg.h"

namespace google::protobuf {
class Message;
}

namespace Net {

class ClientSocket;

// A request that must not be made twice, since it costs something or begins something: it goes out once,
// until the answer has come or the server has refused with a tip, the line has broken or some seconds have
// passed.
class Awaited {
 public:
  bool send(MSG id, const google::protobuf::Message& message);  // false when it didn't go out
  void answered() { line.reset(); }
  bool waits() const;
  static void refused() { ++tips; }  // the server doesn't say what

 private:
  inline static int tips = 0;  // that have come
  int known = 0;               // of them when it went out
  std::weak_ptr<ClientSocket> line;
  double until = 0;
};

}  // namespace Net
