// Frames as they come from the network: whole, cut, grouped and broken.
#include <gmock/gmock.h>

#include "game/General.pb.h"
#include "net/NetUtil.h"
#include "net/msg.h"

using testing::ElementsAre;

namespace {

struct Taker : Net::FrameTaker {
  std::vector<std::string> taken;
  int refused = -1;
  bool delTempMsg(int msgId) override { return msgId != refused; }
  void receivedS2CMsg(int id, std::string_view body) override {
    taken.push_back(MSG(id).name() + ":" + std::string(body));
  }
  void setPlayerVersion(int) override {}
};

std::string bytes(std::initializer_list<int> values) {
  return {values.begin(), values.end()};
}

std::string frame(int lead, int sequence, int id, const std::string& body, int length = -1) {
  const int size = length == -1 ? int(body.size()) : length;
  return bytes({lead, 0, 0, 0, sequence, 0, 0, id >> 8, id, size >> 24, size >> 16, size >> 8, size}) + body;
}

const std::string hello = frame(0x7F, 0, MSG::TipRes, "hello");

TEST(NetFrames, AreWrittenAsTheServerReadsThem) {
  EXPECT_EQ(Net::NetUtil::ceateC2SData(MSG::KeepAliveClientReq, protocol::KeepAliveClientReq(), 7),
            bytes({0x7F, 0, 0, 0, 7, 0, 0, 0, 13, 0, 0, 0, 0}));
  auto command = std::make_shared<protocol::UseGmTokenReq>();
  command->set_token("ab");
  Net::MessageGroup group;
  group[MSG::UseGmTokenReq] = command;
  group[MSG::KeepAliveClientReq] = std::make_shared<protocol::KeepAliveClientReq>();
  EXPECT_EQ(Net::NetUtil::getMsgC2SData(group, 9),
            bytes({0x7F, 0, 0, 0, 9, 0, 0, 0, 0, 0, 0, 0, 0x14}) +
                bytes({0, 0, 0, 0x15, 0, 0, 0, 4, 0x0A, 2, 0x61, 0x62, 0, 0, 0, 13, 0, 0, 0, 0}));
}

TEST(NetFrames, ArriveHoweverTheyAreCut) {
  const std::string all = hello + frame(0x7F, 0, MSG::AckRes, "") + hello;
  for (size_t piece = 1; piece <= all.size(); ++piece) {
    Taker taker;
    Net::NetUtil codec;
    for (size_t at = 0; at < all.size(); at += piece)
      EXPECT_TRUE(codec.readS2CPacket(std::string_view(all).substr(at, piece), taker));
    EXPECT_THAT(taker.taken, ElementsAre("TipRes:hello", "AckRes:", "TipRes:hello")) << piece;
  }
}

TEST(NetFrames, BrokenOnesHarmNothingElse) {
  const std::string entry = bytes({0, 0, 0, 202, 0, 0, 0, 2}) + "hi";
  const std::string tooLong = bytes({0, 0, 0, 202, 0x7F, 0, 0, 0}) + "hi";
  struct Case {
    const char* what;
    std::string stream;
    std::vector<std::string> taken;
    bool followed = true;
  } cases[] = {
      {"a group",
       frame(0x7E, 0, 1, bytes({0, 2}) + entry + entry) + hello,
       {"TipRes:hi", "TipRes:hi", "TipRes:hello"}},
      {"a group that says too much",
       frame(0x7E, 0, 1, bytes({0, 9}) + entry) + hello,
       {"TipRes:hi", "TipRes:hello"}},
      {"an entry past its group",
       frame(0x7E, 0, 1, bytes({0, 2}) + tooLong + entry) + hello,
       {"TipRes:hello"}},
      {"garbage after a frame", hello + frame(0x11, 0, 202, "x") + hello, {"TipRes:hello"}},
      {"a refused number", frame(0x7F, 5, MSG::TipRes, "no") + hello, {"TipRes:hello"}},
      {"an endless frame", hello + frame(0x7F, 0, 202, "", 0x7F000000), {"TipRes:hello"}, false},
      {"a negative length", hello + frame(0x7F, 0, 202, "", int(0x80000000)), {"TipRes:hello"}, false},
  };
  for (const Case& one : cases) {
    Taker taker;
    taker.refused = 5;
    EXPECT_EQ(Net::NetUtil().readS2CPacket(one.stream, taker), one.followed) << one.what;
    EXPECT_EQ(taker.taken, one.taken) << one.what;
  }
}

}  // namespace
