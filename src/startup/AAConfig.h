#pragma once

#include <array>
#include <string>

#include "engine/enum.h"

ENUM(OPERATETYPE, NONE_UPDATE, FULL_PACKAGE, HOT_UPDATE, UPDATE_SIZE, FULL_PACKAGE_FORCE)
ENUM(CODETYPE, UNKNOWN = -1, SUCCESS = 0, CONNECT_ERROR = 500, CONNECT_INTERRUPTED = 501)

// Where this client gets its updates from. The version service may move the content elsewhere.
struct AAConfig {
  inline static std::string updateRouteServer;  // the version service
  inline static std::string baseUpdateServer;   // where the catalogue believes that it lies
  inline static std::string updateServer;       // where it really lies; ends in "/"
  inline static std::string packServer;         // of a newer client package
  inline static std::string packHash;           // of that package, when the version service tells it

  inline static int versionCode = 1976;
  inline static std::string versionName = "0.0.1:0000";
  inline static std::string channel = "moren";
  static constexpr const char* appId = "velmora";

  // What the game can't start without.
  inline static const std::array<std::string, 2> BaseLabel{"common", "xluatxt"};

  // Both such as "https://update.example.com".
  static void setServers(const std::string& versionService, const std::string& assetServer) {
    updateRouteServer = versionService + "/orlith/game/update/appVersion/version";
    baseUpdateServer = versionService + "/down/pack/";
    updateServer = assetServer + "/ServerData/";
  }
};
