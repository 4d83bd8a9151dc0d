// The client. Without a server it asks those that its package names; `client --pack OUT` packs content/.
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/app.h"
#include "engine/catalogue.h"
#include "engine/files.h"
#include "engine/pack/pack.h"
#include "engine/scene.h"
#include "startup/desktop.h"
#include "startup/servers.h"

namespace {

// The value behind an option such as --server; empty without it.
std::string option(const std::vector<std::string>& arguments, const std::string& name) {
  for (size_t i = 0; i + 1 < arguments.size(); ++i)
    if (arguments[i] == name) return arguments[i + 1];
  return {};
}

}  // namespace

int main(int count, char** given) try {
  const std::vector<std::string> arguments(given + 1, given + count);
  if (const std::string out = option(arguments, "--pack"); !out.empty()) {
    setenv("HEADLESS", "1", 1);  // sounds are read, not heard
    return pack("content", out);
  }

  if (!takeDataFolder()) throw std::runtime_error("雾岭传说已经在运行了。");
  App::open({.title = "雾岭传说"});
  if (!Catalogue::openPackage()) throw std::runtime_error("游戏文件缺失或损坏，请重新安装。");
  const std::string server = option(arguments, "--server");
  Servers::use(server);
  if (!server.empty()) {
    Desktop::receiveMessagesFrom(server);
    Desktop::openShop();
  }
  Scene::load("LaunchScene");
  App::run();
  Scene::reset();
} catch (const std::exception& problem) {
  std::fprintf(stderr, "%s\n", problem.what());
  App::tell(problem.what());
  return 1;
}
