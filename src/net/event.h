#pragma once

#include <memory>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "net/decode.h"
#include "net/messageValue.h"
#include "net/msg.h"
#include "protocol/messages.h"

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
};

#define EVENT(Reply) using Reply##Event = Event<protocol::Reply, MSG::Reply>;
#include "net/events.inl"
#undef EVENT

// Makes an empty event; there is one for each reply.
using MakeEvent = std::unique_ptr<MessageEvent> (*)();
const std::vector<MakeEvent>& eventKinds();

}  // namespace Message

using Message::MessageEvent;

template <>
struct Convert<MessageEvent> {
  static Value to(const MessageEvent& event) { return event.look(); }
};
