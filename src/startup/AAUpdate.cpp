/*
 * Checks the client's version and then renews its content, in steps that the caller strings
 * together. CheckUpdate posts the version, and readVersion leaves the content and package
 * addresses in AAConfig. The hook that created() installs redirects catalogue locations to that
 * content address, so the version check belongs before toCheckHotUpdate. That step refreshes the
 * catalogue, keeps the named keys in _updateKeys and reports sizes; StartDownload then fetches
 * those keys.
 */
#include "startup/AAUpdate.h"

#include <nlohmann/json.hpp>

#include "core/OrlDebug.h"
#include "engine/assets.h"
#include "engine/catalogue.h"
#include "engine/scene.h"
#include "engine/time.h"
#include "startup/AAConfig.h"
#include "startup/serviceReply.h"

MEMBERS(AAUpdate, Component)

Ref<AAUpdate> AAUpdate::instance;

// Builds its object on first use. The return relies on created() having set instance by the time
// add() is back.
AAUpdate& AAUpdate::main() {
  if (!instance) Scene::keptRoot().addChild("AAUpdater").add<AAUpdate>();
  return *instance;
}

void AAUpdate::created() {
  instance = this;
  Catalogue::setRemote(AAConfig::baseUpdateServer);
  Catalogue::onLocate(&InternalIdTransformFunc);
}

// The content may lie elsewhere than its catalogue says.
std::string AAUpdate::InternalIdTransformFunc(const std::string& location) {
  const std::string &from = AAConfig::baseUpdateServer, &to = AAConfig::updateServer;
  const bool blank = to.find_first_not_of(" \t\r\n") == to.npos;
  // A location that already contains the new address is left alone. Otherwise, with "base/" moving
  // to "base/v2/", a second pass would turn "base/v2/x" into "base/v2/v2/x".
  if (blank || from.empty() || location.find(to) != location.npos) return location;
  std::string moved = location;
  // The search goes on behind the inserted text. If it began at the same place, a target that
  // contains the old address would be found and replaced without end.
  for (size_t at = 0; (at = moved.find(from, at)) != moved.npos; at += to.size())
    moved.replace(at, from.size(), to);
  return moved;
}

// --- The client's own version ---

namespace {

// What the version service asks for; it also says where the content lies.
OPERATETYPE readVersion(const std::string& reply) {
  const ServiceReply data = ServiceReply(reply).part("data");
  const int64_t packVersion = data.number("packVersion");
  AAConfig::updateServer = data.text("hotUrl");
  if (!AAConfig::updateServer.ends_with('/')) AAConfig::updateServer += '/';
  // An equal version counts as current: 120 against 120 needs nothing, 120 against 121 needs the
  // package. On the early return packServer and packHash keep their former values, while
  // updateServer is already set.
  if (AAConfig::versionCode >= packVersion) return OPERATETYPE::NONE_UPDATE;
  const bool mayPlay = data.truth("gameCanEnter");
  AAConfig::packServer = data.text("packUrl");
  // Cleared when the reply has no hash, so that one from an earlier reply isn't held against this
  // package.
  AAConfig::packHash = data.has("packHash") ? data.text("packHash") : "";
  return mayPlay ? OPERATETYPE::FULL_PACKAGE : OPERATETYPE::FULL_PACKAGE_FORCE;
}

}  // namespace

void AAUpdate::CheckUpdate(int versionCode, std::string channel, std::string appId, Result callback) {
  constexpr double patience = 20;  // seconds, pauses of the application included
  _updateKeys.clear();
  const nlohmann::ordered_json body{{"versionCode", versionCode}, {"channel", channel}, {"appId", appId}};
  PostRequest(AAConfig::updateRouteServer, body.dump(), {},
              [callback, latest = Clock::seconds() + patience](const std::string* reply) {
                // Time is judged first, the content after it. A reply after 25 seconds that asks
                // for nothing ends as CONNECT_ERROR, but one that asks for a new package is turned
                // back to SUCCESS below.
                CODETYPE code = Clock::seconds() < latest ? CODETYPE::SUCCESS : CODETYPE::CONNECT_ERROR;
                OPERATETYPE operate = OPERATETYPE::NONE_UPDATE;
                try {
                  // A missing reply takes the same way as an unreadable one: UNKNOWN with
                  // NONE_UPDATE, and the callback still runs.
                  if (!reply) throw std::runtime_error("the version service doesn't answer");
                  operate = readVersion(*reply);
                  if (operate != OPERATETYPE::NONE_UPDATE) code = CODETYPE::SUCCESS;
                } catch (const std::exception& problem) {
                  OrlDebug::LogException(problem);
                  code = CODETYPE::UNKNOWN;
                }
                callback(int(code), int(operate));
              });
}

