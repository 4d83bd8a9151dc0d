#include "net/logText.h"

#include <google/protobuf/message.h>
#include <google/protobuf/util/json_util.h>

#include <algorithm>
#include <memory>
#include <string_view>
#include <vector>

using namespace google::protobuf;

namespace {

// Fields of every message that no log may show.
constexpr std::string_view privateFields[] = {"name",  "phone",         "address",  "code",
                                              "token", "purchaseToken", "receipt",  "prepayId",
                                              "sign",  "vivoSignature", "annexInfo"};

void clearPrivate(Message& message) {
  const Reflection& reflection = *message.GetReflection();
  std::vector<const FieldDescriptor*> fields;
  reflection.ListFields(message, &fields);
  for (const FieldDescriptor* field : fields) {
    if (std::ranges::count(privateFields, field->name()))
      reflection.ClearField(&message, field);
    else if (field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE)
      continue;
    else if (!field->is_repeated())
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
  return status.ok() ? text : status.ToString();
}
