#include "net/send.h"

#include "core/OrlDebug.h"

void Net::send(MSG id, const google::protobuf::Message&) {
  OrlDebug::LogWarning(id.name() + " can't be sent: there is no game connection yet");
}
