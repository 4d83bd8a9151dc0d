#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <string>
#include <string_view>

// The server's end of one connection. It hears and says exactly what a test wants.
class Peer {
 public:
  Peer() : listening(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(listening, reinterpret_cast<sockaddr*>(&address), size);
    listen(listening, 1);
    getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
  }
  ~Peer() {
    hangUp();
    close(listening);
  }

  int port = 0;

  void answer() {  // whoever calls
    hangUp();
    line = accept(listening, nullptr, nullptr);
    const timeval patience{1, 0};  // with a client that doesn't read
    setsockopt(line, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
  }
  void hangUp() {
    if (line >= 0) close(line);
    line = -1;
  }
  void say(std::string_view bytes) {
    while (!bytes.empty()) {
      const ssize_t count = send(line, bytes.data(), bytes.size(), MSG_NOSIGNAL);
      if (count <= 0) return;
      bytes.remove_prefix(count);
    }
  }
  std::string hear() {  // all that comes until there is silence
    std::string heard;
    char buffer[4096];
    for (pollfd asked{line, POLLIN, 0}; poll(&asked, 1, 50) == 1;) {
      const ssize_t count = recv(line, buffer, sizeof buffer, 0);
      if (count <= 0) break;
      heard.append(buffer, count);
    }
    return heard;
  }

 private:
  const int listening;
  int line = -1;
};

// A port like a line that swallows packets: whoever calls hears nothing, not even a refusal.
class DeafPort {
 public:
  DeafPort() {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(sockets[0], reinterpret_cast<sockaddr*>(&address), size);
    listen(sockets[0], 0);
    getsockname(sockets[0], reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    // They take all places of those who wait.
    for (const int caller : {sockets[1], sockets[2]}) {
      connect(caller, reinterpret_cast<sockaddr*>(&address), size);
      pollfd asked{caller, POLLOUT, 0};
      poll(&asked, 1, 50);
    }
  }
  ~DeafPort() {
    for (const int one : sockets) close(one);
  }

  int port = 0;

 private:
  static int open() { return socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0); }
  const int sockets[3] = {open(), open(), open()};
};
