#pragma once

#include <memory>
#include <string>

#include "engine/class.h"
#include "net/msgId.h"

namespace google::protobuf {
class Message;
template <class T>
class RepeatedPtrField;
template <class T>
class RepeatedField;
}  // namespace google::protobuf

// A message as scripts see it: its fields by the names in the .proto files. Replies cannot be changed, but
// reply:Clone() can.
Value messageValue(std::shared_ptr<const google::protobuf::Message> reply);
Value messageValue(std::shared_ptr<google::protobuf::Message> message);

// What a script hands back of them: the reply itself, or a copy of what the script may go on changing. None
// for anything else.
std::shared_ptr<const google::protobuf::Message> messageOf(const Value& value);

// Fills a message from what a script gives for it: another one of its type, or a table of fields.
void fillMessage(google::protobuf::Message& message, const Value& value);
std::unique_ptr<google::protobuf::Message> makeMessage(MSG id, const Value& value);

// Of whatever type it is.
template <>
struct Convert<google::protobuf::Message> {
  static Value to(const google::protobuf::Message& message);
};

template <class A>
struct Argument<A, google::protobuf::Message> {
  const std::shared_ptr<const google::protobuf::Message> held;
  explicit Argument(const Value& value) : held(messageOf(value)) {
    if (!held) throw std::invalid_argument("this must be a message");
  }
  const google::protobuf::Message& pass() const { return *held; }
  void out(Values&) const {}
};

template <class T>
concept ProtocolMessage = requires(const T& message) { message.GetReflection()->GetUnknownFields(message); };

template <ProtocolMessage T>
struct Convert<T> {
  static Value to(const T& message) { return toValue<google::protobuf::Message>(message); }
  static T from(const Value& value) {
    T message;
    fillMessage(message, value);
    return message;
  }
};

template <ProtocolMessage T>
struct Convert<std::shared_ptr<T>> {
  static Value to(const std::shared_ptr<T>& message) { return message ? messageValue(message) : Value{}; }
  static std::shared_ptr<T> from(const Value& value) {
    if constexpr (std::is_const_v<T>)
      if (auto reply = std::dynamic_pointer_cast<T>(messageOf(value))) return reply;
    return value.none() ? nullptr : std::make_shared<T>(value.as<std::remove_const_t<T>>());
  }
};

// One that may be missing. Scripts get a copy.
template <ProtocolMessage T>
struct Convert<const T*> {
  static Value to(const T* message) { return message ? toValue(*message) : Value{}; }
};
template <class A, ProtocolMessage T>
struct Argument<A, const T*> {
  const std::shared_ptr<const T> held;
  explicit Argument(const Value& value) : held(value.as<std::shared_ptr<const T>>()) {}
  const T* pass() const { return held.get(); }
  void out(Values&) const {}
};

template <>
struct Convert<std::shared_ptr<const google::protobuf::Message>> {
  using Any = std::shared_ptr<const google::protobuf::Message>;
  static Value to(const Any& message) { return message ? messageValue(message) : Value{}; }
  static Any from(const Value& value) {
    Any message = messageOf(value);
    if (!message && !value.none()) refuse("a message", value);
    return message;
  }
};

template <class List>
struct ConvertRepeated {
  using T = typename List::value_type;
  static Value to(const List& list) { return toValue(std::vector<T>(list.begin(), list.end())); }
  static List from(const Value& value) {
    const auto values = value.as<std::vector<T>>();
    return List(values.begin(), values.end());
  }
};
template <class T>
struct Convert<google::protobuf::RepeatedPtrField<T>>
    : ConvertRepeated<google::protobuf::RepeatedPtrField<T>> {};
template <class T>
struct Convert<google::protobuf::RepeatedField<T>> : ConvertRepeated<google::protobuf::RepeatedField<T>> {};
