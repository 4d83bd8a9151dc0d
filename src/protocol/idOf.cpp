#include "protocol/idOf.h"

#include <google/protobuf/message.h>

#include <stdexcept>

#include "protocol/Msg.pb.h"

// It bears the message's name; only the probe has another.
int idOf(const google::protobuf::Message& message) {
  const std::string& name = message.GetDescriptor()->name();
  protocol::MSG id = protocol::MsgKeepLive;
  if (!protocol::MSG_Parse("Msg" + name, &id) && name != "KeepAlive")
    throw std::logic_error(name + " has no number in Msg.proto");
  return id;
}
