#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <thread>

#include "engine/component.h"
#include "engine/lap.h"
#include "net/msgId.h"

namespace Net {

class ClientSocket;

// What is known of the game connection, on whatever thread and whatever scene is there.
struct Connection {
  // The server's clock when it last told its time, and the local one then; seconds since 1970.
  inline static std::atomic<int64_t> serverTime = 0, localTime = 0;
  static int64_t now();  // the server's time

  static std::shared_ptr<ClientSocket> socket();  // none before the first connect and after a logout
  static void setSocket(std::shared_ptr<ClientSocket> socket);
  static void members(Class&);
};

// Keeps the one connection to the game server: connects, keeps it alive, reconnects, and ends the player's
// login when the server says so or when all attempts have failed.
class NetManager : public Component {
 public:
  inline static Ref<NetManager> instance;
  static Ref<NetManager> getInstance();
  inline static auto &serverTime = Connection::serverTime, &localTime = Connection::localTime;
  static std::shared_ptr<ClientSocket> mSocket() { return Connection::socket(); }

  // Opens a new connection, which stands or has failed when connecting() is false again. False for what is no
  // address.
  bool connect(std::string ip, int port);
  bool connecting() const { return opening; }
  bool dialling() const;  // tests: its thread is still at it
  void AbortThread();     // ends the old connection completely: nothing of it reaches the game any more
  void SendMsg(MSG msgType, Value msg);  // for scripts, which give a table of fields
  static void tryCheckNetState();        // a keep-alive at once, when the player is in the game
  bool struggles() const;                // the connection is lost, and some attempts have failed
  void toForceLogout();                  // the server has ended the login: no more reconnects
  void end(const std::string& why);      // likewise; the player confirms it
  void foreLogoutOther();
  void forceLogout();
  void logout(bool withclose);
  void onLogout(std::function<void()> outaction);
  void ToCloseTest();     // tests: the connection is lost
  void virtualOutTime();  // tests: the connection looks idle

  float gameTime = 0;
  bool inGame = false;
  bool tryReconnect = false;  // the next login is that of a reconnect
  bool inDoubt = false;       // the line broke before the server had answered to something

  void created() override;
  void frame(float seconds) override;
  void destroyed() override;
  static void members(Class&);

 private:
  void opened();
  void keepAlive(float seconds);
  void reconnect(float seconds);
  void giveUp();
  void endLost();
  Routine endSoon();

  std::function<void()> onLogoutCallback;
  std::string tempip;
  int tempport = 0;
  int retrynum = 0;      // attempts since the server was last heard
  float retrytime = 0;   // seconds since then, or since the last attempt
  float time = 0;        // since the last keep-alive
  Lap lap;               // these seconds go on in a pause
  bool opening = false;  // the socket's thread connects
  bool waiting = false;  // a forced logout is under way
  bool tologout = false;
  std::weak_ptr<void> question;             // which tells the player that it has ended
  std::shared_ptr<ClientSocket> listening;  // what the thread listens to
  std::thread listenerThread;
};

}  // namespace Net
