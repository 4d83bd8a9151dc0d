/*
 * Sends HTTP requests with libcurl, either blocking until the answer is there or alongside the
 * frames. A request becomes a state that owns the curl handle and everything the handle points to,
 * and libcurl's callbacks fill in its answer. Requests that go on with the frames share one multi
 * handle, which a step at the beginning of the frame moves on; each leaves it when it finishes,
 * fails, times out or loses its owner. The handle given to callers shares that state, so the
 * answer can still be read afterwards.
 */
#include "engine/http.h"

#include <curl/curl.h>
#include <strings.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <optional>
#include <stdexcept>

#include "engine/loop.h"
#include "engine/sleepers.h"
#include "engine/time.h"
#include "engine/utf.h"

// An upper bound: a request with a silence of 5 waits 5 seconds for the connection, one with 30 or
// with none waits 10.
constexpr int connectPatience = 10;  // seconds

// One transfer of the library, with everything that must live as long as it does.
struct HttpCall::State {
  // libcurl keeps only a pointer to the body, so the request must stay unchanged until the
  // transfer is over.
  HttpRequest request;
  HttpAnswer answer;
  bool over = false;
  int64_t sent = 0, received = 0, total = 0;
  double began = Clock::seconds();
  // Unset for a request that belongs to nobody; one that is set but whose component is gone gets
  // the request cancelled.
  std::optional<Ref<Component>> owner;
  double silence = 0;  // real seconds without a byte, see waitForTests()

  CURL* const easy = curl_easy_init();

  explicit State(HttpRequest wanted);
  ~State();
  void finish(CURLcode code);

 private:
  void setMethod();
  void setHeaders();
  void take(std::string_view piece);
  void takeHeader(std::string_view line);

  // What the library calls.
  static size_t onBody(char* bytes, size_t, size_t size, State* self);
  static size_t onHeader(char* bytes, size_t, size_t size, State* self);
  static int onProgress(State* self, curl_off_t total, curl_off_t, curl_off_t, curl_off_t sent);

  // libcurl doesn't copy the list, so it is freed only after the handle.
  curl_slist* headers = nullptr;
  // libcurl writes its detailed message here; as long as it is empty, finish() uses the general
  // text for the code.
  char problem[CURL_ERROR_SIZE] = "";
};

namespace {

// Header names are the same in upper and lower case. The sizes are compared first, since views
// needn't end in a zero.
bool sameName(std::string_view a, std::string_view b) {
  return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

// With several headers of one name the first counts.
const std::string* find(const HttpHeaders& headers, std::string_view name) {
  for (const auto& [key, value] : headers)
    if (sameName(key, name)) return &value;
  return nullptr;
}

void startLibrary() {
  // Runs once, before any handle is made; a failure is remembered and thrown at each later
  // attempt.
  static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
  if (started != CURLE_OK) throw std::runtime_error(curl_easy_strerror(started));
}

// Whom no proxy is asked for: those that the environment names, and what runs on this machine.
const std::string& asksDirectly() {
  static const std::string hosts = [] {
    const std::string here = "localhost,127.0.0.1,::1";
    for (const char* name : {"no_proxy", "NO_PROXY"})
      if (const char* told = std::getenv(name); told && *told)
        return std::string_view(told) == "*" ? told : here + ',' + told;
    return here;
  }();
  return hosts;
}

}  // namespace

std::string HttpAnswer::header(std::string_view name) const {
  const std::string* value = find(headers, name);
  return value ? *value : "";
}

// --- The transfer ---

HttpCall::State::State(HttpRequest wanted) : request(std::move(wanted)) {
  // curl_easy_setopt is variadic and can't convert, so numbers have to arrive as the exact type it
  // reads, which for these options is `long`.
  auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
  set(CURLOPT_URL, request.url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, request.url.starts_with("https:") ? "https" : "http,https");
  set(CURLOPT_FOLLOWLOCATION, long(request.redirects));
  set(CURLOPT_MAXREDIRS, 10L);
  set(CURLOPT_NOPROXY, asksDirectly().c_str());
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_ERRORBUFFER, problem);
  set(CURLOPT_CONNECTTIMEOUT,
      long(request.silence ? std::min(request.silence, connectPatience) : connectPatience));
  set(CURLOPT_LOW_SPEED_LIMIT, 1L);
  set(CURLOPT_LOW_SPEED_TIME, long(request.silence));
  setMethod();
  setHeaders();

  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_WRITEFUNCTION, &onBody);
  set(CURLOPT_HEADERDATA, this);
  set(CURLOPT_HEADERFUNCTION, &onHeader);
  set(CURLOPT_NOPROGRESS, 0L);
  set(CURLOPT_XFERINFODATA, this);
  set(CURLOPT_XFERINFOFUNCTION, &onProgress);
}

