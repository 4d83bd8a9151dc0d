#include "net/event.h"

#include <unordered_map>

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

std::unique_ptr<MessageEvent> eventOf(const Value& reply) {
  static const auto byReply = [] {
    std::unordered_map<std::string, MakeEvent> made;
    for (const MakeEvent make : eventKinds()) made[make()->MsgType().name()] = make;
    return made;
  }();
  auto message = messageOf(reply);
  if (!message) throw std::invalid_argument("an event is a reply of the server");
  const auto found = byReply.find(message->GetDescriptor()->name());
  if (found == byReply.end())
    throw std::invalid_argument("the server never sends " + message->GetDescriptor()->name());
  auto event = found->second();
  event->carry(std::move(message));
  return event;
}

}  // namespace Message
