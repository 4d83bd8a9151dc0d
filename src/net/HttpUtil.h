#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/http.h"

namespace Net {

// Requests to the makers' services, in the form that all of them expect.
struct HttpUtil {
  using Answered = std::function<void(std::optional<std::string>)>;

  // Answers with the reply's text; with none after a failure, an error status or when nothing came in time.
  // Ends with its owner; without one, with the game.
  static void PostRequest(const std::string& url, const std::string& _postData, const HttpHeaders& header,
                          Answered callback, const std::string& token, const std::string& method = "POST",
                          Ref<Component> owner = nullptr);
  static std::string trace();  // what the services are told of this client
  static void members(Class&);
};

}  // namespace Net
