#include "net/MsgManager.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "core/Loom.h"
#include "engine/time.h"
#include "net/event.h"

namespace {

using Event = std::shared_ptr<const MessageEvent>;

std::unordered_map<int, std::vector<Tarn::onMessage>> listeners;

std::mutex lock;  // of what follows
std::condition_variable changed;
std::vector<Event> eventList;  // in the order of their arrival
std::vector<MSG> forwardMsgList;
bool running = false;

std::thread eventQueueThread;

bool held(const Event& event) {
  return !Tarn::MsgManager::KeyMsgOver &&
         std::find(forwardMsgList.begin(), forwardMsgList.end(), event->MsgType()) != forwardMsgList.end();
}

void pass() {
  std::erase_if(eventList, [](Event& event) {
    if (held(event)) return false;
    Loom::QueueOnMainThread(
        [event = std::move(event)] { Tarn::MsgManager::BroadcastMsg(event->MsgType(), *event); });
    return true;
  });
}

// Under a driven clock the thread doesn't pause: nobody could tell when it has looked.
void Broadcast() {
  using namespace std::chrono_literals;
  std::unique_lock hold(lock);
  while (running) {
    pass();
    changed.wait_for(hold, Clock::driven() ? 1ms : 100ms, [] { return !running; });
  }
}

void stop() {
  {
    std::lock_guard hold(lock);
    running = false;
  }
  changed.notify_all();
  if (eventQueueThread.joinable()) eventQueueThread.join();
}

// The program may end without a farewell.
struct Ending {
  ~Ending() { stop(); }
} ending;

}  // namespace

void Tarn::MsgManager::AddListener(int msg, onMessage callback) {
  if (!callback) return;
  std::vector<onMessage>& list = listeners[msg];
  if (std::find(list.begin(), list.end(), callback) == list.end()) list.push_back(std::move(callback));
}

void Tarn::MsgManager::RemoveListener(int msg, const onMessage& callback) {
  const auto list = listeners.find(msg);
  if (list != listeners.end()) std::erase(list->second, callback);
}

void Tarn::MsgManager::BroadcastMsg(int msgId, const MessageEvent& eventData) {
  const auto list = listeners.find(msgId);
  if (list == listeners.end()) return;
  const std::vector<onMessage> now = list->second;  // a listener may take itself out
  for (const onMessage& one : now) guarded([&] { one(MSG(msgId), eventData); });
}

void Tarn::MsgManager::AddMessage(std::shared_ptr<const MessageEvent> eventData) {
  std::lock_guard hold(lock);
  eventList.push_back(std::move(eventData));
}

void Tarn::MsgManager::RegisterForwardMsg(MSG msg) {
  std::lock_guard hold(lock);
  forwardMsgList.push_back(msg);
}

void Tarn::MsgManager::ClearForwardMsg() {
  std::lock_guard hold(lock);
  forwardMsgList.clear();
}

void Tarn::MsgManager::init() {
  stop();
  eventList.clear();
  running = true;
  eventQueueThread = std::thread(&Broadcast);
}

void Tarn::MsgManager::release() {
  stop();
  listeners.clear();
}

bool Tarn::MsgManager::settled() {
  std::lock_guard hold(lock);
  return std::all_of(eventList.begin(), eventList.end(), &held);
}
