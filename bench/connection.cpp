// The game connection: what a message costs on its way from the socket to its listener, beside the parse
// alone, and what an idle connection costs in a frame.
#include <benchmark/benchmark.h>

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

namespace {

constexpr int messages = 100'000;
int heard = 0;

void hear(MSG, const MessageEvent& event) {
  heard += event.as<TipRes>()->id();
}

TipRes small() {
  TipRes tip;
  tip.set_id(1);
  tip.add_parameters("小麦");
  return tip;
}

struct Connected {
  Server server{{}};
  Net::NetManager& net = Scene::keptRoot().addChild("net").add<Net::NetManager>();

  Connected() {
    Log::print(false);
    Clock::drive(1'790'000'000'000);
    net.connect("127.0.0.1", server.game().port());
    while (Net::Connection::serverTime == 0) Loop::frame(0.01f);
  }
  ~Connected() { Scene::reset(); }
};

void ParseAlone(benchmark::State& state) {
  const std::string bytes = small().SerializeAsString();
  for (auto _ : state)
    for (int i = 0; i < messages; ++i) {
      TipRes parsed;
      parsed.ParseFromString(bytes);
      benchmark::DoNotOptimize(parsed);
    }
}
BENCHMARK(ParseAlone)->Unit(benchmark::kMillisecond);

void FromSocketToListener(benchmark::State& state) {
  Connected game;
  Tarn::MsgManager::AddListener(MSG::TipRes, &hear);
  const TipRes tip = small();
  for (auto _ : state) {
    heard = 0;
    for (int i = 0; i < messages; ++i) game.server.game().push(game.server.player(0), tip);
    while (heard < messages) Loop::frame(0.01f);
  }
  Tarn::MsgManager::RemoveListener(MSG::TipRes, &hear);
}
BENCHMARK(FromSocketToListener)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void IdleFrame(benchmark::State& state) {
  Connected game;
  for (auto _ : state) Loop::frame(0.0001f);
}
BENCHMARK(IdleFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
