#pragma once

#include <initializer_list>

#include "net/msgId.h"

namespace google::protobuf {
class Message;
}

namespace Net {

// An Awaited for each content that a request can have, such as the letter whose present it fetches.
bool sendOnce(const google::protobuf::Message& message, std::initializer_list<MSG::Id> answers = {});

}  // namespace Net
