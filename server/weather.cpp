// The weather goes with the year, and changes from day to day.
#include "weather.h"

#include "calendar.h"
#include "game.h"
#include "game/Weather.pb.h"

using namespace protocol;

namespace {

struct Sky {
  int weather;
  const char* description;
};

// By season.
constexpr int days = 4;
constexpr Sky year[][days] = {
    {{Weather::winter, "晴冷"}, {Weather::snow, "雪"}, {Weather::winter, "晴冷"}, {Weather::snow, "雪"}},
    {{Weather::spring, "晴"},
     {Weather::spring + 1, "风"},
     {Weather::spring, "晴"},
     {Weather::spring + 2, "雨"}},
    {{Weather::summer, "晴"},
     {Weather::summer + 1, "雨"},
     {Weather::summer, "晴"},
     {Weather::summer + 2, "风"}},
    {{Weather::autumn, "晴"},
     {Weather::autumn + 1, "雨"},
     {Weather::autumn, "晴"},
     {Weather::autumn + 2, "风"}}};

const Sky& skyAt(int64_t time) {
  return year[seasonOf(time)][dayOf(time) % days];
}

const bool looksOut = on<WeatherReq>([](Player&, const WeatherReq&, Reply& reply) {
  auto& told = reply.send<WeatherRes>();
  if (const int chosen = reply.server.of<Weather>().chosen) return told.set_id(chosen);
  const Sky& sky = skyAt(reply.server.millis());
  told.set_id(sky.weather);
  told.set_des(sky.description);
});

}  // namespace
