#pragma once

#include <cstdint>
#include <string>

// Activities open month by month; this is the present month, or one ahead. Milliseconds since 1970.
struct Opening {
  int64_t from, to;
};
Opening openingOf(int64_t now, int ahead = 0);
// Whether the one that began then is over. An earlier one doesn't come back when a clock is set back a
// little.
bool isOver(int64_t begun, int64_t now);
std::string nameOfActivity(int id);

class Server;
// Announced (2), running (3) or over (4) for so many seconds, or not listed (0). Then it runs again.
void setActivity(Server& server, int id, int state, int seconds);
