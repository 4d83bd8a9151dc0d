#pragma once

#include <nlohmann/json.hpp>
#include <string>

// Tells the makers' log service what the players do and what goes wrong.
struct OrlLogBackReport {
  static void SendEvent(const std::string& eventId, const std::string& eventName, int type = 0,
                        const nlohmann::json& param = nullptr);
};
