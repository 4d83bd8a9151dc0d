/*
 * Parses a message and, when that fails, tries once more on a copy whose broken texts have been
 * repaired. The repair walks the raw bytes along the message's descriptor and overwrites single
 * bytes in place, so no length changes. Encoding works on a copy too, from which the unknown
 * fields are dropped at every level.
 */
#include "net/decode.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/message.h>
#include <google/protobuf/wire_format_lite.h>

#include <memory>
#include <stdexcept>

using namespace google::protobuf;
using internal::WireFormatLite;

namespace {

constexpr int deepest = 100;

void repairText(char* text, int size) {
  for (StringPiece rest(text, size); !rest.empty();) {
    // The length of the valid beginning. For "ab" and a lone 0xE4 it is 2, so the third byte
    // becomes a question mark and the search goes on behind it.
    const int good = internal::UTF8SpnStructurallyValid(rest);
    if (good == int(rest.size())) return;
    text[rest.data() - text + good] = '?';
    rest.remove_prefix(good + 1);
  }
}

// Protobuf refuses a whole message for one broken text. The repaired ones keep their length, so that the
// lengths around them stay right.
void repairTexts(char* bytes, int size, const Descriptor& type, int depth) {
  if (depth > deepest) return;
  io::CodedInputStream in(reinterpret_cast<const uint8_t*>(bytes), size);
  // ReadTag gives 0 at the end and for a tag it can't read; both end the walk.
  while (const uint32_t tag = in.ReadTag()) {
    if (WireFormatLite::GetTagWireType(tag) != WireFormatLite::WIRETYPE_LENGTH_DELIMITED) {
      if (!WireFormatLite::SkipField(&in, tag)) return;
      continue;
    }
    int length;
    if (!in.ReadVarintSizeAsInt(&length)) return;
    char* part = bytes + in.CurrentPosition();
    // Fails when the length reaches past the end, so that a repair never writes outside the
    // buffer.
    if (!in.Skip(length)) return;
    const FieldDescriptor* field = type.FindFieldByNumber(WireFormatLite::GetTagFieldNumber(tag));
    if (!field) continue;
    // Fields of type bytes have the same wire type but may hold anything, so they stay as they
    // are.
    if (field->type() == FieldDescriptor::TYPE_STRING) repairText(part, length);
    if (field->type() == FieldDescriptor::TYPE_MESSAGE)
      repairTexts(part, length, *field->message_type(), depth + 1);
  }
}

}  // namespace

void decode(std::string_view bytes, Message& message) {
  if (message.ParseFromArray(bytes.data(), int(bytes.size()))) return;
  std::string repaired(bytes);
  repairTexts(repaired.data(), int(repaired.size()), *message.GetDescriptor(), 0);
  // Unchanged bytes would only fail again.
  if (repaired == bytes || !message.ParseFromString(repaired))
    throw std::invalid_argument("the bytes are no " + message.GetDescriptor()->name());
}

std::string encode(const Message& message) {
  std::unique_ptr<Message> known(message.New());
  known->CopyFrom(message);
  known->DiscardUnknownFields();
  return known->SerializeAsString();
}
