/*
 * Turns a message into JSON after clearing the private texts from a copy, so that the caller's
 * message stays whole. The clearing goes down into all messages inside it.
 */
#include "net/logText.h"

#include <google/protobuf/message.h>
#include <google/protobuf/util/json_util.h>

#include <algorithm>
#include <memory>
#include <string_view>
#include <vector>

using namespace google::protobuf;

namespace {

// Texts that no log may show, whatever message they are in. The info of an annex is about an exchange code
// and a phone.
constexpr std::string_view privateTexts[] = {
    "name",          "phone",   "address",  "orderOther", "code",          "annexInfo",  "token",
    "purchaseToken", "receipt", "prepayId", "sign",       "vivoSignature", "attachInfo", "chat"};

// A field is cleared when its name equals an entry of privateTexts exactly, so a new private text
// under another name needs its own entry. ListFields gives only the fields that are set, as a
// separate list, which clearing doesn't disturb.
void clearPrivate(Message& message) {
  const Reflection& reflection = *message.GetReflection();
  std::vector<const FieldDescriptor*> fields;
  reflection.ListFields(message, &fields);
  for (const FieldDescriptor* field : fields) {
    // This C++ type covers string and bytes fields, and ClearField empties a repeated one as a
    // whole.
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING &&
        std::ranges::count(privateTexts, field->name()))
      reflection.ClearField(&message, field);
    if (field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) continue;
    if (!field->is_repeated())
      clearPrivate(*reflection.MutableMessage(&message, field));
    else
      for (int i = 0; i < reflection.FieldSize(message, field); ++i)
        clearPrivate(*reflection.MutableRepeatedMessage(&message, field, i));
  }
}

}  // namespace

std::string logText(const Message& message) {
  std::unique_ptr<Message> shown(message.New());
  shown->CopyFrom(message);
  clearPrivate(*shown);
  util::JsonPrintOptions options;
  options.preserve_proto_field_names = true;
  std::string text;
  const auto status = util::MessageToJsonString(*shown, &text, options);
  // When the conversion fails, the log gets the reason instead.
  return status.ok() ? text : status.ToString();
}
