#include "core/OrlDebug.h"

#include "engine/hotfix.h"
#include "engine/log.h"

MEMBERS(OrlDebug, void, Log, LogWarning, LogError, setDebug, IsDebug)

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
  if (isDebug) ::Log::exception(e);
}

void OrlDebug::setDebug(bool debug) {
  HOTFIX(debug);
  isDebug = debug;
}
