#include "core/OrlLogBackReport.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "core/JsonHelper.h"
#include "core/Loom.h"
#include "core/deviceInfo.h"
#include "engine/hotfix.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/time.h"

using nlohmann::ordered_json;

MEMBERS(OrlLogBackReport, void, Reporter, Init, SendEvent, release)

namespace {

constexpr size_t mostWaiting = 1000;
constexpr double patience = 10;  // seconds
constexpr const char* noToken = "non_token";

enum MsgType { LogReport, EventReport };

std::mutex lock;  // of everything below, but the last two
std::string appId, channel, versionCode, versionName, server, UserToken = noToken;
std::deque<ordered_json> loglist;
ordered_json device;  // as the main thread last saw it

std::jthread logThread;
Log::Subscription subscription;

// Under the lock.
ordered_json report(const char* what, ordered_json content, MsgType msgType) {
  ordered_json infos{{"channel", channel}, {"versionCode", versionCode}, {"versionName", versionName}};
  if (onMainThread()) device = deviceInfo();
  if (device.is_object()) infos.update(device);
  return {{"AppId", appId}, {"infos", std::move(infos)}, {what, std::move(content)}, {"msgType", msgType}};
}

void add(ordered_json made) {
  loglist.push_back(std::move(made));
  if (loglist.size() > mostWaiting) loglist.pop_front();
}

ordered_json next() {
  ordered_json taken = std::move(loglist.front());
  loglist.pop_front();
  return taken;
}

// All events at the front become one report, with the first one's words on the device.
ordered_json combinEvent(const ordered_json& first) {
  ordered_json events = ordered_json::array({first["event"]});
  while (!loglist.empty() && loglist.front()["msgType"] == EventReport) events.push_back(next()["event"]);
  return {{"AppId", first["AppId"]}, {"infos", first["infos"]}, {"events", events}, {"msgType", EventReport}};
}

// Goes on with the frames, and nobody waits for the answer. What comes of it isn't logged: a report on that
// would lead to the next one.
void post(const std::string& address, const std::string& token, const ordered_json& body) {
  HttpRequest request(address, "POST", {{"Content-Type", "application/json;charset=utf-8"}, {"Token", token}},
                      JsonHelper::ToJsonStr(body));
  request.timeout = patience;
  Loom::QueueOnMainThread([request = std::move(request)] { Http::send(request); });
}

void postToServer(std::stop_token stop) {
  using namespace std::chrono_literals;
  std::condition_variable_any pause;
  std::unique_lock hold(lock);
  while (!stop.stop_requested()) {
    if (!loglist.empty() && !server.empty()) {
      ordered_json body = next();
      const bool event = body["msgType"] == EventReport;
      if (event) body = combinEvent(body);
      const std::string address =
          server + (event ? "/log/outside/log/client/event" : "/log/outside/log/client");
      const std::string token = UserToken;
      hold.unlock();
      post(address, token, body);
      hold.lock();
    }
    pause.wait_for(hold, stop, Clock::driven() ? 1ms : 100ms, [] { return false; });
  }
}

}  // namespace

OrlLogBackReport* OrlLogBackReport::Reporter() {
  HOTFIX_VALUE();
  static OrlLogBackReport only;
  return &only;
}

void OrlLogBackReport::Init(const std::string& AppId, const std::string& Channel,
                            const std::string& VersionCode, const std::string& VersionName) {
  HOTFIX(AppId, Channel, VersionCode, VersionName);
  logThread = {};
  if (!subscription) subscription = Log::subscribe(Log::On::WritingThread, &onReceiveLogMessage);
  std::lock_guard hold(lock);
  UserToken = noToken;
  appId = AppId;
  channel = Channel;
  versionCode = VersionCode;
  versionName = VersionName;
  logThread = std::jthread(&postToServer);
}

void OrlLogBackReport::setServer(const std::string& address) {
  std::lock_guard hold(lock);
  server = address;
}

void OrlLogBackReport::setUserToken(const std::string& token) {
  std::lock_guard hold(lock);
  UserToken = token.empty() ? noToken : token;
}

void OrlLogBackReport::SendEvent(const std::string& eventId, const std::string& eventName, int type,
                                 const nlohmann::json& param) {
  HOTFIX(eventId, eventName, type, param);
  std::lock_guard hold(lock);
  add(report(
      "event",
      {{"eventId", eventId}, {"eventName", eventName}, {"eventType", type}, {"params", ordered_json(param)}},
      EventReport));
}

void OrlLogBackReport::onReceiveLogMessage(const LogEntry& entry) {
  if (entry.type != LogType::Error && entry.type != LogType::Exception) return;
  std::lock_guard hold(lock);
  add(report("logs",
             {{"msg", entry.text}, {"trace", entry.stack}, {"type", std::string(enumName(entry.type))}},
             LogReport));
}

void OrlLogBackReport::release() {
  HOTFIX();
  subscription = nullptr;
  logThread = {};
}
