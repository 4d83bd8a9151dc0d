#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/component.h"

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpAnswer {
  std::string error;  // why no answer came, or not all of it; empty for every answer, whatever its status
  int status = 0;
  HttpHeaders headers;
  std::string body;

  bool ok() const { return error.empty() && status >= 200 && status < 300; }
  std::string header(std::string_view name) const;  // in any case; empty when there is none
};

struct HttpRequest {
  std::string url;  // http or https, after redirects too
  std::string method;
  HttpHeaders headers;       // sent in this order
  std::string body;          // every method may have one
  double timeout = 0;        // seconds for all of it; 0 waits as long as it takes
  int silence = 30;          // seconds without a byte after which it is given up; 0: never
  int64_t limit = 64 << 20;  // bytes of the answer's body
  // Goes where the answer sends it, but not from https to http. Only for what anybody may ask for: headers
  // and body go there, too.
  bool redirects = false;
  // Takes the body piece by piece, instead of having it collected. Ends the request by throwing.
  std::function<void(const HttpAnswer& head, std::string_view piece)> receive;

  // g++ 12 destroys what is made in a co_await twice, unless it has a constructor.
  HttpRequest(std::string url, std::string method = "GET", HttpHeaders headers = {}, std::string body = {})
      : url(std::move(url)), method(std::move(method)), headers(std::move(headers)), body(std::move(body)) {}
};

// A request that goes on with the frames. Can be waited for in a routine, which gets the answer.
class HttpCall {
 public:
  struct State;
  HttpCall() = default;
  explicit HttpCall(std::shared_ptr<State> state) : state(std::move(state)) {}
  bool over() const;
  const HttpAnswer& result() const;
  int64_t sent() const;      // bytes of the body
  int64_t received() const;  // likewise
  float progress() const;    // of the answer's body, 0..1; 0 while its size is unknown
  void cancel();             // the answer says so
  void wait();               // until it is over, without frames

 private:
  std::shared_ptr<State> state;
};

class Http {
 public:
  // Main thread. With an owner the request is cancelled once that has gone.
  static HttpCall send(HttpRequest request);
  static HttpCall send(HttpRequest request, Component& owner);
  // Blocks; for other threads, and for scripts that ask for it.
  static HttpAnswer sendNow(HttpRequest request);
  // What anybody may have, such as a picture; wherever it has moved.
  static HttpCall fetch(const std::string& url, Component& owner);
  static void wait();  // lets requests go on for a moment, without frames
};
