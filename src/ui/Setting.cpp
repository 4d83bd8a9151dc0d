/*
 * Shows the player's name, level and id, and offers two ways out, each behind a question.
 * Confirming runs leave for the login screen or EventManager's exit for the game.
 */
#include "ui/Setting.h"

#include "core/CommonVariable.h"
#include "core/MusicManager.h"
#include "core/UserData.h"
#include "core/tables/general.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "net/NetManager.h"
#include "startup/EventManager.h"
#include "ui/ToastManager.h"

MEMBERS(Setting, PlainWindow, townName, level, idCode, updateUserInfo, onLogout, onQuit, StaticClear)

namespace {

constexpr int loginMusic = 104;  // row of the sound table

// Without a toast layer no question appears and the action doesn't run.
void ask(const std::string& question, MessageBox::Action confirmed) {
  if (const auto toasts = ToastManager::GetInstance())
    toasts->showMsgBox(MessageBox::OK_OR_CANCEL, "", question, std::move(confirmed), nullptr, "", false);
}

// The logout comes before the local state is reset. The music comes last and needs its row in the
// sound table; the rest happens without it.
void leave() {
  if (const auto net = Net::NetManager::getInstance()) net->logout(true);
  Tarn::CommonVariable::resetOver();
  ToastManager::clearBlankOff();
  Setting::StaticClear();
  if (const auto row = SoundEffectJsonData::getItemData(loginMusic))
    MusicManager::GetInstance().PlayBkMusic(row->f_effect);
}

}  // namespace

void Setting::updateUserInfo() {
  HOTFIX(this);
  townName->setText(Tarn::UserData::TownName());
  level->setText(str("等级:", Tarn::UserData::Level()));
  idCode->setText(str("身份码:", Tarn::UserData::UserId()));
}

void Setting::onLogout() {
  HOTFIX(this);
  ask("是否返回登录界面", &leave);
}

void Setting::onQuit() {
  HOTFIX(this);
  ask("是否退出游戏", &EventManager::callExit);
}
