// The asset catalogue against a real web server: what is downloaded, and what is refused.
#include <gmock/gmock.h>
#include <httplib.h>
#include <sodium.h>

#include <fstream>
#include <thread>

#include "engine/assets.h"
#include "engine/catalogue.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/time.h"
#include "tests/support/fullDisk.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace fs = std::filesystem;

// Serves a folder; it may break off the next answers, and counts the bytes it has sent.
class FileServer {
 public:
  const Path folder = dataFolder() / "served";
  std::atomic<size_t> breakAfter = 0;  // bytes; 0 sends everything
  std::atomic<bool> ranges = true;
  std::atomic<size_t> sent = 0;

  FileServer() {
    server.Get("/(.*)",
               [this](const httplib::Request& asked, httplib::Response& out) { answer(asked, out); });
    server.set_keep_alive_max_count(1);  // else its end waits for idle connections
    port = server.bind_to_any_port("127.0.0.1");
    thread = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
  }
  ~FileServer() {
    server.stop();
    thread.join();
  }
  std::string address() const { return str("http://127.0.0.1:", port, "/"); }

 private:
  void answer(const httplib::Request& asked, httplib::Response& out) {
    const auto bytes = readFile(folder / asked.matches[1].str());
    if (!bytes) return void(out.status = 404);
    out.set_content_provider(bytes->size(), "application/octet-stream",
                             [this, bytes = *bytes](size_t at, size_t size, httplib::DataSink& sink) {
                               const size_t most = breakAfter ? breakAfter.exchange(0) : size;
                               sink.write(bytes.data() + at, std::min(size, most));
                               sent += std::min(size, most);
                               return most >= size;  // false breaks the connection off
                             });
    if (!ranges) const_cast<httplib::Request&>(asked).ranges.clear();
  }

  httplib::Server server;
  std::thread thread;
  int port = 0;
};

