/*
 * Holds one TCP connection to the game server, numbers the requests and keeps a copy of each until
 * it is answered, so that it can be sent again. ConnectServer comes first; listen then reads until
 * the connection ends, passing the bytes to netUtil. Senders and the reader share the pool of kept
 * requests under poolLock, while sendLock keeps frames whole and their numbers in order. Where
 * both locks are needed, sendLock is taken first; the other order could block two threads for
 * good.
 */
#include "net/ClientSocket.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <vector>

#include "core/OrlDebug.h"
#include "core/chance.h"
#include "engine/hotfix.h"
#include "engine/time.h"
#include "game/General.pb.h"
#include "net/MessageHandlerManager.h"
#include "net/MsgManager.h"
#include "net/answered.h"
#include "net/messageValue.h"

MEMBERS(Net::ClientSocket, void, ConnectServer, Close, isConnected,
        (SendMessage, bool(int, const google::protobuf::Message&), bool(const MessageGroup&)), checkNetState,
        toResendTempMsg, clearTempMsg, virtualOutTime)

namespace {

constexpr std::chrono::seconds patience{5};  // for which connecting or sending may hold up the game
// In seconds, like now().
constexpr int64_t idleLimit = 180, loginLimit = 12;
constexpr int unansweredKeepAlives = 5;

int64_t now() {
  return Clock::evenMillis() / 1000;
}

using Moment = std::chrono::steady_clock::time_point;

Moment patienceEnds() {
  return std::chrono::steady_clock::now() + patience;
}

// Whether the socket becomes ready for writing in time. Looks up now and then whether anybody still wants it.
bool writable(int descriptor, Moment end, const std::atomic<bool>& closed) {
  using namespace std::chrono;
  // Short waits let a Close from another thread end the waiting within about 20 ms, instead of
  // after the full patience.
  constexpr milliseconds glance{20};
  pollfd asked{descriptor, POLLOUT, 0};
  int ready = 0;
  while (ready <= 0 && !closed && steady_clock::now() < end) {
    ready = poll(&asked, 1, int(glance.count()));
    if (ready < 0 && errno != EINTR) return false;
  }
  // poll also reports a socket as ready when it has failed, so the error bits must be looked at.
  // After a time-out or a Close, ready isn't 1.
  return ready == 1 && !(asked.revents & (POLLERR | POLLHUP));
}

// The family doubles as the sign of a valid address: it stays 0 unless both port and numeric IP
// are good. Port 70000 is cut to 4464 by the cast, but the range check leaves the family at 0.
sockaddr_in addressOf(const std::string& ip, int port) {
  sockaddr_in address{};
  address.sin_port = htons(uint16_t(port));
  if (port > 0 && port <= 65535 && inet_pton(AF_INET, ip.c_str(), &address.sin_addr) == 1)
    address.sin_family = AF_INET;
  return address;
}

}  // namespace

Net::ClientSocket::~ClientSocket() {
  if (descriptor >= 0) ::close(descriptor);
}

bool Net::ClientSocket::isAddress(const std::string& ip, int port) {
  return addressOf(ip, port).sin_family == AF_INET;
}

