/*
 * Packs files into bundles and publishes them in a folder as a numbered, signed catalogue.
 * writeCatalogue has join put the files together and note in the index where each one lies; it
 * then writes the bundles, the catalogue and its signature, and deletes bundles that the index
 * does not name only after that. renewCatalogue gives an existing catalogue a new number and
 * signature and leaves the bundles alone.
 */
#include <sodium.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/catalogue.h"
#include "engine/catalogueStore.h"
#include "engine/log.h"
#include "engine/packIndex.h"
#include "engine/time.h"

namespace fs = std::filesystem;

namespace {

constexpr int readable = 0644;  // a web server may run as somebody else

// What goes into each bundle, in the order given.
std::map<std::string, std::string> join(const std::vector<PackedFile>& files, PackIndex& index) {
  std::map<std::string, std::string> bundles;
  // All names go in before any place is taken: a bundle's number is its position in the sorted
  // map, so adding "a" later would move "b" from 0 to 1.
  for (const PackedFile& file : files) bundles[file.bundle];
  for (const PackedFile& file : files) {
    const auto bundle = bundles.find(file.bundle);
    // The bundle's size before the append is the file's offset: files of 10 and 5 bytes in one
    // bundle start at 0 and 10.
    const PackIndex::File place{size_t(std::distance(bundles.begin(), bundle)),
                                int64_t(bundle->second.size()),
                                int64_t(file.bytes.size()),
                                hashOf(file.bytes),
                                file.type,
                                file.labels};
    if (!index.files.emplace(file.address, place).second)
      throw std::runtime_error("two files have the address " + file.address);
    bundle->second += file.bytes;
  }
  for (auto& [name, bytes] : bundles)
    if (bytes.empty()) bytes = "\n";  // what has no size is never missed, and so never downloaded
  return bundles;
}

void removeOthers(const Path& folder, const PackIndex& index) {
  for (const auto& entry : fs::directory_iterator(folder)) {
    const std::string name = entry.path().filename();
    if (name.ends_with(".bundle") &&
        std::ranges::none_of(index.bundles, [&](const auto& bundle) { return bundle.file == name; }))
      fs::remove(entry.path());
  }
}

// By the clock, but always more than the last one here and than all that this device has taken.
int64_t nextNumber(const Path& folder) {
  const auto last = nlohmann::json::parse(readFile(folder / "catalogue.json").value_or(""), nullptr, false);
  const int64_t before = last.is_object() ? last.value("number", int64_t(0)) : 0;
  // With 100 in the folder, 120 taken and the clock at 90 seconds this gives 121; with the clock
  // at 500 it gives 500.
  return std::max(std::max(before, newestNumber()) + 1, Clock::localMillis() / 1000);
}

void sign(const Path& folder, const std::string& text, const SigningKey& key) {
  writeFile(folder / "catalogue.json", text, readable);
  writeFile(folder / "catalogue.sig", signatureOf(text, key.secretKey), readable);
}

}  // namespace

SigningKey SigningKey::kept(const Path& file) {
  const auto known = readFile(file);
  auto secret = fromHex(known.value_or(""));
  // A damaged key file stops here instead of being replaced, since a new pair would have another
  // public key.
  if (known && secret.size() != crypto_sign_SECRETKEYBYTES)
    throw std::runtime_error(file.string() + " holds no signing key");
  unsigned char open[crypto_sign_PUBLICKEYBYTES];
  if (!known) {
    secret.resize(crypto_sign_SECRETKEYBYTES);
    crypto_sign_keypair(open, secret.data());
    writeFile(file, toHex(secret));
  }
  crypto_sign_ed25519_sk_to_pk(open, secret.data());
  return {toHex(secret), toHex({open, sizeof open})};
}

void writeCatalogue(const Path& folder, const std::vector<PackedFile>& files, const SigningKey& key,
                    const std::string& name) {
  fs::create_directories(folder);
  PackIndex index{.name = name, .number = nextNumber(folder)};
  // Goes through the map in the order that numbered the bundles in join, so index.bundles[n] is
  // the one that files refer to as n.
  for (const auto& [bundle, bytes] : join(files, index)) {
    const std::string hash = hashOf(bytes);
    const std::string file = str(bundle, "-", hash.substr(0, 16), ".bundle");
    index.bundles.push_back({file, int64_t(bytes.size()), hash});
    if (!isWhole(folder, index.bundles.back())) writeFile(folder / file, bytes, readable);
  }
  sign(folder, index.text(), key);
  removeOthers(folder, index);
}

void renewCatalogue(const Path& folder, const SigningKey& key) {
  auto catalogue = nlohmann::json::parse(readFile(folder / "catalogue.json").value());
  // An equal number is enough to keep the catalogue as it is. Without a catalogue.json, value()
  // above has already thrown.
  if (catalogue.value("number", int64_t(0)) >= newestNumber()) return;
  catalogue["number"] = nextNumber(folder);
  sign(folder, catalogue.dump(), key);
}
