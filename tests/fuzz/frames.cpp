// Bytes of a hostile server, cut at a place of its choice.
#include <cstdint>

#include "net/NetUtil.h"

namespace {

struct Taker : Net::FrameTaker {
  bool delTempMsg(int msgId) override { return msgId % 2 == 0; }
  void receivedS2CMsg(int, std::string_view body) override {
    for (const char byte : body) sum = sum + byte;  // reads all of it
  }
  void setPlayerVersion(int) override {}
  volatile int sum = 0;
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (!size) return 0;
  const std::string_view bytes(reinterpret_cast<const char*>(data) + 1, size - 1);
  const size_t cut = bytes.empty() ? 0 : data[0] % bytes.size();
  Taker taker;
  Net::NetUtil codec;
  if (codec.readS2CPacket(bytes.substr(0, cut), taker)) codec.readS2CPacket(bytes.substr(cut), taker);
  return 0;
}
