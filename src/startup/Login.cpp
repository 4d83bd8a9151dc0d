#include "startup/Login.h"

#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/settings.h"

void Login::onLogin(std::string resp) {
  HOTFIX(this, resp);
  OrlDebug::LogWarning("nobody takes the channel's login yet");
}

void Login::onWXResp(std::string resp) {
  HOTFIX(this, resp);
  OrlDebug::LogWarning("nobody takes the WeChat login yet");
}

void Login::clearToken() {
  HOTFIX();
  for (const char* key : {"orlAccountId", "accountToken", "wxOpenId", "wxUnionId"}) Settings::remove(key);
}

void Login::showToNext() {
  HOTFIX(this);
  OrlDebug::LogWarning("there is no login window yet that could go back");
}

void Login::toGameScene() {
  HOTFIX(this);
  OrlDebug::LogWarning("there is no login window yet that could lead into the game");
}
