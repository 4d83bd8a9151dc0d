// Clock, log, settings, secrets and HTTP.
#include <fcntl.h>
#include <gmock/gmock.h>
#include <httplib.h>
#include <netinet/in.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/wait.h>

#include <fstream>
#include <thread>

#include "engine/app.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/keystore.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "engine/sleepers.h"
#include "engine/time.h"
#include "tests/support/fullDisk.h"
#include "tests/support/peer.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

namespace fs = std::filesystem;

// --- Clock ---

TEST(EngineClock, SleepersWakeWhenTheDrivenTimeHasCome) {
  Clock::drive(1'000'000);
  std::atomic<double> slept = 0;
  std::thread sleeper([&] {
    const double began = Clock::seconds();
    Clock::sleepUntil(began + 3600);
    slept = Clock::seconds() - began;
  });
  double passed = 0;
  for (; slept == 0; passed += 60) {
    EXPECT_EQ(Clock::localMillis(), 1'000'000 + int64_t(passed * 1000));
    Clock::advance(60);
    std::this_thread::yield();
  }
  sleeper.join();
  EXPECT_GE(slept, 3600);

  const double before = Clock::seconds();
  Clock::setLocal(5);  // the player sets the device's clock back
  Clock::advance(2);
  EXPECT_EQ(Clock::localMillis(), 2005);
  EXPECT_DOUBLE_EQ(Clock::seconds(), before + 2);
}

// --- Log ---

[[gnu::noinline]] static void breaksDown(int fuel) {
  if (fuel == 0) throw std::runtime_error("no more");
}

TEST(EngineLog, ExceptionsTellWhereTheyWereThrown) {
  std::vector<LogEntry> entries;
  const auto subscription =
      Log::subscribe(Log::On::WritingThread, [&](const LogEntry& entry) { entries.push_back(entry); });
  try {
    breaksDown(int(entries.size()));
  } catch (const std::exception& problem) {
    guarded([] { throw std::logic_error("another, before the first is logged"); });
    Log::exception(problem);
  }
  ASSERT_EQ(entries.size(), 2u);
  EXPECT_EQ(entries[1].type, LogType::Exception);
  EXPECT_EQ(entries[1].text, "no more");
  EXPECT_THAT(entries[1].stack, HasSubstr("breaksDown(int)"));
}

TEST(EngineLog, ReachesItsSubscribersFromEveryThread) {
  Log::print(false);
  std::atomic<int> writing = 0;
  int delivered = 0, late = 0;
  auto here = Log::subscribe(Log::On::WritingThread, [&](const LogEntry&) {
    ++writing;
    Log::info("a subscriber may log itself");
  });
  auto main = Log::subscribe(Log::On::MainThread, [&](const LogEntry&) {
    EXPECT_TRUE(onMainThread());
    ++delivered;
  });
  {
    std::vector<std::jthread> threads;
    for (int i = 0; i < 2; ++i)
      threads.emplace_back([&] {
        for (int n = 0; n < 500; ++n) Log::warning("entry ", n);
      });
    for (int n = 0; n < 50; ++n) {  // others come and go meanwhile
      auto passing = Log::subscribe(Log::On::WritingThread, [&late](const LogEntry&) { ++late; });
      std::this_thread::yield();
      passing.reset();
      const int then = late;
      std::this_thread::yield();
      EXPECT_EQ(late, then);
    }
  }
  EXPECT_EQ(writing, 1000);
  EXPECT_EQ(delivered, 0);
  Loop::frame(0.01f);
  EXPECT_EQ(delivered, 2000);
  main.reset();
  Log::error("nobody is told");
  Loop::frame(0.01f);
  EXPECT_EQ(delivered, 2000);
}

// --- Settings and secrets ---

// Runs in a process of its own; true when it ended with that answer.
template <class F>
static bool elsewhere(F work) {
  const pid_t child = fork();
  if (child == 0) _exit(work() ? 0 : 1);
  int status = 0;
  waitpid(child, &status, 0);
  return status == 0;
}

