// The times that run out on buttons of the main screen.
#include "main/MainMenuManager.h"

#include "activity/ActiveTicket.h"
#include "badges/RedDotDataMgr.h"
#include "core/timeText.h"
#include "engine/hotfix.h"
#include "engine/text.h"
#include "game/Privilege.pb.h"
#include "net/NetManager.h"
#include "shop/PrivilegeManager.h"
#include "social/StealManager.h"

// A time stands on a pill below its button.
static void tell(Text& place, const std::string& time) {
  place.setText(time);
  place.object().parent()->setActive(!time.empty());
}

std::string MainMenuManager::timeLeft(int64_t seconds, bool withDays) {
  return largestPart(seconds, withDays ? TimeUnits{} : TimeUnits{.days = nullptr});
}

void MainMenuManager::showStealTime() {
  if (RedDotDataMgr::Main_Steal_isRead || runTime == 0) return tell(*RemainingTime, "");
  const int64_t now = Net::Connection::now();
  if (now >= runTime) {
    RedDotDataMgr::Main_Steal_isRead = true;
    Pim::RedDotSystem::UpdateRedDotState(Pim::RedDotDefine::MainSteal);
    return StealManager::RequestFarmRandom();
  }
  if (now >= nextStealTime && StealOver && StealManager::instance) StealManager::instance->TrySteal();
  tell(*RemainingTime, timeLeft(runTime - now, false));
}

void MainMenuManager::showPrivilegeTime() {
  constexpr int shown = 1;  // the card whose offer the button tells of
  const Ref<PrivilegeManager> cards = PrivilegeManager::instance;
  if (!cards || cards->CurryCanBuyInfos.empty()) return;
  auto& offers = cards->CurryCanBuyInfos;
  const int64_t now = Net::Connection::now();
  if (const auto offer = offers.get(shown))
    if (const int64_t left = (*offer)->endtime() / 1000 - now; left > 0)
      tell(*PrivilegeTime, timeLeft(left, true));
  const auto over = [now](const auto& offer) { return offer.second->endtime() < now * 1000; };
  if (std::none_of(offers.begin(), offers.end(), over)) return;
  offers.clear();
  cards->RequestPrivilegesInfoReq();
}

std::string MainMenuManager::UpdateActiveTicketTime() {
  HOTFIX_VALUE(this);
  const int64_t left = ActiveTicket::updateActivityTime();
  btnActiveTicket->setActive(left >= 0);
  tell(*activeTicketTime, left < 0 ? "活动已结束" : timeLeft(left, true));
  return activeTicketTime->text();
}
