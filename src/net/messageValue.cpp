/*
 * Lets scripts read and write protobuf messages by field name, through reflection. A MessageLook
 * wraps a shared message and is either read-only, for replies, or writable. Reading a field gives
 * a plain value, a list or another look into the same message; writing goes through setField,
 * which calls fillMessage for inner messages, which in turn calls setField for each entry of a
 * table. The way back to C++ is messageOf, or makeMessage for a message given by id.
 */
#include "net/messageValue.h"

#include <google/protobuf/message.h>

#include <stdexcept>

#include "engine/scripts.h"
#include "net/logText.h"

using namespace google::protobuf;

namespace {

// Each entry names the CPPTYPE constant, the ending of the Reflection methods and the C++ type.
// With GET, the first one becomes the case CPPTYPE_INT32, which returns r.GetInt32.
#define EACH_PLAIN_TYPE(X) \
  X(INT32, Int32, int32_t) \
  X(INT64, Int64, int64_t) \
  X(FLOAT, Float, float) X(DOUBLE, Double, double) X(BOOL, Bool, bool) X(STRING, String, std::string)

class MessageLook : public Look {
 public:
  const std::shared_ptr<const Message> message;
  const bool writable;

  MessageLook(std::shared_ptr<const Message> message, bool writable)
      : message(std::move(message)), writable(writable) {}

  Value get(std::string_view name) override;
  void set(std::string_view name, const Value& value) override;
  std::string text() const override { return logText(*message); }

