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
  // Ends with its owner.
  static void PostRequest(Component& owner, const std::string& url, const std::string& _postData,
                          const HttpHeaders& header, Answered callback, const std::string& token,
                          const std::string& method = "POST");
  static std::string trace();  // what the services are told of this client
};

}  // namespace Net
