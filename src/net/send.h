#pragma once

#include "net/msg.h"

namespace google::protobuf {
class Message;
}

namespace Net {

// Sends a request over the game connection; false when there is none, or the login over it isn't answered
// yet.
bool send(MSG id, const google::protobuf::Message& message);

}  // namespace Net
