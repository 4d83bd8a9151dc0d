#include "core/cooldown.h"

#include <unordered_map>

#include "core/LoadExcelData.h"
#include "engine/hotfix.h"
#include "engine/time.h"

namespace {

// When each key was last allowed, in milliseconds.
template <class K>
std::unordered_map<K, int64_t> lastAllowed;

template <class K>
bool allow(const K& key, int64_t time, float rate, bool updateTime) {
  constexpr float unit = 300;  // milliseconds
  const auto [last, isNew] = lastAllowed<K>.try_emplace(key, time);
  if (isNew) return true;
  if (float(time - last->second) < rate * unit) return false;
  if (updateTime) last->second = time;
  return true;
}

}  // namespace

bool LoadExcelData::AddLockMessageDic(int key, int64_t time, float rate, bool updateTime) {
  HOTFIX_VALUE(key, time, rate, updateTime);
  return allow(key, time, rate, updateTime);
}

bool LoadExcelData::AddLockMessageDic(const std::string& key, int64_t time, float rate, bool updateTime) {
  HOTFIX_VALUE(key, time, rate, updateTime);
  return allow(key, time, rate, updateTime);
}

// Begins at the local time and never runs backwards, so that a player who sets the clock back can still play.
int64_t LoadExcelData::now() {
  static const int64_t start = Clock::localMillis() - int64_t(Clock::seconds() * 1000);
  return start + int64_t(Clock::seconds() * 1000);
}

bool mayAsk(int key, float rate) {
  return LoadExcelData::AddLockMessageDic(key, LoadExcelData::now(), rate, true);
}

bool tapped(float rate) {
  constexpr int buttons = 314154000;
  return mayAsk(buttons, rate);
}

void LoadExcelData::clearLockMessages() {
  lastAllowed<int>.clear();
}

void LoadExcelData::RemoveLockMessageDic(int key) {
  HOTFIX(key);
  lastAllowed<int>.erase(key);
}
