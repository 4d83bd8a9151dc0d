#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "core/orderedMap.h"

namespace google::protobuf {
class Message;
}

namespace Net {

// Several requests that go out as one frame, by message id.
using MessageGroup = OrderedMap<int, std::shared_ptr<const google::protobuf::Message>>;

// Who takes what arrives. The sequence number of a frame is that of the request it answers, or 0.
class FrameTaker {
 public:
  virtual ~FrameTaker() = default;
  virtual bool delTempMsg(int msgId) = 0;  // whether a frame with this number is to be delivered
  virtual void receivedS2CMsg(int id, std::string_view body) = 0;
  virtual void setPlayerVersion(int version) = 0;
};

// Frames of the game connection: lead byte, sequence number, message id, length (big-endian), body. One
// codec serves one connection.
class NetUtil {
 public:
  static constexpr uint8_t checkCodeOne = 0x7F;    // one message, and a group that the client sends
  static constexpr uint8_t checkCodeGroup = 0x7E;  // a group of the server
  static constexpr size_t headerLength = 13;
  static constexpr int32_t longest = 4 << 20;  // bytes of a body; no reply comes near

  static std::string ceateC2SData(int typeId, const google::protobuf::Message& pbuf, int msgId,
                                  bool withoutCheck = false);
  static std::string getMsgC2SData(const MessageGroup& msgs, int msgId);

  // Delivers the complete frames of what has come so far and keeps the rest. False when the stream can't be
  // followed any more.
  bool readS2CPacket(std::string_view inStream, FrameTaker& taker);

 private:
  std::string lastStream;  // the beginning of a frame whose end is missing
};

}  // namespace Net