// The callback gets null on failure, otherwise a pointer into the answer held by this coroutine.
// It must copy what it needs beyond its own run.
Routine AAUpdate::PostRequest(std::string url, std::string postData, HttpHeaders header,
                              std::function<void(const std::string*)> callback) {
  HttpRequest request(url, "POST", std::move(header), postData.empty() ? "{}" : postData);
  request.headers.push_back({"Content-Type", "application/json;charset=utf-8"});
  request.timeout = 10;
  const HttpCall call = Http::send(std::move(request), *this);
  co_await call;
  const HttpAnswer& answer = call.result();
  if (answer.ok()) {
    callback(&answer.body);
  } else {
    OrlDebug::LogError(str(answer.error.empty() ? str("status ", answer.status) : answer.error, "->", url));
    callback(nullptr);
  }
}

// --- The content ---

Routine AAUpdate::toCheckHotUpdate(Sizes callback, Failure onError) {
  std::error_code problem;  // without the catalogue of the last run the newest one is fetched in any case
  if (std::filesystem::remove_all(Catalogue::cacheFolder(), problem) > 0)
    OrlDebug::Log("清理文件列表缓存，获取最新列表文件...");
  if (problem) OrlDebug::LogError(problem.message());

  // Holding onError by reference works across the waits below, because parameters live in the
  // coroutine's frame until it ends.
  auto failed = [&onError](const char* what, const Catalogue::Task& task) {
    OrlDebug::LogError(what + task.failure());
    if (onError) onError(int(task.status()), std::string(enumName(task.status())));
  };
  const Catalogue::Task check = Catalogue::checkForUpdates();
  co_await check;
  if (check.status() != TaskStatus::Succeeded) co_return failed("版本检测失败:", check);
  // Sizes of 0 and 0 tell the caller that there is nothing to download.
  if (check.result().empty()) co_return callback(0, 0);

  const Catalogue::Task update = Catalogue::update();
  co_await update;
  if (update.status() != TaskStatus::Succeeded) co_return failed("版本更新失败:", update);
  _updateKeys = update.result();

  const int64_t total = Catalogue::downloadSize(_updateKeys);
  OrlDebug::Log(str("热更资源总大小:", total));
  if (total < 1) {
    OrlDebug::Log("没有检测到更新 - 无需下载");
    co_return callback(0, 0);
  }
  // Measured after the update, so it goes by the new catalogue as the total does. It's asked for
  // by label, not taken out of _updateKeys.
  const int64_t base = Catalogue::downloadSize({AAConfig::BaseLabel.begin(), AAConfig::BaseLabel.end()});
  OrlDebug::Log(str("基础热更资源大小:", base));
  callback(total, base);
}

void AAUpdate::StartDownload(Progress progress, std::function<void()> onComplete, Failure onError,
                             bool autoRetry) {
  // Download gets its own copy of the keys, so a later CheckUpdate can clear _updateKeys while it
  // runs.
  Download(_updateKeys, std::move(progress), std::move(onComplete), std::move(onError), autoRetry);
}

Routine AAUpdate::Download(std::vector<std::string> keys, Progress progress, std::function<void()> onComplete,
                           Failure onError, bool autoRetry) {
  const Catalogue::Task download = Catalogue::download(keys);
  while (!download.over()) {
    // Called without a test, so progress must be set; onComplete and onError may be empty.
    progress(download.progress(), download.received(), download.total());
    co_await nextFrame();
  }
  if (download.status() != TaskStatus::Succeeded) {
    OrlDebug::LogError("下载失败:" + download.failure());
    if (onError) onError(int(download.status()), std::string(enumName(download.status())));
    // Each failed attempt reports to onError first and then starts a new routine with the same
    // keys, so onError can run several times before onComplete does.
    if (autoRetry) Download(keys, progress, onComplete, onError, autoRetry);
    co_return;
  }
  for (const std::string& key : keys) Assets::release(key);  // what an earlier login has loaded is old now
  // The loop ends without telling the final state, so the full bar is reported here; onComplete
  // follows a second later.
  progress(1, download.total(), download.total());
  co_await seconds(1);
  if (onComplete) onComplete();
}
