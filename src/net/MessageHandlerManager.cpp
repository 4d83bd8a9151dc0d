/*
 * Turns a reply's id and bytes into an event and queues it with MsgManager. Standard exceptions on
 * the way are logged here and don't reach the caller.
 */
#include "net/MessageHandlerManager.h"

#include <stdexcept>
#include <unordered_map>

#include "engine/log.h"
#include "net/MsgManager.h"
#include "net/event.h"

namespace {

using Kinds = std::unordered_map<int, Message::MakeEvent>;

// Filled once, when the first frame arrives; never changed.
const Kinds& msgEventMap() {
  static const Kinds kinds = [] {
    Kinds all;
    // An event is made just to ask its id. emplace() keeps the first kind if two share one.
    for (const Message::MakeEvent make : Message::eventKinds()) all.emplace(make()->MsgType(), make);
    return all;
  }();
  return kinds;
}

}  // namespace

void Message::MessageHandlerManager::MessageArrived(int msgId, std::string_view datas) {
  try {
    const auto kind = msgEventMap().find(msgId);
    if (kind == msgEventMap().end()) throw std::out_of_range("no event has this id");
    std::shared_ptr<MessageEvent> event = kind->second();
    event->ParseFrom(datas);
    // The size goes along because MsgManager counts waiting bytes for flooded().
    Tarn::MsgManager::AddMessage(std::move(event), datas.size());
  } catch (const std::exception& problem) {
    Log::error("MessageArrived ex = ", problem.what(), " msg = ", MSG(msgId).name());
  }
}
