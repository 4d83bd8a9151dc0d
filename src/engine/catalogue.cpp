/*
 * Keeps the open packs behind one lock and reads packed files out of their bundles by address.
 * find() takes the first pack that has the address, read() cuts the bytes out of the bundle and
 * gives them out only when their hash is right. A remote bundle that is missing or damaged is
 * downloaded and read again, a local one is given up. Signatures are checked with the key that
 * trust() has set, so that call comes before open().
 */
#include "engine/catalogue.h"

#include <algorithm>
#include <fstream>
#include <mutex>
#include <optional>
#include <set>

#include "engine/catalogueStore.h"
#include "engine/log.h"
#include "engine/time.h"

namespace {

struct Shelf {
  std::mutex lock;  // of everything below
  std::string trusted;
  std::vector<Pack> packs;
};
// Never freed, so threads that still read while the program ends find the lock.
Shelf& shelf() {
  static Shelf& only = *new Shelf;
  return only;
}

struct Found {
  Pack pack;  // keeps the others
  const PackIndex::File* file;
  const PackIndex::Bundle* bundle;

  // `file` and `bundle` point into the pack's index. Holding the pack keeps them valid even when
  // addPack() replaces it on another thread.
  Path path() const { return pack->folder / bundle->file; }
};

std::optional<Found> find(std::string_view address) {
  for (const Pack& pack : openPacks())
    if (auto file = pack->index.files.find(address); file != pack->index.files.end())
      return Found{pack, &file->second, &pack->index.bundles.at(file->second.bundle)};
  return std::nullopt;
}

std::string readPart(const Path& path, int64_t at, int64_t size) {
  std::string bytes(size_t(size), '\0');
  std::ifstream file(path, std::ios::binary);
  file.seekg(at);
  file.read(bytes.data(), size);
  // A missing or short file gives fewer bytes rather than an exception; the hash in readWhole()
  // then tells.
  bytes.resize(size_t(file.gcount()));
  return bytes;
}

// None when it was changed after it had been packed.
std::shared_ptr<const std::string> readWhole(const Found& found) {
  auto bytes = std::make_shared<std::string>(readPart(found.path(), found.file->at, found.file->size));
  return hashOf(*bytes) == found.file->hash ? bytes : nullptr;
}

// Waits for the download of a file that isn't there yet.
bool fetch(const std::string& address) {
  // The list of tasks that download() adds to has no lock, so other threads must not get that far.
  if (!onMainThread()) return Log::error(address, " must be downloaded before it is read here"), false;
  Catalogue::Task download = Catalogue::download({address});
  download.wait();
  if (download.status() == TaskStatus::Succeeded) return true;
  Log::error(address, " can't be loaded: ", download.failure());
  return false;
}

}  // namespace

// --- What is open ---

std::vector<Pack> openPacks() {
  // Callers get a copy, so they go through it without the lock, and each pack lives as long as
  // they hold it.
  std::lock_guard hold(shelf().lock);
  return shelf().packs;
}

Pack remotePack() {
  const auto packs = openPacks();
  // Looking at the first is enough, because addPack() puts the remote one in front.
  return !packs.empty() && packs[0]->remote ? packs[0] : nullptr;
}

void addPack(Pack pack) {
  std::lock_guard hold(shelf().lock);
  auto& packs = shelf().packs;
  // The old remote pack goes before the new one comes, so there is one at most. Local packs are
  // added at the end: among them, the one opened first wins.
  if (pack->remote) std::erase_if(packs, [](const Pack& other) { return other->remote; });
  packs.insert(pack->remote ? packs.begin() : packs.end(), std::move(pack));
}

PackIndex trustedIndex(const std::string& text, const std::string& signature) {
  std::string key;
  {
    // Copied out, so the lock isn't held while the signature is checked.
    std::lock_guard hold(shelf().lock);
    key = shelf().trusted;
  }
  return PackIndex::read(text, signature, key);
}

PackIndex trustedIndex(const Path& folder) {
  const auto text = readFile(folder / "catalogue.json"), signature = readFile(folder / "catalogue.sig");
  if (!text || !signature) throw std::runtime_error("there is none");
  return trustedIndex(*text, *signature);
}

bool isWhole(const Path& folder, const PackIndex::Bundle& bundle) {
  return hashOfFile(folder / bundle.file) == bundle.hash;
}

bool isWhole(const OpenPack& pack) {
  for (const PackIndex::Bundle& bundle : pack.index.bundles)
    if (!isWhole(pack.folder, bundle))
      return Log::error((pack.folder / bundle.file).string(), " is missing or damaged"), false;
  return true;
}

void Catalogue::trust(const std::string& publicKey) {
  std::lock_guard hold(shelf().lock);
  shelf().trusted = publicKey;
}

bool Catalogue::open(const Path& folder) {
  try {
    addPack(std::make_shared<OpenPack>(OpenPack{folder, false, trustedIndex(folder)}));
    return true;
  } catch (const std::exception& problem) {
    Log::error("the catalogue in ", folder.string(), " is refused: ", problem.what());
    return false;
  }
}

// Nothing can stand in for what lies beside the program.
bool Catalogue::openPackage(const Path& folder) {
  trust(readFile(folder / "content.key").value_or(""));
  // The local pack just opened is the last one. All its bundles are hashed here, whereas after
  // open() alone a damaged one shows only when it is read.
  return open(folder / "Package") && isWhole(*openPacks().back());
}

void Catalogue::closeAll() {
  std::lock_guard hold(shelf().lock);
  shelf().packs.clear();
}

// --- Reading ---

bool Catalogue::exists(const std::string& address) {
  return find(address).has_value();
}

std::vector<std::string> Catalogue::list(std::string_view label, std::string_view type) {
  // A set, so an address that several packs have is listed once, and in order.
  std::set<std::string> addresses;
  for (const Pack& pack : openPacks())
    for (const auto& [address, file] : pack->index.files)
      if ((label.empty() || file.has(label)) && (type.empty() || file.type == type))
        addresses.insert(address);
  return {addresses.begin(), addresses.end()};
}

std::shared_ptr<const std::string> Catalogue::read(const std::string& address) {
  const auto found = find(address);
  if (!found) return Log::error("nothing is packed under the address ", address), nullptr;
  const bool remote = found->pack->remote;
  if (remote && !std::filesystem::exists(found->path()) && !fetch(address)) return nullptr;
  if (auto bytes = readWhole(*found)) return bytes;
  Log::error(address, " is refused: ", found->path().string(), " was changed after it had been packed");
  if (!remote) return nullptr;
  // Must go before fetch(): a bundle of the right size counts as present, so the download would
  // leave the damaged one in place. There is one new attempt, no loop.
  std::filesystem::remove(found->path());
  return fetch(address) ? readWhole(*found) : nullptr;
}
