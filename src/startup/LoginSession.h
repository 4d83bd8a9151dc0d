#pragma once

#include <string>

// What the last login has brought: the game server's address, and the token that opens it. Reconnects need
// it long after the login window has gone.
struct LoginSession {
  inline static std::string token;
  inline static std::string nettyUrl;
  inline static int nettyPort = 0;
};
