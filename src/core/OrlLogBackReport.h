#pragma once

#include <nlohmann/json.hpp>
#include <string>

class Class;
struct LogEntry;

// Tells the makers' log service what the players do and what goes wrong. A thread of its own posts what
// waits: events that follow each other in one request. Nothing is tried twice. May be used on any thread.
struct OrlLogBackReport {
  // The service's address, and what the reports say of this client. Reports may be made before.
  static OrlLogBackReport* Reporter();  // for scripts, which may ask for it first
  static void Init(const std::string& AppId, const std::string& Channel, const std::string& VersionCode,
                   const std::string& VersionName);
  static void setServer(const std::string& address);
  static void setUserToken(const std::string& token);  // the account's, sent with every report
  static void SendEvent(const std::string& eventId, const std::string& eventName, int type = 0,
                        const nlohmann::json& param = nullptr);
  static void onReceiveLogMessage(const LogEntry& entry);
  static void release();
  static void members(Class&);
};