 private:
  Value one(const FieldDescriptor* field) const;
  Value element(const FieldDescriptor* field, int i) const;
  // A part keeps the whole alive.
  Value part(const Message& inner) const {
    // The pointer shares ownership with the whole but points to the inner message. The part is as
    // writable as the whole.
    return {std::make_shared<MessageLook>(std::shared_ptr<const Message>(message, &inner), writable)};
  }
};

const FieldDescriptor* fieldNamed(const Message& message, std::string_view name) {
  const Descriptor& type = *message.GetDescriptor();
  if (auto field = type.FindFieldByName(std::string(name))) return field;
  throw WrongValue(type.name() + " has no field " + std::string(name));
}

Value MessageLook::get(std::string_view name) {
  // Comes before the field lookup. The copy can be changed even when it is taken from a read-only
  // reply.
  if (name == "Clone") return toValue(std::function([whole = message] { return toValue(*whole); }));
  const FieldDescriptor* field = fieldNamed(*message, name);
  if (!field->is_repeated()) return one(field);
  // The list is made anew at each read: adding to it doesn't change the message, while the
  // messages in it are looks into the original.
  auto list = std::make_shared<Values>();
  const int size = message->GetReflection()->FieldSize(*message, field);
  for (int i = 0; i < size; ++i) list->push_back(element(field, i));
  return {list};
}

Value MessageLook::one(const FieldDescriptor* field) const {
  const Reflection& r = *message->GetReflection();
  switch (field->cpp_type()) {
#define GET(TYPE, Type, T)              \
  case FieldDescriptor::CPPTYPE_##TYPE: \
    return toValue<T>(r.Get##Type(*message, field));
    EACH_PLAIN_TYPE(GET)
    default:
      // GetMessage on an unset field would give protobuf's shared default instance, which a
      // writable part must never reach. The script gets none instead.
      return r.HasField(*message, field) ? part(r.GetMessage(*message, field)) : Value{};
  }
}

Value MessageLook::element(const FieldDescriptor* field, int i) const {
  const Reflection& r = *message->GetReflection();
  switch (field->cpp_type()) {
#define GET_AT(TYPE, Type, T)           \
  case FieldDescriptor::CPPTYPE_##TYPE: \
    return toValue<T>(r.GetRepeated##Type(*message, field, i));
    EACH_PLAIN_TYPE(GET_AT)
    default:
      return part(r.GetRepeatedMessage(*message, field, i));
  }
}

void setOne(Message& message, const FieldDescriptor* field, const Value& value) {
  const Reflection& r = *message.GetReflection();
  switch (field->cpp_type()) {
#define SET(TYPE, Type, T)              \
  case FieldDescriptor::CPPTYPE_##TYPE: \
    return r.Set##Type(&message, field, value.as<T>());
    EACH_PLAIN_TYPE(SET)
    default:
      // MutableMessage creates the inner message when it is unset. When it is set, a table changes
      // only the fields it names.
      return fillMessage(*r.MutableMessage(&message, field), value);
  }
}

void addOne(Message& message, const FieldDescriptor* field, const Value& value) {
  const Reflection& r = *message.GetReflection();
  switch (field->cpp_type()) {
#define ADD(TYPE, Type, T)              \
  case FieldDescriptor::CPPTYPE_##TYPE: \
    return r.Add##Type(&message, field, value.as<T>());
    EACH_PLAIN_TYPE(ADD)
    default:
      return fillMessage(*r.AddMessage(&message, field), value);
  }
}

void setField(Message& message, std::string_view name, const Value& value) {
  const FieldDescriptor* field = fieldNamed(message, name);
  // Lists, and none for a single field, go on to the replacement below. With no values to add, the
  // swap leaves the field empty.
  if (!field->is_repeated() && !value.none()) return setOne(message, field, value);
  const auto values = value.as<std::vector<Value>>();  // holds what may be a part of the old list
  Arena* const arena = message.GetArena();
  // Made on the same arena as the message, so that the swap needs no copies between arenas. An
  // arena frees its messages itself, hence the unique_ptr owns this one only when there is no
  // arena.
  Message* const made = message.New(arena);
  const std::unique_ptr<Message> owned(arena ? nullptr : made);
  // The new list grows apart from the message. If one element is of a wrong type and throws, the
  // old list is still whole.
  for (const Value& one : values) addOne(*made, field, one);
  message.GetReflection()->SwapFields(&message, made, {field});
}

void MessageLook::set(std::string_view name, const Value& value) {
  if (!writable) throw std::logic_error("a reply cannot be changed");
  // Casting const away is allowed because writable looks are made only from pointers to a
  // changeable message.
  setField(const_cast<Message&>(*message), name, value);
}

}  // namespace

Value messageValue(std::shared_ptr<const Message> reply) {
  return {std::make_shared<MessageLook>(std::move(reply), false)};
}

Value messageValue(std::shared_ptr<Message> message) {
  return {std::make_shared<MessageLook>(std::move(message), true)};
}

static const MessageLook* lookOf(const Value& value) {
  const auto* look = std::get_if<std::shared_ptr<Look>>(&value.held);
  return look ? dynamic_cast<const MessageLook*>(look->get()) : nullptr;
}

std::shared_ptr<const Message> messageOf(const Value& value) {
  const MessageLook* look = lookOf(value);
  // A read-only message is handed on as it is. A writable one is copied, since the script may
  // still change it while others hold the result.
  if (!look || !look->writable) return look ? look->message : nullptr;
  std::shared_ptr<Message> copy(look->message->New());
  copy->CopyFrom(*look->message);
  return copy;
}

void fillMessage(Message& message, const Value& value) {
  // A message of the same type replaces the whole content. One of another type is no table either
  // and ends in the throw below.
  if (const auto* other = lookOf(value); other && other->message->GetDescriptor() == message.GetDescriptor())
    return message.CopyFrom(*other->message);
  auto fields = std::get_if<std::shared_ptr<Value::Pairs>>(&value.held);
  if (!fields) throw WrongValue(message.GetDescriptor()->name(), value);
  // Fields that the table doesn't name keep their values. When an entry throws, those before it
  // are already set.
  for (const auto& [name, field] : **fields) setField(message, name.text(), field);
}

std::unique_ptr<Message> makeMessage(MSG id, const Value& value) {
  // The name of the id must equal that of the message in the protocol package: LoginRes is looked
  // up as protocol.LoginRes.
  const Descriptor* type = DescriptorPool::generated_pool()->FindMessageTypeByName("protocol." + id.name());
  if (!type) throw WrongValue("no message has the id " + id.name());
  std::unique_ptr<Message> message(MessageFactory::generated_factory()->GetPrototype(type)->New());
  if (!value.none()) fillMessage(*message, value);
  return message;
}

// On an arena, what a script takes out of the copy stays as long as the script looks into it.
Value Convert<Message>::to(const Message& message) {
  const auto arena = std::make_shared<Arena>();
  // The pointer owns the arena and only points to the message, which goes when the arena does.
  // Since it points to a changeable Message, messageValue makes a writable look of it.
  const std::shared_ptr<Message> shown(arena, message.New(arena.get()));
  shown->CopyFrom(message);
  return messageValue(shown);
}
