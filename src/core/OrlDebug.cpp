#include "core/OrlDebug.h"

#include "engine/hotfix.h"
#include "engine/log.h"

// An exception is its text to scripts.
template <>
struct Convert<std::exception> {
  static Value to(const std::exception& problem) { return {std::string(problem.what())}; }
};
template <class A>
struct Argument<A, std::exception> {
  const std::runtime_error held;
  explicit Argument(const Value& text) : held(text.text()) {}
  const std::exception& pass() const { return held; }
  void out(Values&) const {}
};

MEMBERS(OrlDebug, void, isDebug, Log, LogWarning, LogError, LogException, setDebug, IsDebug)

void OrlDebug::Log(const std::string& param) {
  HOTFIX(param);
  if (isDebug) ::Log::write(LogType::Log, param);
}

void OrlDebug::LogWarning(const std::string& w) {
  HOTFIX(w);
  if (isDebug) ::Log::warning(w);
}

void OrlDebug::LogError(const std::string& e) {
  HOTFIX(e);
  if (isDebug) ::Log::error(e);
}

void OrlDebug::LogException(const std::exception& e) {
  HOTFIX(e);
  if (isDebug) ::Log::exception(e);
}

bool OrlDebug::IsDebug() {
  HOTFIX_VALUE();
  return isDebug;
}

void OrlDebug::setDebug(bool debug) {
  HOTFIX(debug);
  isDebug = debug;
}
