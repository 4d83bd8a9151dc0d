#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// The text of a catalogue; catalogue.h tells the format.
struct PackIndex {
  struct Bundle {
    std::string file;
    int64_t size = 0;
    std::string hash;
  };
  struct File {
    size_t bundle = 0;
    int64_t at = 0;
    int64_t size = 0;
    std::string hash;
    std::string type;
    std::vector<std::string> labels;

    bool has(std::string_view label) const;
  };
  std::string name;    // which catalogue it is
  int64_t number = 0;  // grows with each signature
  std::vector<Bundle> bundles;
  std::map<std::string, File, std::less<>> files;  // by address
  std::map<std::string, std::set<size_t>> labels;  // the bundles of each; not in the text

  std::string text() const;
  // Throws when the signature is not by that key, or a bundle would lie elsewhere than beside the others.
  static PackIndex read(const std::string& text, const std::string& signature, const std::string& publicKey);
};

std::string hashOf(std::string_view bytes);
std::string hashOfFile(const std::filesystem::path& file);  // that of nothing when it can't be read
std::string signatureOf(std::string_view text, const std::string& secretKey);
std::string toHex(std::basic_string_view<unsigned char> bytes);
std::basic_string<unsigned char> fromHex(std::string_view text);  // what comes before anything else in it
