/*
 * Wraps a JSON object and reads its fields strictly. filled, number and truth build on text and
 * narrow what it accepts, while part and list wrap nested objects in the same class. What doesn't
 * fit throws Unreadable, which callers have to expect from each of these.
 */
#include "startup/serviceReply.h"

#include <charconv>

#include "core/parse.h"

// Broken text parses to a discarded value instead of throwing. That is no object, so the private
// constructor refuses it as Unreadable.
ServiceReply::ServiceReply(const std::string& text)
    : ServiceReply(nlohmann::json::parse(text, nullptr, false)) {}

ServiceReply::ServiceReply(nlohmann::json given) : reply(std::move(given)) {
  if (!reply.is_object()) throw Unreadable("the reply is no object");
}

ServiceReply ServiceReply::part(const char* key) const {
  // A missing key gives null, which the constructor refuses like anything else that is no object.
  return ServiceReply(reply.value(key, nlohmann::json()));
}

std::vector<ServiceReply> ServiceReply::list(const char* key) const {
  const auto value = reply.find(key);
  if (value == reply.end() || !value->is_array())
    throw Unreadable(std::string("the reply has no list ") + key);
  std::vector<ServiceReply> all;
  for (const nlohmann::json& one : *value) all.push_back(ServiceReply(one));
  return all;
}

std::string ServiceReply::text(const char* key) const {
  const auto value = reply.find(key);
  if (value == reply.end()) throw Unreadable(std::string("the reply lacks ") + key);
  if (value->is_null()) return {};
  return value->is_string() ? value->get<std::string>() : value->dump();
}

std::string ServiceReply::filled(const char* key) const {
  std::string found = text(key);
  if (found.empty()) throw Unreadable(std::string("the reply has an empty ") + key);
  return found;
}

int64_t ServiceReply::number(const char* key) const {
  const std::string digits = text(key);
  int64_t number = 0;
  const auto [end, problem] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  // The whole text must be a number: 12 and "12" both give 12, while 12.0, 12a, null and values
  // beyond 64 bits throw.
  if (digits.empty() || problem != std::errc() || end != digits.data() + digits.size())
    throw Unreadable(std::string("no number: ") + key);
  return number;
}

bool ServiceReply::truth(const char* key) const {
  const std::string word = lowered(text(key));
  if (word != "true" && word != "false") throw Unreadable(std::string("neither true nor false: ") + key);
  return word == "true";
}
