#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <sstream>
#include <string>

#include "engine/enum.h"

ENUM(LogType, Error, Assert, Warning, Log, Exception)

struct LogEntry {
  LogType type;
  std::string text;
  std::string stack;
};

// Joins what it is given into one text.
template <class... A>
std::string str(const A&... parts) {
  std::ostringstream out;
  (out << ... << parts);
  return out.str();
}

// The engine's log. May be written from every thread.
namespace Log {

void write(LogType type, std::string text, std::string stack = {});
template <class... A>
void info(const A&... parts) {
  write(LogType::Log, str(parts...));
}
template <class... A>
void warning(const A&... parts) {
  write(LogType::Warning, str(parts...));
}
template <class... A>
void error(const A&... parts) {
  write(LogType::Error, str(parts...));
}
// The entry carries the place where the exception was thrown.
void exception(const std::exception& problem);

// Whether entries also go to the standard error stream; on at first.
void print(bool on);

// Subscriptions end with the handle. On the main thread entries arrive with the next frame.
using Subscription = std::shared_ptr<void>;
enum class On { MainThread, WritingThread };
[[nodiscard]] Subscription subscribe(On thread, std::function<void(const LogEntry&)> handler);

// Called by the frame loop: hands entries to the subscribers on the main thread.
void deliver();

std::string stackTrace(int skip = 0);

}  // namespace Log

// Runs what the engine calls in the game: a failure is logged, and the next call goes on.
template <class F>
void guarded(F&& call) {
  try {
    call();
  } catch (const std::exception& problem) {
    Log::exception(problem);
  } catch (...) {
    Log::write(LogType::Exception, "something unknown was thrown");
  }
}