TEST(EngineSettings, KeepValuesWithTheirTypesForTheNextRun) {
  EXPECT_TRUE(elsewhere([] {
    Settings::setInt("level", 1LL << 40);
    Settings::setFloat("volume", 0.25f);
    Settings::setText("name", "云上小镇");
    Settings::setText("gone", "x");
    Settings::remove("gone");
    EXPECT_FALSE(fs::exists(dataFolder() / "settings.json"));
    Loop::frame(0.01f);
    return true;
  }));
  struct stat info{};
  ASSERT_EQ(stat((dataFolder() / "settings.json").c_str(), &info), 0);
  EXPECT_EQ(info.st_mode & 0777, 0600u);
  EXPECT_EQ(Settings::getInt("level"), 1LL << 40);
  EXPECT_EQ(Settings::getFloat("volume"), 0.25f);
  EXPECT_EQ(Settings::getText("name"), "云上小镇");
  EXPECT_EQ(Settings::getInt("name", 7), 7);
  EXPECT_FALSE(Settings::has("gone"));
}

TEST(EngineSettings, SurviveACrashInTheMiddleOfWriting) {
  for (int round = 0; round < 20; ++round) {
    const pid_t writer = fork();
    if (writer == 0)
      for (int i = 0;; ++i) {
        const std::string text(100'000, char('a' + i % 26));
        Settings::setText("first", text);
        Settings::setText("second", text);
        Settings::save();
      }
    usleep(2000 + 500 * round);
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);
    EXPECT_TRUE(elsewhere([] {
      return Settings::getText("first") == Settings::getText("second") &&
             !fs::exists(dataFolder() / "settings.json.broken1");
    }));
  }
}

TEST(EngineSettings, OutliveADiskThatIsFullForAWhile) {
  Clock::drive(0);
  {
    const FullDisk full;
    Settings::setText("name", "云上小镇");
    Loop::frame(0.01f);
  }
  EXPECT_FALSE(fs::exists(dataFolder() / "settings.json"));
  Clock::advance(5);
  Loop::frame(0.01f);
  EXPECT_THAT(readFile(dataFolder() / "settings.json").value_or(""), HasSubstr("云上小镇"));
}

// Xlib ends the program when the screen has gone. Then the rest can't be taken down in order.
TEST(EngineSettings, KeepTheLastChangeWhenTheDesktopEnds) {
  for (const bool closing : {false, true}) {
    const pid_t game = fork();
    if (game == 0) {
      static const struct Rest {
        ~Rest() { std::abort(); }
      } rest;
      setenv("SDL_VIDEODRIVER", "dummy", 1);
      unsetenv("HEADLESS");
      const auto end = [] {
        Settings::setInt("level", Settings::getInt("level") + 1);
        std::exit(1);
      };
      Device::quitting.add(end);
      Loop::at(Phase::Draw, closing ? &App::quit : +end);
      App::open({});
      App::run();
    }
    int status = 0;
    waitpid(game, &status, 0);
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 1) << closing;
  }
  EXPECT_EQ(Settings::getInt("level"), 2);
}

TEST(EngineFiles, ADataFolderBelongsToOneProgram) {
  const int other = open((dataFolder() / "lock").c_str(), O_RDWR | O_CREAT, 0600);
  flock(other, LOCK_EX);
  EXPECT_FALSE(takeDataFolder());
  close(other);
  EXPECT_TRUE(takeDataFolder());
  EXPECT_FALSE(
      elsewhere([] { return flock(open((dataFolder() / "lock").c_str(), O_RDWR), LOCK_EX | LOCK_NB) == 0; }));
}

TEST(EngineSettings, ABrokenFileIsKeptAside) {
  std::ofstream(dataFolder() / "settings.json") << R"({"name": "half)";
  EXPECT_EQ(Settings::getText("name", "none"), "none");
  Settings::setInt("level", 2);
  Settings::save();
  EXPECT_EQ(readFile(dataFolder() / "settings.json.broken1"), R"({"name": "half)");
}

