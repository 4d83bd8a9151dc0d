#pragma once

#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>

// What the account service, the route service or the phone has answered: an object whose values are read as
// texts. A reply may hold a token, so no error quotes it.
class ServiceReply {
 public:
  struct Unreadable : std::runtime_error {
    using runtime_error::runtime_error;
  };

  explicit ServiceReply(const std::string& text);

  bool has(const char* key) const { return reply.contains(key); }
  std::string text(const char* key) const;    // of any type; empty for null
  std::string filled(const char* key) const;  // not empty
  int64_t number(const char* key) const;
  bool truth(const char* key) const;
  bool accepted() const { return text("state") == "0"; }
  ServiceReply part(const char* key) const;  // an object in it

 private:
  explicit ServiceReply(nlohmann::json reply);

  nlohmann::json reply;
};
