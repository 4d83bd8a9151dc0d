#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/enum.h"
#include "engine/files.h"

// How far something is that the catalogue does over several frames.
ENUM(TaskStatus, None, Succeeded, Failed)

// The signed catalogue of everything that has been packed. A packed folder holds
//
//   catalogue.json   {"name": "content", "number": 1790000000, "bundles": [{"file": "common-5f0c….bundle",
//   "size": 81920, "hash": "…"}, …],
//                     "files": {"UI/Common/board": {"bundle": 0, "at": 4096, "size": 512, "hash": "…",
//                               "type": "sprite", "labels": ["common"]}, …}}
//   catalogue.sig    the Ed25519 signature of catalogue.json, in hexadecimal digits
//   *.bundle         the files one after the other; named after its content, so it never changes
//
// Hashes are BLAKE2b of 32 bytes, in hexadecimal digits. Nothing is taken from a catalogue whose signature is
// not by the trusted key, nor a file whose hash is another than the catalogue says. The number grows with
// each signature: a remote catalogue older than the newest one seen is refused, since it may hold mended
// faults again. Who must go back signs the old content anew.
//
// Local folders lie beside the program. Besides them there is one remote catalogue, which is kept in the data
// folder together with the bundles downloaded so far; it wins where both have an address.
// A key, below, is an address or a label.
class Catalogue {
 public:
  // Reading; on any thread, as long as nothing has to be downloaded first.
  static bool exists(const std::string& address);
  // None, and a log entry, when there is no such file or it is damaged. What has not been downloaded yet is
  // downloaded while the caller waits.
  static std::shared_ptr<const std::string> read(const std::string& address);
  // The addresses with that label and type, in alphabetical order; an empty text stands for all.
  static std::vector<std::string> list(std::string_view label, std::string_view type = {});

  // The key that signatures are checked with, in hexadecimal digits.
  static void trust(const std::string& publicKey);
  // Adds a packed folder; false, and a log entry, when it can't be trusted or read.
  static bool open(const Path& folder);
  // What lies beside the program: trusts content.key there and opens the folder Package.
  static bool openPackage(const Path& folder = programFolder());
  static void closeAll();

  // A piece of work that goes on with the frames; a routine can wait for it.
  class Task {
   public:
    struct State;
    Task() = default;
    explicit Task(std::shared_ptr<State> state) : state(std::move(state)) {}
    bool over() const { return status() != TaskStatus::None; }
    TaskStatus status() const;
    const std::string& failure() const;  // why it has failed
    int64_t received() const;            // bytes
    int64_t total() const;
    float progress() const;                          // 0..1
    const std::vector<std::string>& result() const;  // what the call that began it says
    void wait();                                     // works until it is over, without frames
    void cancel();

   private:
    std::shared_ptr<State> state;
  };

  // The address below which the remote catalogue lies, and the hook that may rewrite every location.
  static void setRemote(const std::string& address);
  static void onLocate(std::function<std::string(const std::string& location)> rewrite);

  static Task initialise();       // opens what earlier runs have downloaded; once, later calls do nothing
  static Task checkForUpdates();  // result: the name of the remote catalogue, when it has changed
  static Task update();           // takes the newest catalogue; result: all its addresses
  static int64_t downloadSize(const std::vector<std::string>& keys);  // bytes that are missing
  static Task download(const std::vector<std::string>& keys);
  // Holds the remote catalogue as last updated. When it is deleted, the next check finds a change.
  static Path cacheFolder();
};

// --- Packing ---

struct PackedFile {
  std::string address;
  std::string type;    // free: "sprite", "prefab", "text", ...
  std::string bundle;  // files of one bundle are downloaded together
  std::vector<std::string> labels;
  std::string bytes;
};

struct SigningKey {
  std::string secretKey;  // both in hexadecimal digits
  std::string publicKey;  // for Catalogue::trust(); the file content.key beside the program holds it

  // The pair in that file, which is made on first use.
  static SigningKey kept(const Path& file = keyFolder() / "signing.key");
};

// The remote one. Others have names of their own, so that none can be put in its place.
inline constexpr auto remoteCatalogue = "content";

// Writes the catalogue of these files; unchanged bundles are left alone, and those no longer listed go.
void writeCatalogue(const Path& folder, const std::vector<PackedFile>& files, const SigningKey& key,
                    const std::string& name = remoteCatalogue);
// Signs it under a new number where this device has taken a newer one, such as that of another working copy.
void renewCatalogue(const Path& folder, const SigningKey& key);
