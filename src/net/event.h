#pragma once

#include <memory>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/class.h"
#include "net/decode.h"
#include "net/messageValue.h"
#include "net/msgId.h"

// Replies of the server on their way to the listeners.
namespace Message {

template <class Reply>
class ReplyEvent;

class MessageEvent {
 public:
  virtual ~MessageEvent() = default;
  virtual MSG MsgType() const = 0;
  virtual void ParseFrom(std::string_view datas) = 0;  // throws where the bytes are no such reply
  virtual Value look() const = 0;                      // the reply, as a script sees it
  virtual void carry(std::shared_ptr<const google::protobuf::Message> reply) = 0;

  // The reply, shared by all listeners. Throws where it is another one.
  template <class Reply>
  std::shared_ptr<const Reply> as() const {
    return dynamic_cast<const ReplyEvent<Reply>&>(*this).getRes();
  }
};

template <class Reply>
class ReplyEvent : public MessageEvent {
 public:
  std::shared_ptr<const Reply> getRes() const { return msg; }  // none before it was parsed

 protected:
  std::shared_ptr<const Reply> msg;
};

template <class Reply, MSG::Id id>
class Event final : public ReplyEvent<Reply> {
 public:
  MSG MsgType() const override { return id; }
  void ParseFrom(std::string_view datas) override {
    this->msg = nullptr;
    auto reply = std::make_shared<Reply>();
    decode(datas, *reply);
    this->msg = std::move(reply);
  }
  Value look() const override { return toValue(this->msg); }
  void carry(std::shared_ptr<const google::protobuf::Message> reply) override {
    this->msg = std::dynamic_pointer_cast<const Reply>(std::move(reply));
  }
};

// Makes an empty event; there is one for each reply.
using MakeEvent = std::unique_ptr<MessageEvent> (*)();
const std::vector<MakeEvent>& eventKinds();
// The event of a reply that a script hands on.
std::unique_ptr<MessageEvent> eventOf(const Value& reply);

}  // namespace Message

using Message::MessageEvent;

template <>
struct Convert<MessageEvent> {
  static Value to(const MessageEvent& event) { return event.look(); }
};
template <class A>
struct Argument<A, MessageEvent> {
  std::unique_ptr<MessageEvent> held;
  explicit Argument(const Value& reply) : held(Message::eventOf(reply)) {}
  const MessageEvent& pass() { return *held; }
  void out(Values&) const {}
};
