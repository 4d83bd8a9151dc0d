// The local server as a program of its own: server PORT CONTENT. It runs until its input ends.
#include <cstdio>
#include <cstdlib>

#include "server.h"

int main(int count, char** arguments) {
  if (count != 3) return std::fputs("server PORT CONTENT\n", stderr), 2;
  Server server({std::atoi(arguments[1]), arguments[2]});
  std::printf("%s\n", server.address().c_str());
  std::fflush(stdout);
  while (std::getchar() != EOF) {
  }
}
