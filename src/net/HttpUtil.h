#pragma once

#include <functional>
#include <map>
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
  // Sends the data and doesn't wait for anything.
  static void PostRequest(const std::string& url, const std::string& _postData);

  // Plain requests, for scripts. The game stands still until the answer is there; an error status answers
  // with a JSON text that says so, everything else throws.
  using Texts = std::map<std::string, std::string>;
  static std::string Http(const std::string& url, const std::string& method, const std::string& contenttype,
                          const HttpHeaders& header, const std::string& data);
  static std::string HttpGet(const std::string& url);
  static std::string HttpGet(const std::string& url, const std::string& api, const Texts& data);
  static std::string HttpPost(const std::string& url, const std::string& api, const Texts& data);

  // The same while the game goes on.
  struct PendingText {
    HttpCall call;
    bool IsCompleted() const { return call.over(); }
    std::string Result() const;
    static void members(Class&);
  };
  static std::shared_ptr<PendingText> HttpAsync(const std::string& url, const std::string& method,
                                                const std::string& contenttype, const HttpHeaders& header,
                                                const std::string& data);
  static std::shared_ptr<PendingText> HttpGetAsync(const std::string& url, const std::string& api,
                                                   const Texts& data);

  static std::string escaped(const std::string& text);  // as a value in an address
  static std::string trace();                           // what the services are told of this client
  static void members(Class&);
};

}  // namespace Net