TEST(EngineKeyStore, OpensOnlyWhatItSealedItself) {
  KeyStore& store = KeyStore::current();
  const std::string sealed = store.seal("geheim 密码");
  EXPECT_EQ(store.open(sealed), "geheim 密码");
  EXPECT_EQ(store.open(store.seal("")), "");
  for (size_t i = 0; i < sealed.size(); i += 5) {
    std::string changed = sealed;
    changed[i] = changed[i] == 'A' ? 'B' : 'A';
    EXPECT_EQ(store.open(changed), std::nullopt) << i;
  }
  for (const char* foreign : {"", "plain", "AAAA", "云"}) EXPECT_EQ(store.open(foreign), std::nullopt);

  fs::remove(keyFolder() / "secrets.key");
  KeyStore::use(nullptr);  // the next one makes a key of its own
  EXPECT_EQ(KeyStore::current().open(sealed), std::nullopt);
}

// --- HTTP ---

class EngineHttp : public testing::Test {
 protected:
  httplib::Server server;
  std::string address;

  void SetUp() override {
    server.set_keep_alive_max_count(1);  // else its end waits for idle connections
    server.Get("/echo", [](const auto& asked, auto& out) { out.set_content(asked.target, "text/plain"); });
    server.Get("/missing",
               [](const auto&, auto& out) { out.status = 404, out.set_content("no", "text/plain"); });
    server.Get("/moved", [](const auto&, auto& out) { out.set_redirect("/echo"); });
    server.Get("/away", [](const auto&, auto& out) { out.set_redirect("file:///etc/passwd"); });
    server.Get("/large",
               [](const auto&, auto& out) { out.set_content(std::string(5000, 'x'), "text/plain"); });
    server.Get("/endless", [](const auto&, auto& out) {
      out.set_chunked_content_provider(
          "text/plain", [](size_t, httplib::DataSink& sink) { return sink.write("0123456789", 10), true; });
    });
    server.Get("/held", [this](const auto& asked, auto&) {
      for (++holding; !over;) Clock::holdUntil(Clock::seconds() + 1, asked.remote_port);
      --holding;
    });
    address = str("http://127.0.0.1:", server.bind_to_any_port("127.0.0.1"));
    thread = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
  }
  void TearDown() override {
    release();
    server.stop();
    thread.join();
  }
  void release() {  // the answers to /held
    over = true;
    for (; holding; std::this_thread::yield()) Clock::advance(1);
  }
  static HttpAnswer finish(const HttpCall& call) {
    while (!call.over()) Loop::frame(0.01f);
    return call.result();
  }

 private:
  std::atomic<int> holding = 0;
  std::atomic<bool> over = false;
  std::thread thread;
};

