#include "activity/SignManager.h"

#include "activity/ActiveTicket.h"
#include "activity/SignCell.h"
#include "activity/WelfareManager.h"
#include "badges/RedDotDataMgr.h"
#include "badges/RedDotSystem.h"
#include "core/ids.h"
#include "core/parse.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Welfare.pb.h"
#include "main/MainButtonUi.h"
#include "main/MainMenuManager.h"
#include "net/messageValue.h"
#include "ui/Help.h"
#include "ui/WindowManager.h"
#include "ui/fillCells.h"

MEMBERS(SignManager, Component, instance, initPass, SkipToActiveTicket, HelpShuoMing, content, ticketNode,
        PassBuy, PassOver, remainderNum, titleNum, UpdateSgin, UpdateInfo)

using State = WelfareManager::WELFARE_STATE;

Ref<SignManager> SignManager::instance;

void SignManager::UpdateSgin() {
  HOTFIX(this);
  WelfareManager::ask(WelfareManager::instance->accruedMonthBaseInfo);
}

void SignManager::UpdateInfo(const SginGroupListRes& reply) {
  HOTFIX(this, reply);
  sginBaseMessage = std::make_shared<SginGroupListRes>(reply);
  RedDotDataMgr::Main_Sign_Month_isRead = true;
  Ref<SignCell> lastMissed;
  fillCells(*content, reply.signbasereward(), [&](SceneObject& cell, const SignInfo& day) {
    cell.get<SignCell>()->InitSignCell(day);
    if (day.state() == State::canSign) RedDotDataMgr::Main_Sign_Month_isRead = false;
    if (day.state() == State::timeOver) lastMissed = cell.get<SignCell>();
  });
  if (lastMissed) lastMissed->InitLastTimer();
  Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainSign);

  remainderNum->setText(str(reply.repairsign().numall() - reply.repairsign().numuse()));
  titleNum->setText(reply.title().substr(0, reply.title().find("月")));
}

void SignManager::initPass() {
  HOTFIX(this);
  const Ref<MainMenuManager> menu = MainMenuManager::instance;
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  ticketNode->setActive(main && menu && menu->btnActiveTicket);
  PassBuy->setActive(false);
  PassOver->setActive(false);
  if (!ticketNode->active()) return;
  if (!ActiveTicket::instance) return main->InitActiveTicket();  // it calls again once it knows
  PassBuy->setActive(!ActiveTicket::vipStaticUnLock);
  PassOver->setActive(ActiveTicket::vipStaticUnLock);
}

void SignManager::SkipToActiveTicket() {
  HOTFIX(this);
  const Ref<MainButtonUi> main = MainButtonUi::_instance;
  if (!main) return;
  main->CloseWindow(WindowType::Welfare, nullptr);
  main->OpenActiveTicket();
}

void SignManager::HelpShuoMing() {
  HOTFIX(this);
  showHelp(Tarn::Ids::TipType::helpWelfareSign);
}
