#include "engine/log.h"

#include <dlfcn.h>
#include <execinfo.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cstdio>
#include <mutex>
#include <typeinfo>
#include <vector>

#include "engine/loop.h"
#include "engine/symbols.h"

namespace {

// --- Stacks ---

struct Frames {
  std::array<void*, 48> at;
  int count = 0;

  // Inlined, so that the first frame is always the caller.
  __attribute__((always_inline)) void take() { count = backtrace(at.data(), int(at.size())); }
};

std::string describe(const Frames& frames, int skip) {
  std::string text;
  for (int i = skip; i < frames.count; ++i) text += functionAt(frames.at[i]) + "\n";
  return text;
}

// --- Where exceptions are thrown ---

// The last throws of a thread: while one is handled, others may be thrown and caught.
struct Throws {
  struct One {
    const void* exception = nullptr;
    Frames frames;
  };
  std::array<One, 4> last;
  size_t next = 0;
};
thread_local Throws throws;

std::string placeOfThrow(const std::exception& problem) {
  const void* exception = dynamic_cast<const void*>(&problem);
  for (const auto& one : throws.last)
    if (one.exception == exception) return describe(one.frames, 1);
  return Log::stackTrace(2);
}

}  // namespace

// Stands before the library's function, which every `throw` calls.
extern "C" [[noreturn]] void witnessThrow(void* exception, void* type,
                                          void (*destroy)(void*)) __asm__("__cxa_throw");

void witnessThrow(void* exception, void* type, void (*destroy)(void*)) {
  auto& one = throws.last[throws.next++ % throws.last.size()];
  one.exception = exception;
  one.frames.take();
  static const auto original = reinterpret_cast<decltype(&witnessThrow)>(dlsym(RTLD_NEXT, "__cxa_throw"));
  original(exception, type, destroy);
  __builtin_unreachable();
}

// --- Entries and who gets them ---

namespace {

struct Subscriber {
  Log::On thread;
  std::function<void(const LogEntry&)> handler;
  std::recursive_mutex running;  // held during a call, so that none goes on after the subscription's end
  bool ended = false;

  void call(const LogEntry& entry) {
    std::lock_guard hold(running);
    if (ended) return;
    try {
      handler(entry);
    } catch (const std::exception& problem) {  // an entry about it could fail the same way
      std::fprintf(stderr, "a log subscriber failed: %s\n", problem.what());
    }
  }
};

struct Book {
  std::mutex lock;  // of everything below
  std::vector<std::shared_ptr<Subscriber>> subscribers;
  std::vector<LogEntry> waiting;  // for the main thread

  std::vector<std::shared_ptr<Subscriber>> on(Log::On thread) {
    std::vector<std::shared_ptr<Subscriber>> found;
    for (const auto& one : subscribers)
      if (one->thread == thread) found.push_back(one);
    return found;
  }
};

// Never destroyed, since threads and statics may log until the very end.
Book& book() {
  static Book& only = *new Book;
  return only;
}

std::atomic<bool> printing = true;
thread_local bool telling = false;  // what a subscriber itself logs isn't told to subscribers on this thread

void printOut(const LogEntry& entry) {
  const std::string line = str(enumName(entry.type), ": ", entry.text, "\n", entry.stack);
  std::fwrite(line.data(), 1, line.size(), stderr);  // one call, so that threads don't mix their lines
}

void tell(const LogEntry& entry) {
  std::vector<std::shared_ptr<Subscriber>> now;
  {
    std::lock_guard hold(book().lock);
    now = book().on(Log::On::WritingThread);
    if (!book().on(Log::On::MainThread).empty()) book().waiting.push_back(entry);
  }
  if (telling) return;
  telling = true;
  for (const auto& one : now) one->call(entry);
  telling = false;
}

const bool delivering = Loop::at(Phase::Begin, &Log::deliver);

}  // namespace

void Log::write(LogType type, std::string text, std::string stack) {
  const bool grave = type != LogType::Log && type != LogType::Warning;
  if (stack.empty() && grave) stack = stackTrace(1);
  const LogEntry entry{type, std::move(text), std::move(stack)};
  if (printing) printOut(entry);
  tell(entry);
}

void Log::exception(const std::exception& problem) {
  write(LogType::Exception, problem.what(), placeOfThrow(problem));
}

void Log::print(bool on) {
  printing = on;
}

Log::Subscription Log::subscribe(On thread, std::function<void(const LogEntry&)> handler) {
  auto subscriber = std::make_shared<Subscriber>();
  subscriber->thread = thread;
  subscriber->handler = std::move(handler);
  std::lock_guard hold(book().lock);
  book().subscribers.push_back(subscriber);
  return Subscription(subscriber.get(), [subscriber](void*) {
    {
      std::lock_guard hold(book().lock);
      std::erase(book().subscribers, subscriber);
    }
    std::lock_guard hold(subscriber->running);
    subscriber->ended = true;
  });
}

void Log::deliver() {
  std::vector<LogEntry> entries;
  std::vector<std::shared_ptr<Subscriber>> subscribers;
  {
    std::lock_guard hold(book().lock);
    entries.swap(book().waiting);
    subscribers = book().on(On::MainThread);
  }
  for (const LogEntry& entry : entries)
    for (const auto& one : subscribers) one->call(entry);
}

std::string Log::stackTrace(int skip) {
  Frames frames;
  frames.take();
  return describe(frames, 1 + skip);
}
