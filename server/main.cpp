// The local server as a program of its own: server PORT CONTENT [--new]. It tells its address, and runs until
// its input ends. What players do lasts in a file of their data folder; --new puts it aside. With TESTING=1
// it takes the commands of the testers' panel.
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "accounts.h"
#include "core/chance.h"
#include "engine/files.h"
#include "gm.h"
#include "guide.h"
#include "notices.h"
#include "server.h"
#include "welfare.h"

int main(int count, char** arguments) try {
  const bool anew = count == 4 && std::string_view(arguments[3]) == "--new";
  if (count != 3 && !anew) return std::fputs("server PORT CONTENT [--new]\n", stderr), 2;
  const bool settled = std::getenv("SETTLED");
  Server server({.webPort = std::atoi(arguments[1]),
                 .content = arguments[2],
                 .file = dataFolder() / (settled ? "settled.db" : "town.db"),
                 .anew = anew});

  server.serve([&] {
    server.of<Newcomers>() = {.guided = !settled, .settled = settled};
    server.of<Commands>().allowed = std::getenv("TESTING");
    announceEvents(server);
    greetWithPresents(server);
    Accounts& accounts = server.of<Accounts>();
    // Clients remember much by the player's number, and a new town should not meet an old one's.
    if (accounts.all.empty()) accounts.before += 100 * chance(1, 800);
    // Who comes with the channel can play at once.
    accounts.addReady("xiaomai", Accounts::newToken()).channel = "小麦";
  });
  std::printf("%s\n", server.address().c_str());
  std::fflush(stdout);
  while (std::getchar() != EOF) {
  }
} catch (const std::exception& problem) {
  std::fprintf(stderr, "%s\n", problem.what());
  return 1;
}