HttpCall::State::~State() {
  // The handle still refers to the header list and goes first. It must have left the multi handle
  // by now, which transfer() and end() see to before they let go of the state.
  curl_easy_cleanup(easy);
  curl_slist_free_all(headers);
}

void HttpCall::State::setMethod() {
  if (!request.body.empty() || request.method == "POST") {
    // With its size given, a body that contains zero bytes is sent whole, and an empty POST has
    // length 0.
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.c_str());
  }
  // HEAD needs an option of its own, or libcurl would wait for a body that never comes. For the
  // others only the word in the request line changes, so a PUT with a body is sent the way a POST
  // is.
  if (request.method == "HEAD")
    curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
  else if (request.method != "POST")
    curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
}

void HttpCall::State::setHeaders() {
  auto add = [this](const std::string& line) { headers = curl_slist_append(headers, line.c_str()); };
  for (const auto& [name, value] : request.headers) {
    // A line break would begin another header. The error set here makes begin() and sendNow()
    // return before anything is sent.
    if ((name + value).find_first_of("\r\n") != std::string::npos)
      answer.error = "a header has several lines";
    // libcurl sends "Name;" as a header with an empty value, whereas "Name:" removes the header,
    // which the loop below makes use of.
    add(value.empty() ? name + ";" : name + ": " + value);
  }
  // Nothing is sent that the caller doesn't know of.
  for (const char* own : {"Expect", "Content-Type"})
    if (!find(request.headers, own)) add(std::string(own) + ":");
  curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
}

// The unnamed size is always 1 in libcurl, so `size` is the number of bytes.
size_t HttpCall::State::onBody(char* bytes, size_t, size_t size, State* self) {
  try {
    self->take({bytes, size});
    return size;
  } catch (const std::exception& failure) {
    // An exception mustn't pass through libcurl's C code, so its text is kept here and the return
    // value ends the transfer.
    self->answer.error = failure.what();
    return CURL_WRITEFUNC_ERROR;
  }
}

size_t HttpCall::State::onHeader(char* bytes, size_t, size_t size, State* self) {
  self->takeHeader({bytes, size});
  return size;
}

int HttpCall::State::onProgress(State* self, curl_off_t total, curl_off_t, curl_off_t, curl_off_t sent) {
  // Stays 0 while the length of the answer isn't known.
  self->total = total;
  self->sent = sent;
  return 0;
}

void HttpCall::State::take(std::string_view piece) {
  received += int64_t(piece.size());
  // Counting the announced total as well stops a large answer early: with a limit of 100 and a
  // total of 500 the first piece of 10 bytes already fails.
  if (std::max(received, total) > request.limit)
    throw std::length_error(str("the answer is larger than ", request.limit, " bytes"));
  // With a receiver the pieces go there alone and the answer's body stays empty.
  if (request.receive)
    request.receive(answer, piece);
  else
    answer.body += piece;
}

void HttpCall::State::takeHeader(std::string_view line) {
  if (line.starts_with("HTTP/")) {  // after a redirect only the last answer counts
    answer.headers.clear();
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    answer.status = int(status);
  }
  // Splits at the first colon only, so "A: b:c" gives "A" and "b:c". The status line and the blank
  // line at the end usually have none and are left out.
  const size_t colon = line.find(':');
  if (colon == line.npos) return;
  answer.headers.emplace_back(Utf::trimmed(line.substr(0, colon)), Utf::trimmed(line.substr(colon + 1)));
}

void HttpCall::State::finish(CURLcode code) {
  over = true;
  // A text that is already there, such as that of an exceeded limit, says more than libcurl's
  // general write error and is kept.
  if (code != CURLE_OK && answer.error.empty()) answer.error = *problem ? problem : curl_easy_strerror(code);
}

HttpAnswer Http::sendNow(HttpRequest request) {
  startLibrary();
  HttpCall::State call(std::move(request));
  if (!call.answer.error.empty()) return call.answer;
  // From seconds to milliseconds: 1.5 becomes 1500. For libcurl 0 means no limit.
  curl_easy_setopt(call.easy, CURLOPT_TIMEOUT_MS, long(call.request.timeout * 1000));
  call.finish(curl_easy_perform(call.easy));
  return std::move(call.answer);
}

// --- Requests that go on with the frames ---

