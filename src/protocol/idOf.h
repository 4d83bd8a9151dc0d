#pragma once

namespace google::protobuf {
class Message;
}

// The id under which a message is sent, an entry of Msg.proto.
int idOf(const google::protobuf::Message& message);
