#pragma once

#include <atomic>
#include <memory>
#include <vector>

#include "engine/signal.h"
#include "net/msg.h"

class Class;
namespace Message {
class MessageEvent;
}

namespace Tarn {

// Who hears of a reply: an object and its method.
using onMessage = Delegate<MSG, const Message::MessageEvent&>;

// The way of the server's events to their listeners. They arrive on the socket's thread; a thread of this
// class looks for them every 100 ms and hands them to the main thread, where the listeners are called.
struct MsgManager {
  // False keeps back the events of forwardMsgList, in their order, until the town stands.
  inline static std::atomic<bool> KeyMsgOver = false;

  // Main thread only. The same listener is called once; all of an id are called in their order.
  static void AddListener(int msg, onMessage callback);
  static void RemoveListener(int msg, const onMessage& callback);
  template <class C>
    requires std::is_class_v<C>
  static void AddListener(int msg, C* object) {
    AddListener(msg, onMessage(object, &C::onDataRes));
  }
  template <class C>
    requires std::is_class_v<C>
  static void RemoveListener(int msg, C* object) {
    RemoveListener(msg, onMessage(object, &C::onDataRes));
  }
  // All that a feature wants to hear, {MSG::PortListRes, …}. Who has listened before moves to the end.
  template <size_t count>
  static void listen(const MSG::Id (&messages)[count], const onMessage& listener) {
    unlisten(messages, listener);
    for (const MSG::Id id : messages) AddListener(id, listener);
  }
  template <size_t count>
  static void unlisten(const MSG::Id (&messages)[count], const onMessage& listener) {
    for (const MSG::Id id : messages) RemoveListener(id, listener);
  }
  template <size_t count, class C>
    requires std::is_class_v<C>
  static void listen(const MSG::Id (&messages)[count], C* object) {
    listen(messages, onMessage(object, &C::onDataRes));
  }
  template <size_t count, class C>
    requires std::is_class_v<C>
  static void unlisten(const MSG::Id (&messages)[count], C* object) {
    unlisten(messages, onMessage(object, &C::onDataRes));
  }
  static void BroadcastMsg(int msgId, const Message::MessageEvent& eventData);

  // On the socket's thread, with the bytes that have come for it. A flood is more than the game can hold.
  static void AddMessage(std::shared_ptr<const Message::MessageEvent> eventData, size_t size);
  static bool flooded();
  static void RegisterForwardMsg(MSG msg);
  static void ClearForwardMsg();

  static void init();     // for a new connection
  static void dropAll();  // what is left of a connection that has ended
  static void release();  // ends the thread and drops all listeners
  static bool settled();  // nothing waits but what is kept back
  static void members(Class&);
};

}  // namespace Tarn
