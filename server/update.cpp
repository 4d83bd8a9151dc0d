// The version service, and the content that clients download.
#include "update.h"

#include <nlohmann/json.hpp>
#include <utility>

#include "engine/files.h"
#include "server.h"

using nlohmann::json;

namespace {

constexpr auto downloadPage = R"(<!doctype html><meta charset="utf-8"><title>雾岭传说</title>
<body style="font:24px sans-serif;text-align:center;padding:4em;color:#7A4A21;background:#FFF6E0">
<h1>雾岭传说</h1><p>新的客户端已经准备好了：更新代码后重新运行 ./play 即可。</p>)";

const bool version =
    Server::web("/orlith/game/update/appVersion/version", [](Server& server, const WebRequest&) -> WebAnswer {
      const Updates& updates = server.of<Updates>();
      const std::string usual = server.address() + "/ServerData/";
      return {json{{"data",
                    {{"packVersion", updates.packVersion},
                     {"hotUrl", updates.hotUrl.empty() ? usual : updates.hotUrl},
                     {"gameCanEnter", updates.gameCanEnter},
                     {"packUrl", server.address() + "/download"}}}}
                  .dump()};
    });

const bool page = Server::web("/download", [](Server&, const WebRequest&) -> WebAnswer {
  return {downloadPage, 200, "text/html;charset=utf-8"};
});

WebAnswer sendFile(Server& server, const WebRequest& request) {
  Updates& updates = server.of<Updates>();
  const std::string name = request.path.substr(request.path.rfind('/') + 1);  // there are no folders
  std::optional<std::string> bytes = readFile(updates.content / name);
  if (!bytes) return {"{}", 404};
  WebAnswer answer{std::move(*bytes), 200, "application/octet-stream"};
  if (name.ends_with(".bundle")) answer.breakAfter = std::exchange(updates.breakAfter, 0);
  return answer;
}

const bool content = Server::web("/ServerData/", &sendFile) && Server::web("/down/pack/", &sendFile);

}  // namespace
