#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <mutex>

#include "net/NetUtil.h"
#include "net/msgId.h"

class Class;
struct sockaddr_in;

namespace Net {

// A request that has not been answered yet.
struct TempMsg {
  int id = 0;       // its sequence number
  int msgType = 0;  // 0 for a group
  std::shared_ptr<const google::protobuf::Message> msg;
  MessageGroup msgDic;
};

// One connection to the game server. It is connected once and closed for good; every reconnect makes a new
// one. Requests are numbered, and kept until the frame with their number has come. May be used on any thread.
class ClientSocket : public FrameTaker {
 public:
  ClientSocket() = default;
  ~ClientSocket() override;

  static bool isAddress(const std::string& ip, int port);  // a numeric one
  // Takes a few seconds at the most, and ends with Close().
  bool ConnectServer(const std::string& ip, int port);
  bool decided() const { return tried; }  // whether it has ended
  void Close();
  bool isConnected() const { return IsConnected; }
  bool answers() const { return itime != never; }  // something has been delivered
  bool loginAnswered() const { return knowsPlayer; }
  bool loginOverdue() const;                       // the server has had some seconds to answer it
  bool silent() const { return waitBackNum > 1; }  // it may be dead: several keep-alives aren't answered

  // All answer whether the connection is (still) open.
  bool SendMessage(int typeId, const google::protobuf::Message& msg);
  bool SendMessage(const MessageGroup& msgs);
  void toResendTempMsg();
  void clearTempMsg();

  // What must arrive can be sent again, also over another connection. It keeps its number, by which the
  // server knows it. 0 is none: then it hasn't gone out.
  int sendNumbered(int typeId, const google::protobuf::Message& msg);
  void sendAgain(int number);
  static bool awaitsAnswer(int number);
  // The server answers in turn: what went out ahead of a keep-alive that it has answered, it has heard.
  int keepAlives() const { return keepAlivesSent; }
  int answeredKeepAlives() const { return keepAlivesAnswered; }

  // Ends a connection on which nothing has come for three minutes; the call after that answers false.
  bool checkNetState();
  void virtualOutTime() { itime = 0; }
  static void setReconnectMode(bool on) { reconnectMode = on; }  // tests: drops every frame

  // The listener thread's work, until the connection ends.
  void listen();
  bool delTempMsg(int msgId) override;
  void receivedS2CMsg(int id, std::string_view body) override;
  void setPlayerVersion(int version) override;

  static void members(Class&);

  // Bytes of frames that went out, and of those that were worked off: tests wait until both ends are even.
  std::atomic<uint64_t> sentBytes = 0, handledBytes = 0;

 private:
  int open(const sockaddr_in& address);
  bool sendKeepAlive(const google::protobuf::Message& msg);
  void answerProbe();
  void write(const std::string& frame);
  void updateTempMsg(TempMsg sent);
  static void advance(int step);

  int descriptor = -1;
  std::atomic<bool> IsConnected = false, tried = false, closed = false;
  static constexpr int64_t never = INT64_MAX;
  std::atomic<int64_t> itime = never;  // when the last frame was delivered, in seconds since 1970
  std::atomic<int64_t> since = never;  // when it was connected
  std::atomic<bool> knowsPlayer = false;
  std::atomic<int> waitBackNum = 0;  // keep-alives sent since the last frame
  std::atomic<int> keepAlivesSent = 0, keepAlivesAnswered = 0;
  NetUtil netUtil;

  // Numbers go on over reconnects, and unanswered requests stay.
  inline static std::mutex sendLock;  // from taking a number to the filed request; then the next lock
  inline static std::mutex poolLock;  // of tempMsgPool
  inline static std::map<int, TempMsg> tempMsgPool;
  inline static int msgBaseId = 1;
  inline static thread_local int sentNumber = 0;  // of the last request
  inline static std::atomic<bool> reconnectMode = false;
};

}  // namespace Net
