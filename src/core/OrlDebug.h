#pragma once

#include <atomic>
#include <exception>
#include <string>

#include "engine/class.h"

// What the game writes to the log, behind one switch. On any thread.
struct OrlDebug {
  inline static std::atomic<bool> isDebug = true;

  static void Log(const std::string& param);
  static void LogWarning(const std::string& w);
  static void LogError(const std::string& e);
  static void LogException(const std::exception& e);
  static void setDebug(bool debug);
  static bool IsDebug();
  static void members(Class&);
};
