/*
 * Keeps what clients post to two addresses, in one list each of up to 1000 reports, and answers
 * with success even when a list is full.
 */
#include "logs.h"

#include "server.h"

using nlohmann::json;

namespace {

constexpr size_t kept = 1000;

Server::WebHandler store(std::vector<Reports::Report> Reports::* list) {
  return [list](Server& server, const WebRequest& request) -> WebAnswer {
    std::vector<Reports::Report>& all = server.of<Reports>().*list;
    const auto token = request.headers.find("token");
    // A body that isn't JSON doesn't throw; it is kept as a discarded value.
    if (all.size() < kept)
      all.push_back(
          {token == request.headers.end() ? "" : token->second, json::parse(request.body, nullptr, false)});
    return {R"({"state":"0"})"};
  };
}

const bool logs = Server::web("/log/outside/log/client", store(&Reports::logs));
const bool events = Server::web("/log/outside/log/client/event", store(&Reports::events));

}  // namespace
