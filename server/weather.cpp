// The weather goes with the year, and changes from day to day.
#include "weather.h"

#include <ctime>

#include "calendar.h"
#include "game.h"
#include "game/Weather.pb.h"

using namespace protocol;

namespace {

struct Sky {
  int weather;
  const char* description;
};

// By season, beginning with December.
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
  const std::time_t seconds = time / 1000;
  std::tm date{};
  localtime_r(&seconds, &date);
  return year[(date.tm_mon + 1) % 12 / 3][dayOf(time) % days];
}

const bool looksOut = on<WeatherReq>([](Player&, const WeatherReq&, Reply& reply) {
  auto& told = reply.send<WeatherRes>();
  if (const int chosen = reply.server.of<Weather>().chosen) return told.set_id(chosen);
  const Sky& sky = skyAt(reply.server.millis());
  told.set_id(sky.weather);
  told.set_des(sky.description);
});

}  // namespace
