#pragma once

#include <cstdint>
#include <functional>

// The clock of the outside world. Tests drive it by hand, and sleeping threads go by it too.
namespace Clock {

int64_t localMillis();  // since 1970-01-01 UTC, as the device tells it; may be set back
int64_t evenMillis();   // likewise, but nobody can set it, and it goes on while the device sleeps
double seconds();       // since the program's start; never runs backwards
void sleepUntil(double seconds);

// Tests: from now on time moves by advance() only. Threads in sleepUntil() wake when their time has come.
void drive(int64_t localMillis);
bool driven();
void advance(double seconds);
void setLocal(int64_t localMillis);  // the player sets the device's clock

}  // namespace Clock

// The time of the frames.
namespace Time {

inline float delta = 0;  // seconds since the last frame
inline double now = 0;   // seconds since the start
inline int64_t frame = 0;
inline constexpr float physicsStep = 0.02f;

}  // namespace Time

// Frames, windows, listeners and scripts run on the thread that started the program.
bool onMainThread();
