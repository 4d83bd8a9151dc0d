#pragma once

#include <string>

#include "net/msgId.h"

class Class;
namespace Message {
class MessageEvent;
}

// What the last login has brought: the game server's address, and the token that opens it. Reconnects need
// it long after the login window has gone.
struct LoginSession {
  inline static std::string token;
  inline static std::string nettyUrl;
  inline static int nettyPort = 0;

  // After every acknowledgement, that of a reconnect too.
  static void SendLoginMessage();
  // Hears the login's reply and the unlock levels, for the whole run.
  static void initListener();
  static void onDataRes(MSG msg, const Message::MessageEvent& messageEvent);
  static void LoginRes(const Message::MessageEvent& messageEvent);
  static void members(Class&);

 private:
  static void accepted(bool reconnect);
  static void refused(int state);
};
