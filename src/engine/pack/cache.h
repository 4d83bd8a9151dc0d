#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/files.h"

// Results of slow work, kept in a folder by the hash of all that they depend on.
class PackCache {
  // Whoever changes how something is drawn or laid out, here or in the renderer, counts this up: else the old
  // results stay.
  static constexpr int edition = 3;

 public:
  using Parts = std::vector<std::string>;
  explicit PackCache(Path folder);
  Parts get(const std::string& dependsOn, const std::function<Parts()>& make) const;
  const Path& folder() const { return folder_; }

 private:
  Path folder_;
};

// Runs work(0) … work(count - 1) on all processors; throws the first failure when all have ended.
void inParallel(size_t count, const std::function<void(size_t)>& work);

// Runs a program to its end; false when it has failed.
bool runProgram(const std::vector<std::string>& command);
