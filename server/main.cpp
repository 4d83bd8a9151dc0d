// The local server as a program of its own: server PORT CONTENT [--new]. It tells its address, and runs until
// its input ends. What players do lasts in a file of their data folder; --new puts it aside. With TESTING=1
// it takes the commands of the testers' panel.
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string_view>

#include "accounts.h"
#include "core/chance.h"
#include "engine/files.h"
#include "gm.h"
#include "guide.h"
#include "notices.h"
#include "server.h"
#include "welfare.h"

namespace fs = std::filesystem;

// Tables, letters and drawings lie in the project in which the content was packed. They are named from there,
// wherever the server is started.
static void goToProjectOf(const fs::path& content) {
  fs::path folder = content;
  while (!fs::exists(folder / "server/letters.json")) {
    if (!folder.has_relative_path()) throw std::runtime_error(content.string() + " lies in no project");
    folder = folder.parent_path();
  }
  fs::current_path(folder);
}

int main(int count, char** arguments) try {
  const bool anew = count == 4 && std::string_view(arguments[3]) == "--new";
  if (count != 3 && !anew) return std::fputs("server PORT CONTENT [--new]\n", stderr), 2;
  const bool settled = std::getenv("SETTLED");
  const fs::path content = fs::absolute(arguments[2]), data = fs::absolute(dataFolder());
  setenv("DATA", data.c_str(), true);  // it may have been named from here
  goToProjectOf(content);
  Server server({.webPort = std::atoi(arguments[1]),
                 .content = content,
                 .file = data / (settled ? "settled.db" : "town.db"),
                 .anew = anew});

  server.serve([&] {
    server.of<Newcomers>() = {.guided = !settled, .settled = settled};
    server.of<Commands>().allowed = std::getenv("TESTING");
    announceEvents(server);
    greetWithPresents(server);
    Accounts& accounts = server.of<Accounts>();
    // Clients remember much by the player's number, and a new town should not meet an old one's.
    if (accounts.all.empty()) accounts.before += 100 * chance(1, 800);
  });
  std::printf("%s\n", server.address().c_str());
  std::fflush(stdout);
  while (std::getchar() != EOF) {
  }
} catch (const std::exception& problem) {
  std::fprintf(stderr, "%s\n", problem.what());
  return 1;
}
