#pragma once

#include <arpa/inet.h>
#include <google/protobuf/message.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/sleepers.h"
#include "engine/time.h"
#include "game/General.pb.h"
#include "net/msg.h"
#include "protocol/idOf.h"

// A second player with a connection of his own. To be made before the client connects, which the test waits
// for.
class OtherPlayer {
 public:
  OtherPlayer(int port, const std::string& token) : line(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address);
    const int on = 1;
    setsockopt(line, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    protocol::LoginReq login;
    login.set_token(token);
    send(login);
    send(protocol::LoginWorldReq());
  }
  ~OtherPlayer() { leave(); }
  void leave() {
    if (line >= 0) close(line);
    line = -1;
  }

  int port() const {  // by which the server knows him
    sockaddr_in own{};
    socklen_t size = sizeof own;
    getsockname(line, reinterpret_cast<sockaddr*>(&own), &size);
    return ntohs(own.sin_port);
  }

  // What the test goes on with, the server has done: the client hears of it in the next frame.
  void send(const google::protobuf::Message& message) {
    post(message);
    hear();
  }
  void post(const google::protobuf::Message& message) {
    const std::string body = message.SerializeAsString();
    std::string frame(1, char(0x7F));
    for (const uint32_t number : {uint32_t(++sequence), uint32_t(idOf(message)), uint32_t(body.size())})
      append(frame, number);
    ::send(line, (frame + body).data(), frame.size() + body.size(), MSG_NOSIGNAL);
  }

  // A request by its name, with its fields as text: ask("PortSendReq", "buildingId: 5 portId: 1").
  void ask(const std::string& name, const std::string& fields) {
    const auto request = made(name);
    ASSERT_TRUE(request && google::protobuf::TextFormat::ParseFromString(fields, request.get())) << name;
    post(*request);
  }
  // What has come since the last look, a line for each message.
  std::string news() {
    hear();
    std::string text;
    for (const auto& [id, body] : std::exchange(messages, {})) {
      const std::string name = ids().FindValueByNumber(id)->name().substr(3);
      const auto message = made(name);
      if (message) message->ParseFromString(body);
      text += name + " " + (message ? message->ShortDebugString() : "") + "\n";
    }
    return text;
  }

  // All messages of a kind that have come.
  template <class M>
  std::vector<M> heard(int id) {
    hear();
    std::vector<M> found;
    for (const auto& [type, body] : messages)
      if (type == id) found.emplace_back().ParseFromString(body);
    return found;
  }

  // A message by its name; none for one that there isn't.
  static std::unique_ptr<google::protobuf::Message> made(const std::string& name) {
    const auto* type =
        google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName("protocol." + name);
    auto* factory = google::protobuf::MessageFactory::generated_factory();
    return std::unique_ptr<google::protobuf::Message>(type ? factory->GetPrototype(type)->New() : nullptr);
  }

 private:
  static const google::protobuf::EnumDescriptor& ids() {
    return *google::protobuf::DescriptorPool::generated_pool()->FindEnumTypeByName("protocol.MSG");
  }
  static void append(std::string& out, uint32_t number) {
    for (int shift = 24; shift >= 0; shift -= 8) out += char(number >> shift);
  }
  static uint32_t read(const std::string& bytes, size_t at) {
    uint32_t number = 0;
    for (size_t i = 0; i < 4; ++i) number = number << 8 | uint8_t(bytes[at + i]);
    return number;
  }

  // All that the server has said until now: it answers one request after the other.
  void hear() {
    using namespace std::chrono;
    const auto end = steady_clock::now() + 60s;
    post(protocol::AckReq());
    char buffer[65536];
    for (pollfd asked{line, POLLIN, 0}; !acknowledged();) {
      if (steady_clock::now() > end) return void(ADD_FAILURE() << "the server answers nothing");
      if (Clock::holds()) Clock::advance(0.05);  // on a slow line, and nobody else moves the time
      if (poll(&asked, 1, 10) != 1) continue;
      const ssize_t count = recv(line, buffer, sizeof buffer, 0);
      if (count <= 0) break;
      received.append(buffer, count);
      cut();
    }
  }
  bool acknowledged() {  // other news may have come right behind it
    return std::erase_if(messages, [](const auto& one) { return one.first == MSG::AckRes; }) > 0;
  }
  void cut() {
    constexpr size_t header = 13;
    while (received.size() >= header && received.size() >= header + read(received, 9)) {
      const size_t end = header + read(received, 9);
      if (received[0] == char(0x7F))
        messages.emplace_back(read(received, 5), received.substr(header, end - header));
      else
        for (size_t at = header + 2; at + 8 <= end; at += 8 + read(received, at + 4))
          messages.emplace_back(read(received, at), received.substr(at + 8, read(received, at + 4)));
      received.erase(0, end);
    }
  }

  int line, sequence = 0;
  std::string received;
  std::vector<std::pair<int, std::string>> messages;
};
