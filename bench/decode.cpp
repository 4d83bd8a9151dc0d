/*
 * Times two ways of reading the same serialized list of 500 buildings: through the event class,
 * and with protobuf alone. Both benchmarks take their bytes from one function, which builds them
 * on its first call and keeps them. The difference between the two results is therefore what the
 * event adds to the parse.
 */
#include <benchmark/benchmark.h>

#include "net/events.h"

// The list of a full town, turned into its event, beside the bare parse of the same bytes.
namespace {

const std::string& town() {
  static const std::string bytes = [] {
    BuildingInfosRes reply;
    for (int i = 0; i < 500; ++i) {
      BuildingInfo& building = *reply.add_datas();
      building.set_id(10000 + i);
      building.set_state(i % 2);
      building.mutable_buildingstate()->set_endtime(1'700'000'000'000 + i);
      BuildingPro& pro = *building.mutable_pro();
      pro.set_modelid(100 + i % 60);
      pro.set_modellevel(1 + i % 9);
      // Forty buildings to a row: number 499 stands at x 19, y 12.
      pro.mutable_location()->set_x(i % 40);
      pro.mutable_location()->set_y(i / 40);
    }
    return reply.SerializeAsString();
  }();
  return bytes;
}

void decodeTown(benchmark::State& state) {
  for (auto _ : state) {
    Message::BuildingInfosResEvent event;
    event.ParseFrom(town());
    benchmark::DoNotOptimize(event.getRes());
  }
}
BENCHMARK(decodeTown);

void parseTown(benchmark::State& state) {
  for (auto _ : state) {
    BuildingInfosRes reply;
    benchmark::DoNotOptimize(reply.ParseFromString(town()));
  }
}
BENCHMARK(parseTown);

}  // namespace
