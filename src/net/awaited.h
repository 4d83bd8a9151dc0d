#pragma once

#include <initializer_list>
#include <memory>
#include <vector>

#include "net/msgId.h"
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
  void answered() { line.reset(); }
  bool waits() const;
  static void heard(MSG id);  // before the listeners do

 private:
  int news() const;

  std::vector<MSG::Id> answers;
  int known = 0;  // of the news, when it went out
  std::weak_ptr<ClientSocket> line;
  double until = 0;
};

}  // namespace Net
