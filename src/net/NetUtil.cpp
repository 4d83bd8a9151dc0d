/*
 * Writes requests as frames and cuts the incoming byte stream back into frames. A frame starts
 * with 13 bytes: the lead byte, then three big-endian numbers of four bytes each. An entry within
 * a group has only the last two of them, id and length. Chunks may end anywhere, so readS2CPacket
 * appends each one to lastStream, hands every complete frame to the taker and keeps the remainder
 * for the next call.
 */
#include "net/NetUtil.h"

#include "engine/log.h"
#include "net/decode.h"

namespace {

// The cast to char keeps the lowest eight bits of each shift, so 300 goes out as 0, 0, 1, 44.
void append(std::string& out, int32_t number) {
  for (int shift = 24; shift >= 0; shift -= 8) out += char(uint32_t(number) >> shift);
}

uint32_t big(std::string_view bytes, size_t width) {
  uint32_t number = 0;
  // Without the cast to uint8_t, a byte from 0x80 up could be negative and overwrite the higher
  // bits. The bytes 1 and 44 give 256 + 44 = 300.
  for (size_t i = 0; i < width; ++i) number = number << 8 | uint8_t(bytes[i]);
  return number;
}

// Takes a number from the front.
int32_t read32(std::string_view& bytes) {
  const int32_t number = int32_t(big(bytes, 4));
  bytes.remove_prefix(4);
  return number;
}

// The messages of a group. One that reaches past its group is refused, with all behind it.
void readGroup(std::string_view group, Net::FrameTaker& taker, bool wanted) {
  if (group.size() < 2) return;
  // A count from 0x8000 up turns negative here, and the loop then reads nothing.
  const int count = int16_t(big(group, 2));
  group.remove_prefix(2);
  for (int i = 0; i < count; ++i) {
    if (group.size() < 8) return Log::warning("a group of messages ends early");
    const int id = read32(group);
    const int32_t length = read32(group);
    if (length < 0 || size_t(length) > group.size()) return Log::warning("a message reaches past its group");
    if (wanted) guarded([&] { taker.receivedS2CMsg(id, group.substr(0, length)); });
    group.remove_prefix(length);
  }
}

}  // namespace

std::string Net::NetUtil::ceateC2SData(int typeId, const google::protobuf::Message& pbuf, int msgId,
                                       bool withoutCheck) {
  const std::string body = encode(pbuf);
  std::string frame;
  frame.reserve(headerLength + body.size());
  if (!withoutCheck) {
    frame += char(checkCodeOne);
    append(frame, msgId);
  }
  append(frame, typeId);
  append(frame, int32_t(body.size()));
  return frame += body;
}

std::string Net::NetUtil::getMsgC2SData(const MessageGroup& msgs, int msgId) {
  std::string entries;
  // With withoutCheck set, the -1 is never written: an entry is just id, length and body.
  for (const auto& [id, message] : msgs) entries += ceateC2SData(id, *message, -1, true);
  std::string frame(1, char(checkCodeOne));
  append(frame, msgId);
  append(frame, 0);
  append(frame, int32_t(entries.size()));
  return frame += entries;
}

bool Net::NetUtil::readS2CPacket(std::string_view inStream, FrameTaker& taker) {
  lastStream += inStream;
  std::string_view left = lastStream;
  while (left.size() >= headerLength) {
    std::string_view header = left.substr(1);
    const uint8_t lead = uint8_t(left[0]);
    const int32_t sequence = read32(header), id = read32(header), length = read32(header);
    if (length < 0 || length > longest) return false;
    if (header.size() < size_t(length)) break;
    if (lead != checkCodeOne && lead != checkCodeGroup) {
      left = {};  // the next chunk may begin with a frame again
      break;
    }
    // Asked only once the whole body is there, since an incomplete frame is read again from its
    // lead byte with the next chunk.
    const bool wanted = taker.delTempMsg(sequence);
    const std::string_view body = header.substr(0, length);
    if (lead == checkCodeGroup) {
      readGroup(body, taker, wanted);
      // In the header of a server's group, the place of the message id holds the player version.
      taker.setPlayerVersion(id);
    } else if (wanted) {
      guarded([&] { taker.receivedS2CMsg(id, body); });
    }
    left.remove_prefix(headerLength + length);
  }
  // The views point into lastStream, so it is cut only after their last use. Of 30 bytes with one
  // frame of 13 + 5, the first 18 go and 12 stay.
  lastStream.erase(0, lastStream.size() - left.size());
  return true;
}
