/*
 * Takes the player from the logo animation to the login window in a chain of callbacks. The
 * client's version comes first, then the content and its download, then scripts, tables and the
 * login prefab. Each step names its successor with then() and, where it can fail, its way back
 * with orRetry(). Failures in scripts, tables or the prefab lead back to CheckUpdate(), so content
 * is checked anew; the earlier steps repeat only themselves.
 */
#include "startup/UpdateCheck.h"

#include "core/CommonVariable.h"
#include "core/DataManager.h"
#include "core/OrlDebug.h"
#include "core/OrlLogBackReport.h"
#include "core/utils.h"
#include "engine/device.h"
#include "engine/files.h"
#include "startup/AAConfig.h"
#include "startup/AALoader.h"
#include "startup/AAUpdate.h"
#include "startup/FrameEntry.h"
#include "startup/XLuaManager.h"
#include "toast/ToastManager.h"

MEMBERS(UpdateCheck, Component, loadPanel, gameLogo, versionText, baseContent)

using Tarn::CommonVariable;

namespace {

constexpr const char* loginPath = "Assets/Velmora/Res/Prefab/UI/Login/Login.prefab";

}  // namespace

void UpdateCheck::started() {
  Init();
}

void UpdateCheck::Init() {
  versionText->setText("");
  gameLogo->completed.add({this, &UpdateCheck::logoPlayed});
  gameLogo->play("animation/born");
}

void UpdateCheck::logoPlayed(std::string) {
  // Init() subscribed for the opening animation alone. Staying subscribed would let a later
  // completion start the update check a second time.
  gameLogo->completed.remove({this, &UpdateCheck::logoPlayed});
  gameLogo->play("animation/idle", true);
  OrlLogBackReport::SendEvent("GameLogoOver", "游戏Logo动画结束");
  CheckUpdate();
}

// A full disk takes no downloads either, whatever the network does.
void UpdateCheck::retry(Step step, const char* what) {
  // Replaces the message of the failed step, since trying again can't help before space is freed.
  // The step that is repeated stays the same.
  if (diskIsFull()) what = "设备的存储空间不足，请清理后重试";
  ToastManager::GetInstance()->showOwnMsgBox(MessageBox::OK, "提示", what, then(step), nullptr, "重试");
}

// --- The client's version ---

void UpdateCheck::CheckUpdate() {
  loadPanel->Show();
  AALoader::Loader().init(then(&UpdateCheck::checkVersion),
                          orRetry(&UpdateCheck::CheckUpdate, "资源初始化失败，请重试"));
}

void UpdateCheck::checkVersion() {
  AAConfig::versionCode = CommonVariable::versionCode;
  AAConfig::versionName = CommonVariable::versionName;
  AAConfig::channel = CommonVariable::channel;
  OrlLogBackReport::SendEvent("StartCheckUpdate", "开始检测版本更新");
  AAUpdate::main().CheckUpdate(AAConfig::versionCode, AAConfig::channel, AAConfig::appId,
                               mine([this](int code, int operaCode) { versionChecked(code, operaCode); }));
}

void UpdateCheck::versionChecked(int code, int operaCode) {
  // A failed check repeats only checkVersion(); the loader's init() has already succeeded by then.
  if (CODETYPE(code) != CODETYPE::SUCCESS)
    return retry(&UpdateCheck::checkVersion, "版本检测失败，请检查网络后重试");
  const auto operate = OPERATETYPE(operaCode);
  // Only the two full-package answers stop here. Any other operation goes on to the content check.
  if (operate == OPERATETYPE::FULL_PACKAGE) return offerPackage(false);
  if (operate == OPERATETYPE::FULL_PACKAGE_FORCE) return offerPackage(true);
  CheckHotUpdate();
}

void UpdateCheck::offerPackage(bool required) {
  const auto openPage = mine([this, required] {
    // Opening the page doesn't end the matter: the offer is made again on return, so a required
    // update can't be passed by visiting the page.
    Device::openAddress(tolvanUrl);
    offerPackageAgain(required);
  });
  const auto toasts = ToastManager::GetInstance();
  if (required)
    toasts->showOwnMsgBox(MessageBox::OK, "更新提示", "检测到有新的客户端版本需要更新，请更新后进行游戏",
                          openPage, nullptr, "更新");
  else
    toasts->showOwnMsgBox(MessageBox::OK_OR_CANCEL, "更新提示", "检测到有新的客户端版本，是否更新?", openPage,
                          then(&UpdateCheck::CheckHotUpdate), "更新");
}

