#include "protocol/idOf.h"

#include <google/protobuf/message.h>

#include "protocol/Msg.pb.h"

// It bears the message's name; only the probe has another.
int idOf(const google::protobuf::Message& message) {
  protocol::MSG id = protocol::MsgKeepLive;
  protocol::MSG_Parse("Msg" + message.GetDescriptor()->name(), &id);
  return id;
}
