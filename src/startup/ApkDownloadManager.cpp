/*
 * Streams a client package to disk, checks it and hands it to the phone's installer. Both forms of
 * startDownLoad lead to downLoadFromServer, which writes into a ".part" file, tells the percentage
 * every frame, and renames and installs the file once it is complete and fits AAConfig::packHash.
 * That hash comes from the version check, which therefore has to run earlier. The form without a
 * callback draws on the bound panel.
 */
#include "startup/ApkDownloadManager.h"

#include <algorithm>
#include <fstream>

#include "core/OrlDebug.h"
#include "engine/bridge.h"
#include "engine/files.h"
#include "engine/hotfix.h"
#include "engine/http.h"
#include "engine/packIndex.h"
#include "startup/AAConfig.h"
#include "startup/servers.h"
#include "toast/ToastManager.h"

MEMBERS(ApkDownloadManager, Component, instance, loadnode, loadprogress, loadtipprogress, getInstance,
        installApk, started,
        (startDownLoad, void(std::string, std::function<void(float)>), void(std::string)))

Ref<ApkDownloadManager> ApkDownloadManager::instance;

Ref<ApkDownloadManager> ApkDownloadManager::getInstance() {
  HOTFIX_VALUE();
  return instance;
}

// Until this has run, getInstance() gives an empty reference.
void ApkDownloadManager::started() {
  HOTFIX(this);
  instance = this;
}

void ApkDownloadManager::startDownLoad(std::string url, std::function<void(float)> progress) {
  HOTFIX(this, url, progress);
  downLoadFromServer(std::move(url), std::move(progress));
}

void ApkDownloadManager::startDownLoad(std::string url) {
  HOTFIX(this, url);
  downLoadFromServer(std::move(url), mine([this](float percent) { showPercent(percent); }));
  loadnode->setActive(true);
  loadprogress->object().setSize({0, 8});
  loadtipprogress->setText("新客户端下载中:0%");
}

void ApkDownloadManager::showPercent(float percent) {
  // 50 percent of 1190 gives a bar of 595.
  loadprogress->object().setSize({length * percent / 100, 8});
  // Cuts off instead of rounding, so 100% doesn't show too early: 7.055 becomes 705 and then
  // "7.05%", where %02d keeps the zero.
  const int hundredths = int(percent * 100);
  char text[64];
  std::snprintf(text, sizeof text, "新客户端下载中:%d.%02d%%", hundredths / 100, hundredths % 100);
  loadtipprogress->setText(text);
}

namespace {

// The phone's installer knows by whom a package is, but not which one.
bool isExpected(const Path& package) {
  // Without a hash there is nothing to compare, and a complete download is accepted.
  return AAConfig::packHash.empty() || hashOfFile(package) == AAConfig::packHash;
}

}  // namespace

// The package grows under another name, so that the installer only ever sees a whole one.
Routine ApkDownloadManager::downLoadFromServer(std::string url, std::function<void(float)> progress) {
  OrlDebug::Log("==> check load url " + url);
  const Path package = dataFolder() / "apk" / "dwyn.apk", growing = package.string() + ".part";
  std::filesystem::create_directories(package.parent_path());
  // Shared between this routine and the receiving function, so the stream lives as long as either
  // needs it. Opening it empties what an aborted download has left.
  const auto file = std::make_shared<std::ofstream>(growing, std::ios::binary);

  HttpRequest request(Servers::checked(url));
  request.redirects = true;
  request.headers = {{"User-Agent",
                      "Mozilla/5.0 (Windows NT 10.0; WOW64) AppleWebKit/537.36 (KHTML, like Gecko) "
                      "Chrome/55.0.2883.87 Safari/537.36"}};
  // 4 GiB; the cast comes before the shift because the result doesn't fit into 32 bits.
  request.limit = int64_t(4) << 30;
  request.receive = [file](const HttpAnswer&, std::string_view piece) {
    if (!file->write(piece.data(), std::streamsize(piece.size())))
      throw std::runtime_error("the disk is full");
  };
  const HttpCall call = Http::send(std::move(request), *this);
  while (!call.over()) {
    if (progress) progress(call.progress() * 100);
    co_await nextFrame();
  }
  // Closing writes out what is still buffered. It has to come before the test of *file, which
  // would miss a failure at the very end, and before the hash is taken from the disk.
  file->close();

  // An answer that succeeds without any bytes counts as a failure.
  const bool whole = call.result().ok() && *file && call.received() > 0;
  if (!whole || !isExpected(growing)) {
    OrlDebug::LogWarning(str("Failed To Save Data to: ", package.string(), "\nError: ", call.result().error,
                             " status ", call.result().status));
    std::filesystem::remove(growing);
    loadnode->setActive(false);
    co_return ToastManager::tip("新客户端下载失败，请稍后重试");
  }
  if (progress) progress(100);
  std::filesystem::rename(growing, package);
  OrlDebug::Log("Saved Data to: " + package.string());
  OrlDebug::Log(str("======> check flag ", installApk(package) ? "True" : "False"));
}

bool ApkDownloadManager::installApk(std::string apkPath) {
  HOTFIX_VALUE(apkPath);
  return Phone::current().call("com.Orlith.Velmora.OrlAndroidFrame", "installApk", {apkPath}).truth();
}