namespace {

using Call = std::shared_ptr<HttpCall::State>;

// Never destroyed: requests may go on until the very end.
struct Running {
  // The comma makes sure that the library is started before its first multi handle.
  CURLM* multi = (startLibrary(), curl_multi_init());
  std::vector<Call> calls;
};
Running& running() {
  static Running& only = *new Running;
  return only;
}

// Takes the call by value, so the state outlives its removal from the list. A call that is over
// already keeps its first outcome.
void end(Call call, const std::string& why) {
  if (call->over) return;
  curl_multi_remove_handle(running().multi, call->easy);
  call->answer.error = why;
  call->over = true;
  std::erase(running().calls, call);
}

void transfer() {
  auto& [multi, calls] = running();
  int left = 0;
  curl_multi_perform(multi, &left);
  while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    // The message is no longer valid once its handle has been removed, so the code is read before
    // that.
    const CURLcode code = message->data.result;
    // Always finds one, since begin() and end() keep the list and the multi handle in step.
    const auto found = std::find_if(calls.begin(), calls.end(),
                                    [&](const Call& call) { return call->easy == message->easy_handle; });
    curl_multi_remove_handle(multi, message->easy_handle);
    (*found)->finish(code);
    calls.erase(found);
  }
  // Goes over a copy, because end() erases from the list. Finished transfers were taken out above,
  // so an answer that is complete by now wins over a deadline that has just passed.
  for (const Call& call : std::vector(calls)) {
    if (call->owner && !*call->owner) end(call, "cancelled");
    if (call->request.timeout > 0 && Clock::seconds() - call->began >= call->request.timeout)
      end(call, str("no answer within ", call->request.timeout, " seconds"));
  }
}

void waitForTraffic(std::chrono::milliseconds atMost) {
  // Returns early when there is traffic; without any it waits the whole time.
  curl_multi_poll(running().multi, nullptr, 0, int(atMost.count()), nullptr);
}

// Where tests drive the clock a frame takes no time, so it waits here for the answers, however busy the
// machine is; but not for those that are held back until the clock goes on.
void waitForTests() {
  auto hopeful = [](const Call& call) {
    long port = 0;
    curl_easy_getinfo(call->easy, CURLINFO_LOCAL_PORT, &port);
    // Gives up on a call after ten real seconds without progress. They add up over all waits and
    // aren't reset when bytes arrive.
    return call->silence < 10 && !Clock::holds(int(port));
  };
  while (std::ranges::any_of(running().calls, hopeful)) {
    const auto before = std::chrono::steady_clock::now();
    // Holds the calls themselves, so those that transfer() finishes can still be compared below.
    std::vector<std::pair<Call, int64_t>> known;
    for (const Call& call : running().calls) known.emplace_back(call, call->received);
    waitForTraffic(std::chrono::milliseconds(10));
    transfer();
    const std::chrono::duration<double> waited = std::chrono::steady_clock::now() - before;
    for (const auto& [call, received] : known)
      if (call->received == received) call->silence += waited.count();
  }
}

void step() {
  if (running().calls.empty()) return;
  transfer();
  if (Clock::driven()) waitForTests();
}

// Exists only so that the step is registered during static initialisation.
const bool stepping = Loop::at(Phase::Begin, &step);

Call begin(HttpRequest request, std::optional<Ref<Component>> owner) {
  startLibrary();
  auto call = std::make_shared<HttpCall::State>(std::move(request));
  call->owner = owner;
  // A request that was refused while being set up is over at once and never reaches the multi
  // handle.
  call->over = !call->answer.error.empty();
  if (call->over) return call;
  running().calls.push_back(call);
  // Nothing is sent yet; the next transfer() starts it.
  curl_multi_add_handle(running().multi, call->easy);
  return call;
}

}  // namespace

HttpCall Http::send(HttpRequest request) {
  return HttpCall(begin(std::move(request), {}));
}

HttpCall Http::send(HttpRequest request, Component& owner) {
  return HttpCall(begin(std::move(request), Ref<Component>(owner)));
}

// Moves on all running requests, not just the one somebody waits for, and so may end others as
// well.
void Http::wait() {
  waitForTraffic(std::chrono::milliseconds(20));
  transfer();
}

HttpCall Http::fetch(const std::string& url, Component& owner) {
  HttpRequest request(url);
  // At most 60 seconds in all, and 10 without a byte.
  request.timeout = 60;
  request.silence = 10;
  request.redirects = true;
  return send(std::move(request), owner);
}

bool HttpCall::over() const {
  // Without a request there is nothing to wait for, so wait() returns at once.
  return !state || state->over;
}

const HttpAnswer& HttpCall::result() const {
  // Static, so that the reference stays valid.
  static const HttpAnswer none{.error = "there was no request"};
  return state ? state->answer : none;
}

int64_t HttpCall::sent() const {
  return state ? state->sent : 0;
}

int64_t HttpCall::received() const {
  return state ? state->received : 0;
}

float HttpCall::progress() const {
  if (!state) return 0;
  // A failed request falls back to 0, however much had arrived.
  if (state->over) return state->answer.error.empty() ? 1 : 0;
  // 50 of 200 bytes give 0.25; an unknown total gives 0 until the request is over.
  return state->total > 0 ? float(double(state->received) / double(state->total)) : 0;
}

void HttpCall::cancel() {
  // Does nothing once the request is over, so a complete answer isn't lost.
  if (state) end(state, "cancelled");
}

// Blocks the caller, yet keeps applying time limits and lost owners through transfer(), so these
// can end the wait too.
void HttpCall::wait() {
  while (!over()) Http::wait();
}
