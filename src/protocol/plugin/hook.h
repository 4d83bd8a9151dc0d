#pragma once

#include <atomic>
#include <span>
#include <vector>

namespace google::protobuf {
class Message;
}

namespace protocol {

// Stands in the getter or setter of a message's field, where something outside may step in. The plugin writes
// a table of them for each .proto file.
struct Hook {
  const char* member;  // "LoginRes.get_state"
  std::atomic<bool> filled{false};

  // Called for a filled hook. For a getter it may return another message, out of which the field is read
  // instead.
  static inline std::atomic<const google::protobuf::Message* (*)(Hook&, const google::protobuf::Message&)>
      step{};

  template <class M>
  const M* run(const M& message) {
    if (!filled.load(std::memory_order_relaxed)) [[likely]]
      return nullptr;
    return static_cast<const M*>(step.load()(*this, message));
  }

  static std::vector<std::span<Hook>>& tables() {
    static std::vector<std::span<Hook>> all;
    return all;
  }
  static bool add(std::span<Hook> table) { return tables().push_back(table), true; }
};

}  // namespace protocol
