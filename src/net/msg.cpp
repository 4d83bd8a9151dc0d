#include "net/msg.h"

#include "protocol/Msg.pb.h"

std::string MSG::name() const {
  const std::string& name = protocol::MSG_Name(id);
  return name.empty() ? std::to_string(id) : name.substr(3);  // without "Msg"
}

// Scripts write MSG.LoginRes.
static const EnumNames& messageIds() {
  static const EnumNames ids = [] {
    EnumNames made("");
    const auto& all = *protocol::MSG_descriptor();
    for (int i = 0; i < all.value_count(); ++i)
      made.all.emplace_back(MSG(all.value(i)->number()).name(), all.value(i)->number());
    return made;
  }();
  return ids;
}
static const bool filed = EnumNames::file("MSG", &messageIds);
