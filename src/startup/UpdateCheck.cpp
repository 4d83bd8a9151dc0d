#include "startup/UpdateCheck.h"

#include "core/CommonVariable.h"
#include "core/OrlDebug.h"
#include "core/OrlLogBackReport.h"
#include "core/utils.h"
#include "engine/assets.h"
#include "engine/device.h"
#include "startup/AAConfig.h"
#include "startup/AALoader.h"
#include "startup/AAUpdate.h"
#include "startup/FrameEntry.h"
#include "startup/XLuaManager.h"
#include "ui/ToastManager.h"

MEMBERS(UpdateCheck, Component, loadPanel, gameLogo, versionText, baseContent)

using Tarn::CommonVariable;

void UpdateCheck::started() {
  Init();
}

void UpdateCheck::Init() {
  versionText->setText("");
  gameLogo->completed.add({this, &UpdateCheck::logoPlayed});
  gameLogo->play("animation/born");
}

void UpdateCheck::logoPlayed(std::string) {
  gameLogo->completed.remove({this, &UpdateCheck::logoPlayed});
  gameLogo->play("animation/idle", true);
  OrlLogBackReport::SendEvent("GameLogoOver", "游戏Logo动画结束");
  CheckUpdate();
}

void UpdateCheck::retry(const std::string& what, Step step) {
  ToastManager::GetInstance()->showOwnMsgBox(MessageBox::BoxType::OK, "提示", what,
                                             mine([this, step] { (this->*step)(); }), nullptr, "重试");
}

// --- The client's version ---

void UpdateCheck::CheckUpdate() {
  loadPanel->Show();
  AALoader::Loader().init(mine([this] { checkVersion(); }),
                           mine([this] { retry("资源初始化失败，请重试", &UpdateCheck::CheckUpdate); }));
}

void UpdateCheck::checkVersion() {
  AAConfig::versionCode = CommonVariable::versionCode;
  AAConfig::versionName = CommonVariable::versionName;
  AAConfig::channel = CommonVariable::channel;
  OrlLogBackReport::SendEvent("StartCheckUpdate", "开始检测版本更新");
  AAUpdate::main().CheckUpdate(AAConfig::versionCode, AAConfig::channel, AAConfig::appId,
                               mine([this](int code, int operaCode) {
                                 if (CODETYPE(code) != CODETYPE::SUCCESS)
                                   return retry("版本检测失败，请检查网络后重试", &UpdateCheck::checkVersion);
                                 const auto operate = OPERATETYPE(operaCode);
                                 const bool required = operate == OPERATETYPE::FULL_PACKAGE_FORCE;
                                 if (required || operate == OPERATETYPE::FULL_PACKAGE)
                                   return offerPackage(required);
                                 CheckHotUpdate();
                               }));
}

void UpdateCheck::offerPackage(bool required) {
  ToastManager::GetInstance()->showOwnMsgBox(
      required ? MessageBox::BoxType::OK : MessageBox::BoxType::OK_OR_CANCEL, "更新提示",
      required ? "检测到有新的客户端版本需要更新，请更新后进行游戏" : "检测到有新的客户端版本，是否更新?",
      mine([this, required] {
        Device::openAddress(tolvanUrl);
        offerPackageAgain(required);
      }),
      mine([this] { CheckHotUpdate(); }), "更新");
}

// To the player who comes back from the download page with the old client.
Routine UpdateCheck::offerPackageAgain(bool required) {
  co_await realSeconds(1);  // until the page lies over the game
  co_await until(&Device::focused);
  offerPackage(required);
}

// --- The content ---

void UpdateCheck::CheckHotUpdate() {
  OrlLogBackReport::SendEvent("StartCheckHotUpdate", "开始检测热更新");
  AAUpdate::main().toCheckHotUpdate(mine([this](int64_t totalsize, int64_t basesize) {
                                      OrlDebug::Log(str("=======> ", totalsize, " ", basesize));
                                      if (totalsize > 0 || basesize > 0) return download();
                                      OrlDebug::Log("==============> on none update over");
                                      updateOver();
                                    }),
                                    mine([this](int, std::string) {
                                      retry("资源检测失败，请检查网络后重试", &UpdateCheck::CheckHotUpdate);
                                    }));
}

void UpdateCheck::download() {
  AAUpdate::main().StartDownload(
      mine([this](float rate, int64_t downsize, int64_t totalsize) {
        showProgress(rate, downsize, totalsize);
      }),
      mine([this] { updateOver(); }),
      mine([this](int, std::string) { retry("下载中断，请检查网络后继续", &UpdateCheck::download); }), false);
}

void UpdateCheck::showProgress(float rate, int64_t downsize, int64_t totalsize) {
  const int thousandths = int(rate * 1000);
  loadPanel->UpdateProgress(rate);
  loadPanel->UpdateTip(str(thousandths / 10, ".", thousandths % 10, "%(", utils::getSizeDes(downsize), "/",
                           utils::getSizeDes(totalsize), ")"));
}

void UpdateCheck::updateOver() {
  showProgress(1, 0, 0);
  OrlDebug::Log("==============> on update over");
  loadPanel->UpdateTip("加载完成");
  later(1, &UpdateCheck::OnUpdateComplete);
}

// --- Scripts, tables, login ---

void UpdateCheck::OnUpdateComplete() {
  loadPanel->Hide();
  versionText->setText("版本:" + CommonVariable::versionName);
  // Scripts come with the content, so only newer content can help where one is broken.
  XLuaManager::Manager().LuaEnvInit(mine([this] { loadTables(); }), mine([this] {
                                      retry("脚本加载失败，请重试", &UpdateCheck::CheckUpdate);
                                    }));
}

void UpdateCheck::loadTables() {
  FrameEntry::Entry().LoadData();
  LoadLoginPanel();
}

void UpdateCheck::LoadLoginPanel() {
  if (const SceneObject* login = Assets::prefab("Assets/Velmora/Res/Prefab/UI/Login/Login.prefab"))
    copy(*login, baseContent.get());
}
