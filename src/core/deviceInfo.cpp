#include "core/deviceInfo.h"

#include <sys/utsname.h>

#include <random>

#include "engine/camera.h"
#include "engine/files.h"

namespace {

// Made once, and kept with the player's data. On a full disk it lasts until the program ends.
std::string deviceId() {
  const Path file = dataFolder() / "device";
  if (const auto kept = readFile(file)) return *kept;
  std::random_device chance;
  std::string made;
  for (int i = 0; i < 32; ++i) made += "0123456789abcdef"[chance() % 16];
  try {
    writeFile(file, made);
  } catch (const std::exception&) {  // a log entry would lead to a report, which asks for this number
  }
  return made;
}

}  // namespace

nlohmann::ordered_json deviceInfo() {
  static const std::string id = deviceId();
  utsname system{};
  uname(&system);
  const Vec2 size = Screen::size();
  return {{"OS", std::string(system.sysname) + " " + system.release},
          {"plateform", system.machine},
          {"deviceID", id},
          {"viewSize", std::to_string(int(size.x)) + "x" + std::to_string(int(size.y))}};
}
