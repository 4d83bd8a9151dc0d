// The local server as a program of its own: server PORT CONTENT. It tells its address and
// an account, and runs until its input ends.
#include <cstdio>
#include <cstdlib>

#include "accounts.h"
#include "guide.h"
#include "notices.h"
#include "server.h"

int main(int count, char** arguments) {
  if (count != 3) return std::fputs("server PORT CONTENT\n", stderr), 2;
  Server server({std::atoi(arguments[1]), arguments[2]});

  server.of<Newcomers>().guided = !std::getenv("SETTLED");
  announceEvents(server);

  // Somebody who can log in at once, with the channel or with a password that is new each time.
  const std::string account = "xiaomai", password = Accounts::newToken().substr(0, 12);
  server.of<Accounts>().addReady(account, password).channel = "小麦";
  std::printf("%s %s %s %d\n", server.address().c_str(), account.c_str(), password.c_str(),
              server.of<Route>().agreementVersion);
  std::fflush(stdout);
  while (std::getchar() != EOF) {
  }
}
