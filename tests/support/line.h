#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

// The way from the game to its server, which can be cut: what is on it is lost, half a message as well.
class Line {
 public:
  explicit Line(int serverPort) : serverPort(serverPort) {
    sockaddr_in address = here(0);
    socklen_t size = sizeof address;
    bind(listening, reinterpret_cast<sockaddr*>(&address), size);
    listen(listening, 4);
    getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    thread = std::jthread([this](std::stop_token over) { carry(over); });
  }
  ~Line() {
    thread = {};
    cut();
    close(listening);
  }

  int port = 0;

  void cut() {
    std::lock_guard hold(lock);
    for (const Call& call : calls) {
      close(call.game);
      close(call.server);
    }
    calls.clear();
  }

 private:
  struct Call {
    int game, server;
  };

  static sockaddr_in here(int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
  }

  void carry(const std::stop_token& over) {
    while (!over.stop_requested()) {
      pollfd waiting{listening, POLLIN, 0};
      if (poll(&waiting, 1, 0) == 1) take();
      if (!carryAll()) std::this_thread::sleep_for(std::chrono::microseconds(50));
    }
  }

  void take() {
    const Call call{accept(listening, nullptr, nullptr), socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)};
    const sockaddr_in address = here(serverPort);
    connect(call.server, reinterpret_cast<const sockaddr*>(&address), sizeof address);
    std::lock_guard hold(lock);
    calls.push_back(call);
  }

  bool carryAll() {
    std::lock_guard hold(lock);
    bool moved = false;
    std::erase_if(calls, [&](const Call& call) {
      const bool stands = carry(call.game, call.server, moved) && carry(call.server, call.game, moved);
      if (!stands) close(call.game), close(call.server);
      return !stands;
    });
    return moved;
  }

  // False when one of them has hung up.
  static bool carry(int from, int to, bool& moved) {
    char bytes[65536];
    const ssize_t count = recv(from, bytes, sizeof bytes, MSG_DONTWAIT);
    if (count == 0) return false;
    if (count < 0) return errno == EAGAIN;
    moved = true;
    return send(to, bytes, size_t(count), MSG_NOSIGNAL) == count;
  }

  const int serverPort;
  const int listening = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  std::mutex lock;  // of the calls
  std::vector<Call> calls;
  std::jthread thread;
};
