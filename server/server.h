#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "archive.h"

// Each feature keeps its own part of what the server knows: player.of<Bag>(), server.of<Notices>(). What a
// feature says to last (lasting.h) comes from the archive and goes there, if there is one.
class Parts {
 public:
  explicit Parts(std::shared_ptr<Archive> archive, int owner = 0)
      : archive(std::move(archive)), owner(owner) {}

  template <class T>
  T& of() {
    (void)isPart<T>;
    Part& part = parts[&place<T>];
    if (!part.value) {
      part.value = std::make_shared<T>();
      if (archive) part.record = archive->open(owner, &place<T>, part.value.get());
    }
    if (part.record) archive->touch(*part.record);
    return *static_cast<T*>(part.value.get());
  }

  // Tells types apart even where two features give theirs the same name.
  template <class T>
  inline static const char place = 0;

 protected:
  const std::shared_ptr<Archive> archive;  // none when nothing has to last

 private:
  struct Part {
    std::shared_ptr<void> value;
    Archive::Record* record = nullptr;
  };
  template <class T>
  inline static const bool isPart = Archive::isPart(&place<T>);

  const int owner;
  std::map<const void*, Part> parts;
};

// What the server knows of one player.
class Player : public Parts {
 public:
  Player(std::shared_ptr<Archive> archive, int id);
  const int id;
  std::string& name;
};

// A request to the HTTP side, and what is answered.
struct WebRequest {
  std::string method, path, body;
  std::map<std::string, std::string> query, headers;  // header names in lower case
};
struct WebAnswer {
  std::string body;
  int status = 200;
  std::string type = "application/json;charset=utf-8";
  size_t breakAfter = 0;  // bytes after which the connection breaks off; 0 for never
};

class Game;

// The local server: it stands in for the outside world, so that the client can be played and tested.
class Server : public Parts {
 public:
  struct Options {
    int webPort = 0;                  // 0 takes a free one
    std::string content;              // the folder with the packed catalogue
    std::filesystem::path file = {};  // for what lasts; without one the server forgets everything
    bool anew = false;                // begins with an empty file, and keeps the old one beside it
  };
  explicit Server(Options options);
  ~Server();

  std::string address() const;  // "http://127.0.0.1:port"

  Game& game();  // the game connection

  // Seconds that every answer is held back. Those to requests that came together come together.
  void setDelay(double seconds);
  double delay() const;
  // By the clock's seconds, or until the server ends; for the port that has asked.
  void holdUntil(double moment, int asker);
  // What a path answers in place of its handler; without an answer the handler is asked again. A status of 0
  // breaks the connection off.
  void answerInstead(const std::string& path, std::optional<WebAnswer> answer);
  // The server's own time: the clock's, moved by this many seconds. It is never set back by more than a day
  // behind what a player has seen.
  void setAhead(double seconds);
  int64_t millis() const;
  void played();  // somebody has, at this time

  Player& player(int id);
  // Everything that touches a player holds this.
  std::recursive_mutex& lock();
  // Does what somebody has asked for. It is written down before anybody hears of it; if it fails, it hasn't
  // happened.
  void serve(const std::function<void()>& request);
  // Says something to clients, once what is being served now has been written down.
  void say(std::function<void()> news);

  // Files the answer to a path, from a static initialiser beside the feature. A path that ends in "/" stands
  // for all below it.
  using WebHandler = std::function<WebAnswer(Server&, const WebRequest&)>;
  static bool web(const std::string& path, WebHandler handler);

 private:
  void followClock();

  struct Inside;
  std::unique_ptr<Inside> inside;
};
