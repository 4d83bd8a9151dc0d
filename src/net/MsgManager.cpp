/*
 * Carries events from the thread on which they arrive to listeners on the main thread.
 * AddMessage() files them in eventList, the thread started by init() collects them in pass(), and
 * deliver() broadcasts them. The connection number lets deliver() skip batches from before a
 * dropAll().
 */
#include "net/MsgManager.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "core/Loom.h"
#include "core/OrlDebug.h"
#include "engine/hotfix.h"
#include "engine/time.h"
#include "net/answered.h"
#include "net/awaited.h"
#include "net/event.h"

MEMBERS(Tarn::MsgManager, void, KeyMsgOver, (AddListener, void(int, onMessage)),
        (RemoveListener, void(int, const onMessage&)), BroadcastMsg, RegisterForwardMsg, ClearForwardMsg,
        init, release)

namespace {

constexpr size_t mostWaiting = 32 << 20;  // bytes; far more than any town has
// Makes empty events count too: 524,288 of them reach the limit of 33,554,432 bytes, and one more
// is a flood.
constexpr size_t ownSize = 64;            // of an event without content

struct Arrived {
  std::shared_ptr<const MessageEvent> event;
  size_t size = 0;
  int answers = 0;  // the number of a request
};

std::unordered_map<int, std::vector<Tarn::onMessage>> listeners;

std::atomic<size_t> waitingSize = 0;  // of all events that no listener has heard
std::atomic<int> connection = 0;      // counts them

std::mutex lock;  // of what follows
std::condition_variable changed;
std::vector<Arrived> eventList;  // in the order of their arrival
std::vector<MSG> forwardMsgList;
bool running = false;

std::thread eventQueueThread;

// Needs the lock, as it reads forwardMsgList.
bool held(const Arrived& one) {
  return !Tarn::MsgManager::KeyMsgOver && std::find(forwardMsgList.begin(), forwardMsgList.end(),
                                                    one.event->MsgType()) != forwardMsgList.end();
}

// On the main thread. A listener may end the connection, and with it the rest.
void deliver(const std::vector<Arrived>& events, int from) {
  for (const Arrived& one : events) {
    if (from == connection) {
      if (OrlDebug::IsDebug())
        OrlDebug::Log(str("< ", one.event->MsgType().name(), " ", one.event->look().text()));
      Net::answeredRequest = one.answers;
      Net::Awaited::heard(one.event->MsgType());
      guarded([&] { Tarn::MsgManager::BroadcastMsg(one.event->MsgType(), *one.event); });
    }
    // Skipped events are subtracted as well, since dropAll() only accounts for those still in
    // eventList.
    waitingSize -= one.size;
  }
}

// Call it with the lock held. If B of A, B, C is held, A and C leave and B stays, so later events
// may overtake a held one.
void pass() {
  std::vector<Arrived> leaving;
  std::erase_if(eventList, [&](Arrived& one) {
    if (held(one)) return false;
    leaving.push_back(std::move(one));
    return true;
  });
  if (leaving.empty()) return;
  Loom::QueueOnMainThread([events = std::make_shared<std::vector<Arrived>>(std::move(leaving)),
                           from = connection.load()] { deliver(*events, from); });
}

// Under a driven clock the thread doesn't pause: nobody could tell when it has looked.
void Broadcast() {
  using namespace std::chrono_literals;
  std::unique_lock hold(lock);
  while (running) {
    pass();
    // Waiting releases the lock, so AddMessage() can file events meanwhile; only stop() cuts the
    // wait short.
    changed.wait_for(hold, Clock::driven() ? 1ms : 100ms, [] { return !running; });
  }
}

void stop() {
  {
    // The lock must be free again before join(), or the thread could never wake to see the flag.
    std::lock_guard hold(lock);
    running = false;
  }
  changed.notify_all();
  if (eventQueueThread.joinable()) eventQueueThread.join();
}

// The program may end without a farewell.
struct Ending {
  // Destroying a thread that is still joinable would terminate the program. Declared last, this
  // object is destroyed before the state that the thread uses.
  ~Ending() { stop(); }
} ending;

}  // namespace

void Tarn::MsgManager::AddListener(int msg, onMessage callback) {
  HOTFIX(msg, callback);
  if (!callback) return;
  std::vector<onMessage>& list = listeners[msg];
  if (std::find(list.begin(), list.end(), callback) == list.end()) list.push_back(std::move(callback));
}

void Tarn::MsgManager::RemoveListener(int msg, const onMessage& callback) {
  HOTFIX(msg, callback);
  const auto list = listeners.find(msg);
  if (list != listeners.end()) std::erase(list->second, callback);
}

void Tarn::MsgManager::BroadcastMsg(int msgId, const MessageEvent& eventData) {
  HOTFIX(msgId, eventData);
  const auto list = listeners.find(msgId);
  if (list == listeners.end()) return;
  const std::vector<onMessage> now = list->second;  // a listener may take itself out
  // Because of the copy, a listener taken out by an earlier one still hears this event, and one
  // just added doesn't.
  for (const onMessage& one : now) guarded([&] { one(MSG(msgId), eventData); });
}

void Tarn::MsgManager::AddMessage(std::shared_ptr<const MessageEvent> eventData, size_t size) {
  // Counted before the event can be seen in the list; subtracting first could wrap the unsigned
  // sum.
  waitingSize += size + ownSize;
  std::lock_guard hold(lock);
  eventList.push_back({std::move(eventData), size + ownSize, Net::answeredRequest});
}

bool Tarn::MsgManager::flooded() {
  return waitingSize > mostWaiting;
}

void Tarn::MsgManager::RegisterForwardMsg(MSG msg) {
  HOTFIX(msg);
  std::lock_guard hold(lock);
  forwardMsgList.push_back(msg);
}

void Tarn::MsgManager::ClearForwardMsg() {
  HOTFIX();
  std::lock_guard hold(lock);
  // Events held so far leave with the next pass, even while KeyMsgOver is false.
  forwardMsgList.clear();
}

void Tarn::MsgManager::dropAll() {
  std::lock_guard hold(lock);
  for (const Arrived& one : eventList) waitingSize -= one.size;
  eventList.clear();
  ++connection;
}

void Tarn::MsgManager::init() {
  HOTFIX();
  // The old thread must be joined first: assigning to a joinable std::thread terminates the
  // program. It also lets running be set without the lock.
  stop();
  dropAll();
  running = true;
  eventQueueThread = std::thread(&Broadcast);
}

void Tarn::MsgManager::release() {
  HOTFIX();
  stop();
  listeners.clear();
}

// Uses the same test as pass(), so true means that a pass would hand over nothing.
bool Tarn::MsgManager::settled() {
  std::lock_guard hold(lock);
  return std::all_of(eventList.begin(), eventList.end(), &held);
}
