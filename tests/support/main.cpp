// Each test is a process of its own, with a data folder of its own.
#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>

#include "engine/hotfix.h"
#include "engine/scripts.h"

// These libraries aren't built with the thread sanitizer, which therefore can't see their locks.
extern "C" const char* __tsan_default_suppressions() {
  return "called_from_lib:libcpp-httplib.so\ncalled_from_lib:libSDL2-2.0.so\n";
}

// Every method gets a script that only goes on with it: nothing may change.
static void replaceAll(Scripts& scripts) {
  for (const HotfixSlot* slot : HotfixSlot::all())
    scripts.run(str("hotfix('", slot->name(), "', function(...) return original(...) end)"), slot->name());
}

int main(int count, char** arguments) {
  testing::InitGoogleMock(&count, arguments);
  char folder[] = "/tmp/town-test-XXXXXX";
  const std::string data = mkdtemp(folder);
  setenv("DATA", data.c_str(), 1);
  setenv("HEADLESS", "1", 1);
  std::optional<Scripts> scripts;
  if (std::getenv("SCRIPTED")) replaceAll(scripts.emplace());
  const int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(data);
  return result;
}
