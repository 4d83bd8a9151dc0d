#include "net/msg.h"

#include "protocol/Msg.pb.h"

std::string MSG::name() const {
  const std::string& name = protocol::MSG_Name(id);
  return name.empty() ? std::to_string(id) : name.substr(3);  // without "Msg"
}
