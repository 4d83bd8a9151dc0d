#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

// Threads that stay, for work that comes again and again.
class Crew {
 public:
  // Does the same work here and on up to `others` more threads, and waits until each of them has ended it.
  void share(int others, const std::function<void()>& work);

 private:
  void serve(std::stop_token end);

  std::mutex lock;  // of what follows
  std::condition_variable_any called, ended;
  const std::function<void()>* work = nullptr;
  int wanted = 0, busy = 0;

  std::vector<std::jthread> threads;  // the first to go
};
