#include "engine/crew.h"

void Crew::share(int others, const std::function<void()>& work) {
  while (int(threads.size()) < others)
    threads.emplace_back([this](std::stop_token end) { serve(std::move(end)); });
  {
    std::lock_guard hold(lock);
    this->work = &work;
    wanted = others;
  }
  called.notify_all();
  work();
  std::unique_lock hold(lock);
  wanted = 0;  // nothing is left for those who haven't come yet
  ended.wait(hold, [this] { return busy == 0; });
}

void Crew::serve(std::stop_token end) {
  std::unique_lock hold(lock);
  while (called.wait(hold, end, [this] { return wanted > 0; })) {
    --wanted, ++busy;
    hold.unlock();
    (*work)();
    hold.lock();
    --busy;
    ended.notify_one();
  }
}
