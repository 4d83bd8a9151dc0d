/*
 * Lists a maker for each event in MsgEvents.inl and, for a reply that comes as a script value,
 * finds the maker by the message's type name and lets the new event carry the message.
 */
#include <unordered_map>

#include "engine/scripts.h"
#include "net/events.h"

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
    // Makes one event of each kind just to ask its name; this happens once, at the first call.
    for (const MakeEvent make : eventKinds()) made[make()->MsgType().name()] = make;
    return made;
  }();
  auto message = messageOf(reply);
  if (!message) throw WrongValue("a reply of the server", reply);
  const auto found = byReply.find(message->GetDescriptor()->name());
  if (found == byReply.end()) throw WrongValue("the server never sends " + message->GetDescriptor()->name());
  auto event = found->second();
  event->carry(std::move(message));
  return event;
}

}  // namespace Message