// To the player who comes back from the download page with the old client.
Routine UpdateCheck::offerPackageAgain(bool required) {
  co_await seconds(1);  // until the page lies over the game
  // Focus alone would not do without the second's wait above, as the game may still have it just
  // after the page was requested.
  co_await until(&Device::focused);
  offerPackage(required);
}

// --- The content ---

void UpdateCheck::CheckHotUpdate() {
  OrlLogBackReport::SendEvent("StartCheckHotUpdate", "开始检测热更新");
  AAUpdate::main().toCheckHotUpdate(
      mine([this](int64_t totalsize, int64_t basesize) { contentChecked(totalsize, basesize); }),
      orRetry(&UpdateCheck::CheckHotUpdate, "资源检测失败，请检查网络后重试"));
}

void UpdateCheck::contentChecked(int64_t totalsize, int64_t basesize) {
  OrlDebug::Log(str("=======> ", totalsize, " ", basesize));
  // Either size above zero is enough to start the download; only when both are zero or less does
  // the chain go straight to updateOver().
  if (totalsize > 0 || basesize > 0) return download();
  OrlDebug::Log("==============> on none update over");
  updateOver();
}

void UpdateCheck::download() {
  auto progress = mine(
      [this](float rate, int64_t downsize, int64_t totalsize) { showProgress(rate, downsize, totalsize); });
  AAUpdate::main().StartDownload(progress, then(&UpdateCheck::updateOver),
                                 orRetry(&UpdateCheck::download, "下载中断，请检查网络后继续"), false);
}

void UpdateCheck::showProgress(float rate, int64_t downsize, int64_t totalsize) {
  // Cut to whole thousandths, not rounded: a rate of 0.4567 gives 456 and is shown as 45.6%.
  const int thousandths = int(rate * 1000);
  loadPanel->UpdateProgress(rate);
  loadPanel->UpdateTip(str(thousandths / 10, ".", thousandths % 10, "%(", utils::getSizeDes(downsize), "/",
                           utils::getSizeDes(totalsize), ")"));
}

void UpdateCheck::updateOver() {
  // Fills the bar even when nothing had to be downloaded. The text it writes is replaced two lines
  // further on.
  showProgress(1, 0, 0);
  OrlDebug::Log("==============> on update over");
  loadPanel->UpdateTip("加载完成");
  // The result is not kept. LoadLoginPanel() asks for the same path again after scripts and
  // tables.
  Assets::loadLater<SceneObject>(loginPath);  // is there when it is wanted
  later(1, &UpdateCheck::OnUpdateComplete);
}

// --- Scripts, tables, login ---

void UpdateCheck::OnUpdateComplete() {
  loadPanel->Hide();
  versionText->setText("版本:" + CommonVariable::versionName);
  // Scripts come with the content, so only newer content can help where one is broken.
  XLuaManager::Manager().LuaEnvInit(then(&UpdateCheck::loadTables),
                                    orRetry(&UpdateCheck::CheckUpdate, "脚本加载失败，请重试"));
}

void UpdateCheck::loadTables() {
  FrameEntry& services = FrameEntry::Entry();
  DataManager::failed.clear();  // of an earlier login
  // Subscribed before LoadData(), so that a failure during that call is heard as well.
  DataManager::failed.add({this, &UpdateCheck::tablesFailed});
  services.LoadData();
  LoadLoginPanel();
}

// Without them there would be a town without texts and prices.
void UpdateCheck::tablesFailed() {
  // The login window may already stand here, because loadTables() puts it up without waiting for
  // the tables. It is removed so that nobody logs in behind the message.
  baseContent->destroyChildren();
  showOwn(true);
  retry(&UpdateCheck::CheckUpdate, "游戏数据加载失败，请重试");
}

void UpdateCheck::LoadLoginPanel() {
  const auto login = AALoader::Loader().LoadAsset<SceneObject>(loginPath);
  if (!login) return retry(&UpdateCheck::CheckUpdate, "登录界面加载失败，请重试");
  copy(*login, baseContent.get());
  // Hidden only after the copy is in place; on a failed load the logo and version stay visible
  // behind the message.
  showOwn(false);
}

// The logo and the version, which the login window has, too.
void UpdateCheck::showOwn(bool shown) {
  for (SceneObject* own : {&gameLogo->object(), &versionText->object()}) own->setActive(shown);
}
