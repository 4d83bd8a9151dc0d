#include "net/event.h"

#include <unordered_map>

#include "game/ActivityMsg.pb.h"
#include "game/Buff.pb.h"
#include "game/BuildingMsg.pb.h"
#include "game/Chat.pb.h"
#include "game/Exchange.pb.h"
#include "game/Farm.pb.h"
#include "game/Fishing.pb.h"
#include "game/Friend.pb.h"
#include "game/General.pb.h"
#include "game/Guide.pb.h"
#include "game/Info.pb.h"
#include "game/Item.pb.h"
#include "game/Mail.pb.h"
#include "game/Market.pb.h"
#include "game/Notice.pb.h"
#include "game/Pay.pb.h"
#include "game/Player.pb.h"
#include "game/Privilege.pb.h"
#include "game/RealShop.pb.h"
#include "game/RechargeGift.pb.h"
#include "game/SmallGame.pb.h"
#include "game/Task.pb.h"
#include "game/Vedio.pb.h"
#include "game/Weather.pb.h"
#include "game/Welfare.pb.h"
#include "game/heroMsg.pb.h"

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
#include "protocol/MsgEvents.inl"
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
