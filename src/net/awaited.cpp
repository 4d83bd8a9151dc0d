#include "net/awaited.h"

#include <google/protobuf/message.h>

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "engine/time.h"
#include "net/ClientSocket.h"
#include "net/NetManager.h"
#include "net/answered.h"
#include "net/msg.h"
#include "net/news.h"
#include "net/sendOnce.h"
#include "protocol/idOf.h"

namespace {

constexpr double patience = 12;  // seconds, without those in which the game has stood still

}  // namespace

struct Net::Awaited::Request {
  Request(int number, std::vector<MSG::Id> answers) : number(number), answers(std::move(answers)) {}

  const int number;
  const std::vector<MSG::Id> answers;
  const std::weak_ptr<ClientSocket> line = Connection::socket();
  const double until = Time::now + patience;
  const int keepAlives = Connection::socket()->keepAlives();  // that went out ahead of it
  mutable int64_t answeredIn = never;                         // a frame
  static constexpr int64_t never = INT64_MAX;
  inline static std::vector<std::weak_ptr<const Request>> all;

  bool openOn(const ClientSocket& socket) const {
    return line.lock().get() == &socket && (Time::now < until || socket.silent());
  }
  // News and refusals bear no number. The server answers in turn, so that a later answer tells of this
  // request, too, such as a list that was asked for behind it.
  bool isAnsweredBy(MSG id) const {
    return (!answeredRequest || answeredRequest >= number) &&
           (id == MSG::TipRes || std::ranges::count(answers, id));
  }
  // Many answers come as news, and look like those that nobody has asked for.
  bool isInDoubt(const ClientSocket& socket) const {
    return openOn(socket) && answeredIn == never && socket.answeredKeepAlives() <= keepAlives;
  }
};

void Net::Awaited::heard(MSG id) {
  for (const auto& one : Request::all)
    if (const auto open = one.lock(); open && open->isAnsweredBy(id))
      open->answeredIn = std::min(open->answeredIn, Time::frame);
}

// What an answer changes on the screen comes with the next frame.
bool Net::Awaited::waits() const {
  const auto socket = sent ? sent->line.lock() : nullptr;
  return socket && socket->isConnected() && sent->openOn(*socket) && Time::frame <= sent->answeredIn;
}

bool Net::Awaited::any(const ClientSocket& line) {
  return std::ranges::any_of(Request::all, [&](const auto& one) {
    const auto request = one.lock();
    return request && request->isInDoubt(line);
  });
}

bool Net::Awaited::send(const google::protobuf::Message& message, std::initializer_list<MSG::Id> answers) {
  if (waits() || !Net::mayBegin()) return false;
  const int number = Connection::socket()->sendNumbered(idOf(message), message);
  if (!number) return false;
  sent = std::make_shared<Request>(number, answers);
  std::erase_if(Request::all, [](const auto& one) { return one.expired(); });
  Request::all.push_back(sent);
  return true;
}

bool Net::sendOnce(const google::protobuf::Message& message, std::initializer_list<MSG::Id> answers) {
  static std::map<std::pair<int, std::string>, Awaited> requests;
  return requests[{idOf(message), message.SerializeAsString()}].send(message, answers);
}
