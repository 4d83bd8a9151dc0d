#pragma once

#include <memory>
#include <optional>
#include <string>

// Turns secrets into text that may be kept with the settings, and back. A phone's own store can take the
// place of this one.
class KeyStore {
 public:
  virtual ~KeyStore() = default;
  virtual std::string seal(const std::string& secret) = 0;
  // None for a text that was changed, or sealed with another key.
  virtual std::optional<std::string> open(const std::string& sealed) = 0;

  static KeyStore& current();  // at first one whose key lies in the key folder
  static void use(std::unique_ptr<KeyStore> store);
};
