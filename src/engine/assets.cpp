#include "engine/assets.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/catalogue.h"
#include "engine/loop.h"
#include "engine/time.h"

namespace {

using Assets::Anything;

struct Loader {
  Assets::Load load;
  void (*prepare)(const std::string& address) = nullptr;
};

// Loaders are filed by static initialisers, and the worker may outlive the program's end: never destroyed.
struct Shelf {
  std::unordered_map<const void*, Loader> loaders;
  std::string root;
  std::mutex lock;                                                                  // of what follows
  std::unordered_map<std::string, std::unordered_map<const void*, Anything>> kept;  // by address, then type
};
Shelf& shelf() {
  static Shelf& only = *new Shelf;
  return only;
}

std::string plain(const std::string& address) {
  const std::string& root = shelf().root;
  return !root.empty() && address.starts_with(root) ? address.substr(root.size()) : address;
}

// "UI/Common/" for "Art/UI/Common.spriteatlas".
std::string picturesIn(std::string_view address) {
  constexpr std::string_view art = "Art/", ending = ".spriteatlas";
  if (!address.starts_with(art) || !address.ends_with(ending)) return {};
  return str(address.substr(art.size(), address.size() - art.size() - ending.size()), '/');
}

Anything known(const void* kind, const std::string& address) {
  std::lock_guard hold(shelf().lock);
  const auto kinds = shelf().kept.find(address);
  if (kinds == shelf().kept.end()) return nullptr;
  const auto found = kinds->second.find(kind);
  return found == kinds->second.end() ? nullptr : found->second;
}

// The first one wins when a worker and the main thread load the same.
Anything keepFirst(const void* kind, const std::string& address, Anything value) {
  std::lock_guard hold(shelf().lock);
  Anything& place = shelf().kept[address][kind];
  if (!place) place = std::move(value);
  return place;
}

// Loads in the background: one after the other on a thread of its own, then the rest on the main thread.
struct Job {
  const void* kind;
  std::string address;
  std::function<void(Anything)> done;
  std::optional<Catalogue::Task> download;  // of what isn't there yet

  bool failed() const { return download && download->status() == TaskStatus::Failed; }
};

class Worker {
 public:
  void add(Job job) {
    if (!known(job.kind, job.address) && Catalogue::downloadSize({job.address}) > 0)
      job.download = Catalogue::download({job.address});
    downloading.push_back(std::move(job));
    readDownloaded();
  }

  // Finishes what has been read, a few milliseconds long. Under a driven clock everything is waited for, so
  // that tests see the same frames on every machine.
  void step() {
    readDownloaded();
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(3);
    while (auto job = next()) {
      guarded([&] { job->done(result(*job)); });
      if (!Clock::driven() && std::chrono::steady_clock::now() > end) return;
    }
  }

 private:
  void readDownloaded() {
    std::lock_guard hold(lock);
    std::erase_if(downloading, [this](Job& job) {
      const bool there = !job.download || job.download->over();
      if (there) (job.failed() ? finished : waiting).push_back(std::move(job));
      return there;
    });
    if (waiting.empty()) return;
    if (!running) std::thread([this] { run(); }).detach();
    running = true;
    changed.notify_all();
  }

  std::optional<Job> next() {
    std::unique_lock hold(lock);
    if (Clock::driven()) changed.wait(hold, [this] { return waiting.empty() && !reading; });
    if (finished.empty()) return std::nullopt;
    Job job = std::move(finished.front());
    finished.pop_front();
    return job;
  }

  void run() {
    std::unique_lock hold(lock);
    while (true) {
      changed.wait(hold, [this] { return !waiting.empty(); });
      Job job = std::move(waiting.front());
      waiting.pop_front();
      reading = true;
      hold.unlock();
      guarded([&] { read(job); });
      hold.lock();
      reading = false;
      finished.push_back(std::move(job));
      changed.notify_all();
    }
  }

  static Anything result(const Job& job) {
    if (!job.failed()) return loadAsset(job.kind, job.address);
    Log::error(job.address, " can't be loaded: ", job.download->failure());
    return nullptr;
  }

  static void read(const Job& job) {
    const auto loader = shelf().loaders.find(job.kind);
    if (loader == shelf().loaders.end() || known(job.kind, job.address)) return;
    if (loader->second.prepare)
      loader->second.prepare(job.address);
    else if (Anything value = loader->second.load(job.address))
      keepFirst(job.kind, job.address, std::move(value));
  }

  std::vector<Job> downloading;  // main thread only

  std::mutex lock;  // of everything below
  std::condition_variable changed;
  std::deque<Job> waiting, finished;
  bool running = false, reading = false;
};
Worker& worker() {
  static Worker& only = *new Worker;
  return only;
}

const bool finishing = Loop::at(Phase::Begin, [] { worker().step(); });

}  // namespace

// --- All types ---

std::shared_ptr<const void> loadAsset(const void* kind, const std::string& given) {
  const std::string address = plain(given);
  if (address.empty()) return nullptr;
  if (Anything value = known(kind, address)) return value;
  const auto loader = shelf().loaders.find(kind);
  if (loader == shelf().loaders.end()) return Log::error("nothing can load ", address), nullptr;
  Anything value;
  guarded([&] { value = loader->second.load(address); });
  return value ? keepFirst(kind, address, std::move(value)) : nullptr;
}

bool isPacked(const std::string& address) {
  return Assets::exists(address);
}

void Assets::fileLoader(const void* kind, Load load, void (*prepare)(const std::string& address)) {
  shelf().loaders[kind] = {std::move(load), prepare};
}

void Assets::keep(const void* kind, const std::string& address, Anything value) {
  std::lock_guard hold(shelf().lock);
  shelf().kept[plain(address)][kind] = std::move(value);
}

void Assets::later(const void* kind, const std::string& given, std::function<void(Anything)> done) {
  worker().add({kind, plain(given), std::move(done)});
}

// The pictures of an atlas are kept by themselves, too, and go with it.
void Assets::release(const std::string& given) {
  const std::string address = plain(given), pictures = picturesIn(address);
  decltype(shelf().kept) gone;  // destroyed without the lock
  std::lock_guard hold(shelf().lock);
  auto& kept = shelf().kept;
  gone.insert(kept.extract(address));
  for (auto one = kept.begin(); !pictures.empty() && one != kept.end();) {
    const auto next = std::next(one);
    if (one->first.starts_with(pictures)) gone.insert(kept.extract(one));
    one = next;
  }
}

void Assets::releaseAll() {
  decltype(shelf().kept) gone;
  std::lock_guard hold(shelf().lock);
  gone.swap(shelf().kept);
}

void Assets::setRoot(std::string prefix) {
  shelf().root = std::move(prefix);
}

bool Assets::exists(const std::string& given) {
  const std::string address = plain(given);
  {
    std::lock_guard hold(shelf().lock);
    if (shelf().kept.contains(address)) return true;
  }
  return Catalogue::exists(address);
}

std::shared_ptr<const std::string> Assets::bytes(const std::string& given) {
  const std::string address = plain(given);
  if (Anything text = known(&assetKind<std::string>, address))
    return std::static_pointer_cast<const std::string>(text);
  return Catalogue::read(address);
}