class EngineCatalogue : public testing::Test {
 protected:
  FileServer server;
  SigningKey key = SigningKey::kept();
  std::string song = std::string(300'000, 'a') + "end";
  std::vector<LogEntry> entries;
  Log::Subscription subscription =
      Log::subscribe(Log::On::WritingThread, [this](const LogEntry& entry) { entries.push_back(entry); });

  void SetUp() override {
    Catalogue::trust(key.publicKey);
    Catalogue::setRemote(server.address());
    pack(song);
  }
  void TearDown() override { Catalogue::closeAll(); }

  void pack(const std::string& music) {
    writeCatalogue(server.folder,
                   {{"board", "sprite", "look", {"common"}, "a board"},
                    {"button", "sprite", "look", {"common", "small"}, "a button"},
                    {"theme", "sound", "music", {"common"}, music}},
                   key);
  }
  Path only(const Path& folder, const std::string& start) {
    for (const auto& entry : fs::directory_iterator(folder))
      if (entry.path().filename().string().starts_with(start)) return entry.path();
    return {};
  }
  void changeByte(const Path& file, int at) {
    std::string bytes = readFile(file).value();
    bytes[at] ^= 1;
    std::ofstream(file, std::ios::binary) << bytes;
  }
  static Catalogue::Task finish(Catalogue::Task task) {
    for (int64_t before = 0; !task.over(); Loop::frame(0.01f)) {
      EXPECT_GE(task.received(), before) << "the bar goes back";
      before = task.received();
    }
    return task;
  }
  std::string lastError() const { return entries.empty() ? "" : entries.back().text; }
};

TEST_F(EngineCatalogue, UpdatesDownloadsAndKeepsWhatItHas) {
  EXPECT_THAT(finish(Catalogue::checkForUpdates()).result(), ElementsAre("content"));
  EXPECT_THAT(finish(Catalogue::update()).result(), ElementsAre("board", "button", "theme"));
  EXPECT_THAT(finish(Catalogue::checkForUpdates()).result(), IsEmpty());
  EXPECT_THAT(Catalogue::list("common", "sprite"), ElementsAre("board", "button"));

  EXPECT_EQ(Catalogue::downloadSize({"small"}), 15);
  EXPECT_EQ(Catalogue::downloadSize({"common"}), int64_t(15 + song.size()));
  EXPECT_EQ(finish(Catalogue::download({"common"})).received(), int64_t(15 + song.size()));
  EXPECT_EQ(Catalogue::downloadSize({"common"}), 0);
  EXPECT_EQ(finish(Catalogue::download({"comon"})).failure(), "nothing is packed under comon");

  // The next run starts from what is there, without the server.
  Catalogue::closeAll();
  Catalogue::setRemote("http://127.0.0.1:1/");
  finish(Catalogue::initialise());
  EXPECT_EQ(*Catalogue::read("theme"), song);
  EXPECT_EQ(finish(Catalogue::checkForUpdates()).status(), TaskStatus::Failed);

  // A new song: the unchanged bundle stays, the old one goes.
  Catalogue::setRemote(server.address());
  pack("new song");
  const Path old = only(dataFolder() / "bundles", "music");
  finish(Catalogue::update());
  EXPECT_FALSE(fs::exists(old));
  EXPECT_EQ(Catalogue::downloadSize({"common"}), 8);
  EXPECT_EQ(*Catalogue::read("theme"), "new song");  // downloaded now, since it is needed
}

// The second attempt would hold up the frame.
TEST_F(EngineCatalogue, WhatIsLoadedInTheBackgroundIsAskedForOnce) {
  finish(Catalogue::update());
  int asked = 0;
  Catalogue::onLocate([&](const std::string&) { return ++asked, "http://127.0.0.1:1/"; });
  const auto song = Assets::loadLater<std::string>("theme");
  while (!song.over()) Loop::frame(0.01f);
  EXPECT_EQ(song.result(), nullptr);
  EXPECT_EQ(asked, 1);
  EXPECT_THAT(lastError(), HasSubstr("theme can't be loaded: music"));
  Catalogue::onLocate(nullptr);
}

TEST_F(EngineCatalogue, GoesOnWithABrokenOffDownload) {
  finish(Catalogue::update());
  for (const bool ranges : {true, false}) {
    server.ranges = ranges;
    server.breakAfter = 200'000;
    const auto broken = finish(Catalogue::download({"theme"}));
    EXPECT_EQ(broken.status(), TaskStatus::Failed);
    EXPECT_THAT(broken.failure(), HasSubstr("can't be downloaded"));
    EXPECT_EQ(Catalogue::downloadSize({"theme"}), int64_t(song.size()));  // half of it counts as nothing

    server.sent = 0;
    EXPECT_EQ(finish(Catalogue::download({"theme"})).status(), TaskStatus::Succeeded);
    EXPECT_EQ(*Catalogue::read("theme"), song);
    EXPECT_LT(server.sent, ranges ? song.size() - 100'000 : song.size() + 1);
    fs::remove(only(dataFolder() / "bundles", "music"));
  }
}

// Where each answer takes its time, a hundred bundles one after the other would take minutes.
TEST_F(EngineCatalogue, FetchesSixBundlesAtOnceAndKeepsThoseThatArrive) {
  std::vector<PackedFile> files;
  for (int i = 10; i < 28; ++i)
    files.push_back({str("song", i), "sound", str("album", i), {"all"}, str(song, i)});
  writeCatalogue(server.folder, files, key);
  finish(Catalogue::update());
  int asked = 0;
  Catalogue::onLocate([&](const std::string& location) { return ++asked, location; });
  const int64_t size = Catalogue::downloadSize({"all"});
  const Path spoiled = only(server.folder, "album10");  // the last one to be asked for
  changeByte(spoiled, 1000);

  const auto download = Catalogue::download({"all"});
  Loop::frame(0.01f);
  EXPECT_EQ(asked, 6);
  EXPECT_THAT(finish(download).failure(), HasSubstr("album10"));
  EXPECT_LT(Catalogue::downloadSize({"all"}), size / 2);

  changeByte(spoiled, 1000);
  EXPECT_EQ(finish(Catalogue::download({"all"})).failure(), "");
  for (const PackedFile& file : files) EXPECT_EQ(*Catalogue::read(file.address), file.bytes);
  Catalogue::onLocate(nullptr);
}

TEST_F(EngineCatalogue, WaitsForRoomOnTheDisk) {
  finish(Catalogue::update());
  {
    const FullDisk full;
    EXPECT_THAT(finish(Catalogue::download({"board"})).failure(), HasSubstr("can't be written"));
  }
  EXPECT_EQ(finish(Catalogue::download({"board"})).failure(), "");
}

TEST_F(EngineCatalogue, StartsAgainWhenTheFirstHalfIsDamaged) {
  finish(Catalogue::update());
  server.breakAfter = 200'000;
  finish(Catalogue::download({"theme"}));
  changeByte(only(dataFolder() / "bundles", "music"), 7);
  EXPECT_EQ(finish(Catalogue::download({"theme"})).status(), TaskStatus::Succeeded);
  EXPECT_EQ(*Catalogue::read("theme"), song);
}

TEST_F(EngineCatalogue, RefusesWhatWasChangedAfterPacking) {
  finish(Catalogue::update());
  changeByte(only(server.folder, "music"), 1000);
  const auto download = finish(Catalogue::download({"theme"}));
  EXPECT_EQ(download.status(), TaskStatus::Failed);
  EXPECT_THAT(download.failure(), HasSubstr("it is not what the catalogue says"));
  EXPECT_EQ(Catalogue::read("theme"), nullptr);

  // On the device, after the download: fetched anew.
  finish(Catalogue::download({"board"}));
  changeByte(only(dataFolder() / "bundles", "look"), 2);
  EXPECT_EQ(*Catalogue::read("board"), "a board");
  EXPECT_THAT(lastError(), HasSubstr("was changed after it had been packed"));
  changeByte(only(dataFolder() / "bundles", "look"), 2);
  const auto later = Assets::loadLater<std::string>("board");  // read by a thread that can't wait
  while (!later.over()) Loop::frame(0.01f);
  ASSERT_TRUE(later.result());
  EXPECT_EQ(*later.result(), "a board");

  // A changed catalogue changes nothing.
  changeByte(server.folder / "catalogue.json", 100);
  const auto update = finish(Catalogue::update());
  EXPECT_EQ(update.status(), TaskStatus::Failed);
  EXPECT_THAT(update.failure(), HasSubstr("not by the trusted key"));
  EXPECT_EQ(*Catalogue::read("button"), "a button");
}

// An old catalogue may hold what has been mended since, and another one is no content at all.
TEST_F(EngineCatalogue, RefusesAnOlderOneAndAnotherOne) {
  const Path old = dataFolder() / "old";
  fs::copy(server.folder, old);
  pack("new song");
  finish(Catalogue::update());
  const auto serve = [&](const Path& folder) {
    for (const char* file : {"catalogue.json", "catalogue.sig"})
      fs::copy_file(folder / file, server.folder / file, fs::copy_options::overwrite_existing);
    return finish(Catalogue::update()).failure();
  };
  EXPECT_THAT(serve(old), HasSubstr("a newer one has been here before"));
  Catalogue::closeAll();  // the next start
  EXPECT_THAT(serve(old), HasSubstr("a newer one has been here before"));

  renewCatalogue(old, key);  // who must go back signs it anew
  EXPECT_EQ(serve(old), "");
  writeCatalogue(dataFolder() / "package", {{"board", "sprite", "look", {}, "another"}}, key, "package");
  EXPECT_THAT(serve(dataFolder() / "package"), HasSubstr("the catalogue of something else"));
}

// A script that replaces nothing any more, for one.
TEST_F(EngineCatalogue, BringsAnEmptyFile) {
  writeCatalogue(server.folder, {{"main.txt", "txt", "scripts", {}, ""}}, key);
  finish(Catalogue::update());
  const auto script = Assets::loadLater<std::string>("main.txt");
  while (!script.over()) Loop::frame(0.01f);
  ASSERT_TRUE(script.result());
  EXPECT_EQ(*script.result(), "");
}

TEST_F(EngineCatalogue, IsNotLockedOutByADamagedNumber) {
  const Path old = dataFolder() / "old", newest = dataFolder() / "newest";
  fs::copy(server.folder, old);
  pack("new song");
  finish(Catalogue::update());
  const std::string known = readFile(newest).value();
  writeFile(newest, "9" + known.substr(1));
  EXPECT_EQ(finish(Catalogue::update()).failure(), "");
  EXPECT_EQ(readFile(newest), known);

  writeFile(newest, known.substr(0, known.find(' ')));  // as older versions have written it
  for (const char* file : {"catalogue.json", "catalogue.sig"})
    fs::copy_file(old / file, server.folder / file, fs::copy_options::overwrite_existing);
  EXPECT_THAT(finish(Catalogue::update()).failure(), HasSubstr("a newer one has been here before"));
}

TEST_F(EngineCatalogue, TakesWhatIsPackedAfterTheClockHasBeenSetBack) {
  const int64_t today = Clock::localMillis(), nextYear = today + int64_t(365 * 24 * 3600) * 1000;
  Clock::drive(nextYear);
  pack("new song");
  finish(Catalogue::update());
  Clock::setLocal(today);
  fs::remove_all(server.folder);  // another working copy knows no earlier number
  pack("old song");
  EXPECT_EQ(finish(Catalogue::update()).failure(), "");
}

TEST_F(EngineCatalogue, ADamagedPackageIsRefused) {
  const Path program = dataFolder();
  writeFile(program / "content.key", key.publicKey);
  fs::copy(server.folder, program / "Package");
  EXPECT_TRUE(Catalogue::openPackage(program));
  const Path bundle = only(program / "Package", "music");
  changeByte(bundle, 1000);
  EXPECT_FALSE(Catalogue::openPackage(program));
  EXPECT_THAT(lastError(), HasSubstr("music"));
  fs::remove(bundle);
  EXPECT_FALSE(Catalogue::openPackage(program));
}

TEST_F(EngineCatalogue, OpensLocalFoldersOfTheTrustedKeyOnly) {
  EXPECT_TRUE(Catalogue::open(server.folder));
  EXPECT_EQ(*Catalogue::read("theme"), song);
  Catalogue::closeAll();
  writeCatalogue(server.folder, {{"board", "sprite", "look", {}, "another"}},
                 SigningKey::kept(keyFolder() / "stranger.key"));
  EXPECT_FALSE(Catalogue::open(server.folder));
  EXPECT_THAT(lastError(), HasSubstr("not by the trusted key"));
  EXPECT_FALSE(Catalogue::exists("board"));
}

TEST_F(EngineCatalogue, RewritesEachLocation) {
  Catalogue::setRemote("http://nowhere.invalid/down/pack/");
  Catalogue::onLocate([this](const std::string& location) {
    return server.address() + location.substr(std::string("http://nowhere.invalid/down/pack/").size());
  });
  finish(Catalogue::update());
  EXPECT_EQ(*Catalogue::read("board"), "a board");
  Catalogue::onLocate(nullptr);
}
