// What a logout takes back of the player who leaves, in this order. A feature that keeps something beyond its
// scene adds its line. The list may run twice in a row, and makes nothing new.
#include "engine/hotfix.h"
#include "net/MsgManager.h"
#include "ui/Setting.h"

namespace {

constexpr void (*resets[])() = {
    // Replies that the next town needs wait for it again.
    [] { Tarn::MsgManager::KeyMsgOver = false; },
};

}  // namespace

void Setting::StaticClear() {
  HOTFIX();
  for (const auto reset : resets) guarded(reset);
}
