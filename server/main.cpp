// The local server as a program of its own: server PORT CONTENT [--new]. It tells its address and an account,
// and runs until its input ends. What players do lasts in a file of their data folder; --new puts it aside.
#include <cstdio>
#include <cstdlib>
#include <string_view>

#include "accounts.h"
#include "core/chance.h"
#include "engine/files.h"
#include "guide.h"
#include "notices.h"
#include "server.h"

int main(int count, char** arguments) try {
  const bool anew = count == 4 && std::string_view(arguments[3]) == "--new";
  if (count != 3 && !anew) return std::fputs("server PORT CONTENT [--new]\n", stderr), 2;
  const bool settled = std::getenv("SETTLED");
  Server server({.webPort = std::atoi(arguments[1]),
                 .content = arguments[2],
                 .file = dataFolder() / (settled ? "settled.db" : "town.db"),
                 .anew = anew});

  // Somebody who can log in at once, with the channel or with a password that is new each time.
  const std::string account = "xiaomai", password = Accounts::newToken().substr(0, 12);
  server.serve([&] {
    server.of<Newcomers>().guided = !settled;
    announceEvents(server);
    Accounts& accounts = server.of<Accounts>();
    // Clients remember much by the player's number, and a new town should not meet an old one's.
    if (accounts.all.empty()) accounts.before += 100 * chance(1, 800);
    accounts.addReady(account, password).channel = "小麦";
  });
  std::printf("%s %s %s %d\n", server.address().c_str(), account.c_str(), password.c_str(),
              server.of<Route>().agreementVersion);
  std::fflush(stdout);
  while (std::getchar() != EOF) {
  }
} catch (const std::exception& problem) {
  std::fprintf(stderr, "%s\n", problem.what());
  return 1;
}