// An open socket, or -1 with errno.
int Net::ClientSocket::open(const sockaddr_in& address) {
  // Non-blocking, so that connect returns at once and writable can limit the wait.
  const int made = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  if (made < 0) return -1;
  const int on = 1;
  // Small frames go out at once instead of waiting to be joined with later ones.
  setsockopt(made, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  const int begun = connect(made, reinterpret_cast<const sockaddr*>(&address), sizeof address);
  if (begun == 0 || (errno == EINPROGRESS && writable(made, patienceEnds(), closed))) return made;
  int error = 0;
  socklen_t size = sizeof error;
  getsockopt(made, SOL_SOCKET, SO_ERROR, &error, &size);
  ::close(made);
  // Set after the socket is closed, since closing may change errno. Where the socket has no error
  // to tell, as when patience ran out, it counts as a time-out.
  errno = error ? error : ETIMEDOUT;
  return -1;
}

bool Net::ClientSocket::ConnectServer(const std::string& ip, int port) {
  HOTFIX_VALUE(this, ip, port);
  if (!isAddress(ip, port)) throw std::invalid_argument("the game server's address is no numeric one");
  descriptor = open(addressOf(ip, port));
  if (descriptor < 0) {
    OrlDebug::Log(str("连接服务器失败", std::strerror(errno)));
  } else {
    reconnectMode = false;
    since = now();
    IsConnected = true;
    // A Close during connecting found IsConnected false and left the socket alone, so it is done
    // again here.
    if (closed) Close();  // meanwhile
    OrlDebug::Log(str("连接服务器成功,:ip:", ip, ",port:", port));
  }
  // Set after success and failure alike, once IsConnected has its value.
  tried = true;
  return IsConnected;
}

// The socket itself stays open until nobody uses this connection any more, so that its number can't come to
// mean another one.
void Net::ClientSocket::Close() {
  HOTFIX(this);
  closed = true;
  // The exchange lets one caller through, so that the reader and a sender may both call Close.
  if (!IsConnected.exchange(false)) return;
  OrlDebug::Log("CloseConntect");
  // Wakes a listen that is waiting in poll, which has no time limit of its own.
  shutdown(descriptor, SHUT_RDWR);
}

// --- Sending ---

bool Net::ClientSocket::SendMessage(int typeId, const google::protobuf::Message& msg) {
  HOTFIX_VALUE(this, typeId, msg);
  if (!IsConnected) return false;
  if (typeId == MSG::KeepAliveClientReq) return sendKeepAlive(msg);
  std::lock_guard hold(sendLock);
  // A copy of its own, because the request may be sent again after the caller's message has
  // changed or gone.
  std::shared_ptr<google::protobuf::Message> kept(msg.New());
  kept->CopyFrom(msg);
  const int number = msgBaseId;
  updateTempMsg({number, typeId, std::move(kept), {}});  // first, for the answer may be quick
  write(NetUtil::ceateC2SData(typeId, msg, number));
  OrlDebug::Log("发送消息：" + MSG(typeId).name());
  // False if write had to close the connection.
  return IsConnected;
}

// Keep-alives aren't kept, and their numbers leave gaps of chance.
bool Net::ClientSocket::sendKeepAlive(const google::protobuf::Message& msg) {
  // Five may go unanswered; the sixth finds the count at 5 and closes. A message of whatever kind
  // from the server sets it back to 0.
  if (waitBackNum++ >= unansweredKeepAlives) {
    Close();
    return false;
  }
  std::lock_guard hold(sendLock);
  ++keepAlivesSent;
  write(NetUtil::ceateC2SData(MSG::KeepAliveClientReq, msg, msgBaseId));
  advance(chance(1, 4));
  return IsConnected;
}

// The server expects no more of it, so that nothing is kept either.
void Net::ClientSocket::answerProbe() {
  std::lock_guard hold(sendLock);
  write(NetUtil::ceateC2SData(MSG::KeepLive, protocol::KeepAlive(), msgBaseId));
  advance(1);
}

bool Net::ClientSocket::SendMessage(const MessageGroup& msgs) {
  HOTFIX_VALUE(this, msgs);
  if (!IsConnected) return false;
  if (silent()) return true;
  std::lock_guard hold(sendLock);
  const int number = msgBaseId;
  // The empty message pointer marks a group, and sendAgain chooses the frame's form by it.
  updateTempMsg({number, 0, nullptr, msgs});
  write(NetUtil::getMsgC2SData(msgs, number));
  std::string names;
  for (const auto& [id, message] : msgs) names += (names.empty() ? "" : ",") + MSG(id).name();
  OrlDebug::Log("发送消息包： " + names);
  return IsConnected;
}

int Net::ClientSocket::sendNumbered(int typeId, const google::protobuf::Message& msg) {
  // Stays 0 when nothing was kept, as for a keep-alive or without a connection.
  sentNumber = 0;
  SendMessage(typeId, msg);
  return sentNumber;
}

void Net::ClientSocket::sendAgain(int number) {
  std::lock_guard hold(sendLock);
  TempMsg one;
  {
    std::lock_guard pool(poolLock);
    const auto found = tempMsgPool.find(number);
    if (found == tempMsgPool.end() || !IsConnected || silent()) return;
    // Copied so that poolLock is free during the write, which may wait for seconds while the
    // reader needs the pool. The number stays the same, so that the answer still finds its
    // request.
    one = found->second;
  }
  write(one.msg ? NetUtil::ceateC2SData(one.msgType, *one.msg, number)
                : NetUtil::getMsgC2SData(one.msgDic, number));
}

bool Net::ClientSocket::awaitsAnswer(int number) {
  std::lock_guard pool(poolLock);
  return tempMsgPool.contains(number);
}

void Net::ClientSocket::toResendTempMsg() {
  std::vector<int> numbers;
  {
    // The numbers are noted first, because sendAgain takes both locks itself. A request answered
    // in the meantime is skipped there.
    std::lock_guard pool(poolLock);
    for (const auto& [number, one] : tempMsgPool) numbers.push_back(number);
  }
  for (const int number : numbers) sendAgain(number);
}

void Net::ClientSocket::clearTempMsg() {
  // Both locks, because the kept requests and the numbering start afresh together.
  std::lock_guard hold(sendLock);
  std::lock_guard pool(poolLock);
  tempMsgPool.clear();
  msgBaseId = 0;
}

// The caller must hold sendLock, or two frames could mix. The socket may take a part, say 600 of
// 1000 bytes, and the loop goes on with the other 400. If it stays full past the one time limit
// for the frame, the connection is closed, since the server couldn't read on after half a frame.
void Net::ClientSocket::write(const std::string& frame) {
  std::string_view left = frame;
  const Moment end = patienceEnds();
  sentBytes += frame.size();
  while (!left.empty() && IsConnected) {
    // MSG_NOSIGNAL turns a broken connection into an error; otherwise the signal could end the
    // process.
    const ssize_t written = ::send(descriptor, left.data(), left.size(), MSG_NOSIGNAL);
    if (written > 0)
      left.remove_prefix(written);
    else if (errno == EINTR)
      continue;
    else if (errno != EAGAIN || !writable(descriptor, end, closed))
      Close();
  }
}

void Net::ClientSocket::updateTempMsg(TempMsg sent) {
  Hotfix::acted();
  std::lock_guard pool(poolLock);
  sentNumber = sent.id;
  tempMsgPool[sent.id] = std::move(sent);
  advance(1);
}

// Through the whole range of numbers, if need be.
void Net::ClientSocket::advance(int step) {
  // Unsigned, so that the step past 2147483647 is defined: it leads to -2147483648 and up through
  // the negative numbers towards 0.
  msgBaseId = int(uint32_t(msgBaseId) + step);
  if (msgBaseId == 0) msgBaseId = 5;  // 0 stands for no request
}

// --- Receiving ---

void Net::ClientSocket::listen() {
  std::vector<char> buffer(2 << 20);
  while (IsConnected) {
    const ssize_t count = recv(descriptor, buffer.data(), buffer.size(), 0);
    // Nothing to read yet. The wait ends with new bytes or with the shutdown in Close.
    if (count < 0 && (errno == EAGAIN || errno == EINTR)) {
      pollfd asked{descriptor, POLLIN, 0};
      poll(&asked, 1, -1);
      continue;
    }
    if (count <= 0) break;  // the server has gone
    const bool followed = netUtil.readS2CPacket({buffer.data(), size_t(count)}, *this);
    handledBytes += count;
    if (followed && !Tarn::MsgManager::flooded()) continue;
    OrlDebug::LogWarning(followed ? "the server floods the game"
                                  : "the server's bytes are no frames any more");
    break;
  }
  // Reached from each way out of the loop, and without effect if the connection is closed already.
  Close();
}

// Tells whether a message is still awaited. Number 0 answers no request and passes. For others the
// first answer removes the kept request, so a second answer to one that was sent twice gives
// false.
bool Net::ClientSocket::delTempMsg(int msgId) {
  if (reconnectMode) return false;
  answeredRequest = msgId;
  if (msgId == 0) return true;
  std::lock_guard pool(poolLock);
  return tempMsgPool.erase(msgId) > 0;
}

void Net::ClientSocket::receivedS2CMsg(int id, std::string_view body) {
  // Whatever arrives shows that the server is alive, so both the keep-alive count and the idle
  // time start again.
  waitBackNum = 0;
  itime = now();
  if (id == MSG::LoginRes) knowsPlayer = true;
  if (id == MSG::KeepAliveClientRes) ++keepAlivesAnswered;
  if (id != MSG::KeepAliveClientRes) OrlDebug::Log("收到消息:::" + MSG(id).name());
  if (id == MSG::KeepLive)
    answerProbe();
  else
    Message::MessageHandlerManager::MessageArrived(id, body);
}

void Net::ClientSocket::setPlayerVersion(int version) {
  OrlDebug::Log(str("角色数据版本:::", version));
}

bool Net::ClientSocket::checkNetState() {
  HOTFIX_VALUE(this);
  if (!IsConnected) return false;
  // Closes after more than 180 seconds of silence. This call still returns true, and the next one
  // returns false.
  if (answers() && now() - itime > idleLimit) Close();
  return true;
}

bool Net::ClientSocket::loginOverdue() const {
  // Counted from the moment of connecting: 12 seconds are still in time, 13 are not.
  return !loginAnswered() && now() - since > loginLimit;
}