// What arrives at a socket, to the last byte.
static std::string sentOverTheWire(HttpRequest request) {
  const int door = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in place{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof place;
  bind(door, reinterpret_cast<sockaddr*>(&place), size);
  getsockname(door, reinterpret_cast<sockaddr*>(&place), &size);
  listen(door, 1);
  request.url = str("http://127.0.0.1:", ntohs(place.sin_port), "/echo");
  std::string text(10'000, '\0');
  std::jthread server([&] {
    const int guest = accept(door, nullptr, nullptr);
    text.resize(size_t(read(guest, text.data(), text.size())));
    const std::string_view reply = "HTTP/1.1 204 None\r\n\r\n";
    EXPECT_EQ(write(guest, reply.data(), reply.size()), ssize_t(reply.size()));
    close(guest);
  });
  HttpCall call = Http::send(request);
  call.wait();
  server.join();
  close(door);
  EXPECT_EQ(call.result().status, 204);
  return text.substr(0, text.find("Host:")) + text.substr(text.find("Accept:"));
}

TEST(EngineHttpRequest, CarriesWhatWasGivenAndNothingElse) {
  const HttpHeaders headers{{"Authorization", ""}, {"trace", "{}"}, {"Content-Type", "application/json"}};
  const std::string lines = "Authorization:\r\ntrace: {}\r\nContent-Type: application/json\r\n";
  for (const char* method : {"GET", "POST", "PUT"})
    EXPECT_EQ(sentOverTheWire({"", method, headers, "文"}),
              str(method, " /echo HTTP/1.1\r\nAccept: */*\r\n", lines, "Content-Length: 3\r\n\r\n文"));
  EXPECT_EQ(sentOverTheWire({""}), "GET /echo HTTP/1.1\r\nAccept: */*\r\n\r\n");
  EXPECT_FALSE(
      Http::send({"http://127.0.0.1:1/", "GET", {{"trace", "a\r\nAuthorization: b"}}}).result().ok());
}

TEST_F(EngineHttp, TellsAFailedConnectionFromAStatus) {
  HttpRequest picture(address + "/moved");
  EXPECT_EQ(finish(Http::send(picture)).status, 302) << "headers and body go where nobody has looked";
  picture.redirects = true;
  EXPECT_EQ(finish(Http::send(picture)).body, "/echo");
  const auto missing = finish(Http::send({address + "/missing"}));
  EXPECT_TRUE(missing.error.empty());
  EXPECT_EQ(missing.status, 404);
  EXPECT_EQ(missing.body, "no");
  struct Case {
    std::string url;
    int64_t limit;
    std::string error;
  };
  for (const Case& one : std::vector<Case>{{"http://127.0.0.1:1/", 100, "connect"},
                                           {"file:///etc/passwd", 100, "\"file\""},
                                           {address + "/away", 100, "\"file\""},
                                           {address + "/large", 4999, "larger than 4999"},
                                           {address + "/endless", 100'000, "larger than 100000"}}) {
    HttpRequest request(one.url);
    request.limit = one.limit;
    request.redirects = true;
    const HttpAnswer answer = finish(Http::send(request));
    EXPECT_FALSE(answer.ok());
    EXPECT_THAT(answer.error, HasSubstr(one.error)) << one.url;
  }
}

TEST_F(EngineHttp, AsksThisMachineDirectlyWhateverProxyThereIs) {
  setenv("http_proxy", "http://127.0.0.1:1", 1);
  setenv("no_proxy", "example.com", 1);
  EXPECT_EQ(finish(Http::send({address + "/echo"})).body, "/echo");
}

TEST_F(EngineHttp, GivesUpWhereNobodyAnswersTheCall) {
  const DeafPort deaf;
  HttpRequest request(str("http://127.0.0.1:", deaf.port, "/"));
  request.silence = 1;
  HttpCall call = Http::send(request);
  const auto begun = std::chrono::steady_clock::now();
  call.wait();
  EXPECT_FALSE(call.result().ok());
  EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(10))
      << "as long as others are waited for";
}

TEST_F(EngineHttp, GivesUpByTheDrivenClock) {
  Clock::drive(0);
  HttpRequest request(address + "/held");
  request.timeout = 10;
  const HttpCall call = Http::send(request);
  int seconds = 0;
  for (; !call.over() && seconds < 100; ++seconds) {
    Clock::advance(1);
    Loop::frame(1);
  }
  EXPECT_EQ(seconds, 10);
  EXPECT_THAT(call.result().error, HasSubstr("no answer within 10 seconds"));
  release();
  // What is answered at once is there after one frame.
  const HttpCall quick = Http::send({address + "/echo"});
  Loop::frame(0.01f);
  EXPECT_TRUE(quick.over());
}

class WebAsker : public Component {
 public:
  std::string got;
  HttpCall pending;

  Routine ask(std::string url) {
    const HttpAnswer answer = co_await Http::send({url});
    got = answer.body;
  }
  void askAndWait(const std::string& url) { pending = Http::send({url}, *this); }
  static void members(Class&);
};
MEMBERS(WebAsker, Component, got)

TEST_F(EngineHttp, AnswersARoutineAndEndsWithItsOwner) {
  auto& asker = Scene::root().addChild("asker").add<WebAsker>();
  asker.ask(address + "/echo");
  while (asker.got.empty()) Loop::frame(0.01f);
  EXPECT_EQ(asker.got, "/echo");

  asker.askAndWait(address + "/held");
  const HttpCall pending = asker.pending;
  Loop::frame(0.01f);
  EXPECT_FALSE(pending.over());
  asker.object().destroy();
  Loop::frame(0.01f);
  EXPECT_EQ(pending.result().error, "cancelled");
}
