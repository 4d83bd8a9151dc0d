#pragma once

namespace google::protobuf {
class Message;
}

namespace Net {

// Sends a request over the game connection; false when there is none, or the login over it isn't answered
// yet.
bool send(const google::protobuf::Message& message);

}  // namespace Net
