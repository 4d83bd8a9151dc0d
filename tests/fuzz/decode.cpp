#include <google/protobuf/stubs/logging.h>

#include <stdexcept>

#include "net/event.h"

// The first two bytes choose the reply, the others are its body.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  google::protobuf::SetLogHandler(nullptr);
  if (size < 2) return 0;
  const auto& kinds = Message::eventKinds();
  const auto event = kinds[(data[0] + data[1] * 256) % kinds.size()]();
  try {
    event->ParseFrom({reinterpret_cast<const char*>(data) + 2, size - 2});
  } catch (const std::invalid_argument&) {
    return 0;
  }
  event->look().text();
  return 0;
}
