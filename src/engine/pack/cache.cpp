#include "engine/pack/cache.h"

#include <SDL_cpuinfo.h>
#include <spawn.h>
#include <sys/wait.h>

#include <atomic>
#include <mutex>
#include <thread>

#include "engine/packIndex.h"

namespace fs = std::filesystem;

namespace {

constexpr size_t hashSize = 64;  // digits, ahead of what is kept

std::string join(const PackCache::Parts& parts) {
  std::string all;
  for (const std::string& part : parts) all += std::to_string(part.size()) + "\n" + part;
  return all;
}

PackCache::Parts split(const std::string& all) {
  PackCache::Parts parts;
  for (size_t at = 0; at < all.size();) {
    const size_t size = std::stoull(all.substr(at, 20)), begin = all.find('\n', at) + 1;
    parts.push_back(all.substr(begin, size));
    at = begin + size;
  }
  return parts;
}

}  // namespace

PackCache::PackCache(Path folder) : folder_(std::move(folder)) {
  fs::create_directories(folder_);
}

PackCache::Parts PackCache::get(const std::string& dependsOn, const std::function<Parts()>& make) const {
  const Path file = folder_ / hashOf(std::to_string(edition) + "\n" + dependsOn).substr(0, 32);
  std::string known = readFile(file).value_or("");
  const std::string hash = known.substr(0, hashSize);
  known.erase(0, hashSize);
  if (hash == hashOf(known)) return split(known);
  Parts made = make();
  const std::string all = join(made);
  writeFile(file, hashOf(all) + all);
  return made;
}

void inParallel(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::mutex lock;
  std::exception_ptr failure;
  auto run = [&] {
    for (size_t i; (i = next.fetch_add(1)) < count;) try {
        work(i);
      } catch (...) {
        std::lock_guard hold(lock);
        if (!failure) failure = std::current_exception();
      }
  };
  SDL_SIMDGetAlignment();  // SDL learns what the processor can; threads that ask first together get it wrong
  {
    std::vector<std::jthread> helpers;
    const size_t processors = std::max(1u, std::thread::hardware_concurrency());
    for (size_t i = 1; i < std::min(count, processors); ++i) helpers.emplace_back(run);
    run();
  }
  if (failure) std::rethrow_exception(failure);
}

bool runProgram(const std::vector<std::string>& command) {
  std::vector<char*> arguments;
  for (const std::string& one : command) arguments.push_back(const_cast<char*>(one.c_str()));
  arguments.push_back(nullptr);
  pid_t child = 0;
  if (posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) return false;
  int status = 0;
  return waitpid(child, &status, 0) == child && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}
