#pragma once

#include <string>

namespace google::protobuf {
class Message;
}

// A message as JSON for the log, without what belongs to a person or opens an account. Costs more than the
// parse: build it only when the log is on.
std::string logText(const google::protobuf::Message& message);
