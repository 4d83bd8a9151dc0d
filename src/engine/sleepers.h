#pragma once

namespace Clock {

// Tests: a server that holds an answer back says for whom, by the port that has asked. So the game knows
// which answers can't come before the time has gone on, and waits for all others, however busy the machine
// is.
void holdUntil(double seconds, int asker);
bool holds(int asker);
bool holds();  // for anybody

}  // namespace Clock
