#pragma once

#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

// Fills an empty message from its bytes. Throws where they are none of its kind or nest deeper than 100
// messages. A text that is no UTF-8, such as a name cut by its length, gets question marks for the broken
// bytes.
void decode(std::string_view bytes, google::protobuf::Message& message);

// The bytes of a message, without fields that our .proto files don't know.
std::string encode(const google::protobuf::Message& message);
