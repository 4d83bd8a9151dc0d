#include "engine/ref.h"

namespace {
std::vector<uint32_t>& freeSlots = *new std::vector<uint32_t>;
}

Target::Target() {
  if (freeSlots.empty()) {
    slot = uint32_t(lives.size());
    lives.push_back(1);
  } else {
    slot = freeSlots.back();
    freeSlots.pop_back();
  }
  life = lives[slot];
}

void Target::expire() {
  if (!slot) return;
  ++lives[slot];
  freeSlots.push_back(slot);
  slot = 0;
}
