// The game connection: what a message costs on its way from the socket to its listener, beside the parse
// alone, and what an idle connection costs in a frame.
#include <benchmark/benchmark.h>

#include <thread>

#include "engine/log.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/time.h"
#include "game/General.pb.h"
#include "net/ClientSocket.h"
#include "net/MsgManager.h"
#include "net/NetManager.h"
#include "net/event.h"
#include "server/game.h"
#include "tests/support/peer.h"

namespace {

constexpr int messages = 100'000;
// Shared by the listener and the loop that waits for it, which sets it back to 0 in each round.
int heard = 0;

// Reading the name makes the count depend on the parsed content. A reply with an empty name would
// not count, and the waiting loop would not end.
void hear(MSG, const MessageEvent& event) {
  heard += !event.as<ChangeNameRes>()->name().empty();
}

ChangeNameRes small() {
  ChangeNameRes reply;
  reply.set_name("云上小镇");
  return reply;
}

// Opens the connection for as long as it lives. Declare it after the server, so that the scene is
// reset while the server still exists.
struct Connected {
  explicit Connected(int port) {
    Log::print(false);
    Clock::drive(1'790'000'000'000);
    Scene::keptRoot().addChild("net").add<Net::NetManager>().connect("127.0.0.1", port);
  }
  ~Connected() { Scene::reset(); }
};

void ParseAlone(benchmark::State& state) {
  const std::string bytes = small().SerializeAsString();
  for (auto _ : state)
    for (int i = 0; i < messages; ++i) {
      ChangeNameRes parsed;
      parsed.ParseFromString(bytes);
      benchmark::DoNotOptimize(parsed);
    }
}
BENCHMARK(ParseAlone)->Unit(benchmark::kMillisecond);

void FromSocketToListener(benchmark::State& state) {
  Peer server;
  const Connected game(server.port);
  server.answer();
  Tarn::MsgManager::AddListener(MSG::ChangeNameRes, &hear);
  std::string frames;
  // The frames are joined before the clock starts, so building them is not measured.
  for (int i = 0; i < messages; ++i) frames += Net::NetUtil::ceateC2SData(MSG::ChangeNameRes, small(), 0);
  for (auto _ : state) {
    heard = 0;
    // The thread is joined at the end of the round, so the next one can't set the counter to 0
    // while old frames are still being sent.
    std::jthread thread([&] { server.say(frames); });
    while (heard < messages) Loop::frame(0.0001f);
  }
  Tarn::MsgManager::RemoveListener(MSG::ChangeNameRes, &hear);
}
// CPU time of the whole process includes the sending thread.
BENCHMARK(FromSocketToListener)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void IdleFrame(benchmark::State& state) {
  Server server{{}};
  const Connected game(server.game().port());
  for (auto _ : state) Loop::frame(0.0001f);
}
BENCHMARK(IdleFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
