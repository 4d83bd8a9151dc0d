#include "net/event.h"

#include "protocol/game/ActivityMsg.pb.h"
#include "protocol/game/Buff.pb.h"
#include "protocol/game/BuildingMsg.pb.h"
#include "protocol/game/Chat.pb.h"
#include "protocol/game/Exchange.pb.h"
#include "protocol/game/Farm.pb.h"
#include "protocol/game/Fishing.pb.h"
#include "protocol/game/Friend.pb.h"
#include "protocol/game/General.pb.h"
#include "protocol/game/Guide.pb.h"
#include "protocol/game/Info.pb.h"
#include "protocol/game/Item.pb.h"
#include "protocol/game/Mail.pb.h"
#include "protocol/game/Market.pb.h"
#include "protocol/game/Notice.pb.h"
#include "protocol/game/Pay.pb.h"
#include "protocol/game/Player.pb.h"
#include "protocol/game/Privilege.pb.h"
#include "protocol/game/RealShop.pb.h"
#include "protocol/game/RechargeGift.pb.h"
#include "protocol/game/SmallGame.pb.h"
#include "protocol/game/Task.pb.h"
#include "protocol/game/Vedio.pb.h"
#include "protocol/game/Weather.pb.h"
#include "protocol/game/Welfare.pb.h"
#include "protocol/game/heroMsg.pb.h"

namespace Message {

namespace {

template <class Event>
std::unique_ptr<MessageEvent> make() {
  return std::make_unique<Event>();
}

}  // namespace

const std::vector<MakeEvent>& eventKinds() {
  static const std::vector<MakeEvent> kinds{
#define EVENT(Reply) &make<Reply##Event>,
#include "net/events.inl"
#undef EVENT
  };
  return kinds;
}

}  // namespace Message
