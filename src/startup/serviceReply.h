#pragma once

#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/value.h"

// What the account service, the route service or the phone has answered: an object whose values are read as
// texts. A reply may hold a token, so no error quotes it.
class ServiceReply {
 public:
  struct Unreadable : std::runtime_error {
    using runtime_error::runtime_error;
  };

  explicit ServiceReply(const std::string& text);

  std::string written() const { return reply.dump(); }
  bool has(const char* key) const { return reply.contains(key); }
  std::string text(const char* key) const;    // of any type; empty for null
  std::string filled(const char* key) const;  // not empty
  int64_t number(const char* key) const;
  bool truth(const char* key) const;
  bool accepted() const { return text("state") == "0"; }
  ServiceReply part(const char* key) const;               // an object in it
  std::vector<ServiceReply> list(const char* key) const;  // the objects of a list in it

 private:
  explicit ServiceReply(nlohmann::json reply);

  nlohmann::json reply;
};

// Scripts have it as text.
template <>
struct Convert<ServiceReply> {
  static Value to(const ServiceReply& reply) { return {reply.written()}; }
  static ServiceReply from(const Value& value) { return ServiceReply(value.text()); }
};
