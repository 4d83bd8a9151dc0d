/*
 * Appends CBOR heads and plain values to a string, for the templates in the header to build
 * records from.
 */
#include "lasting.h"

#include <bit>

void Lasting::begin(std::string& out, Kind kind, uint64_t number) {
  // Small numbers fit into the head itself. 300 needs two bytes, so the head ends in 25 and 01 2C
  // follows, highest byte first.
  const int size = number < 24 ? 0 : number >> 8 == 0 ? 1 : number >> 16 == 0 ? 2 : number >> 32 == 0 ? 4 : 8;
  out += char(kind << 5 | (size ? 24 + std::countr_zero(unsigned(size)) : int(number)));
  for (int shift = 8 * size - 8; shift >= 0; shift -= 8) out += char(number >> shift);
}

void Lasting::write(std::string& out, bool value) {
  constexpr int no = 20;
  begin(out, Simple, no + value);
}

void Lasting::write(std::string& out, double value) {
  constexpr int inEightBytes = 27;
  out += char(Simple << 5 | inEightBytes);
  for (int shift = 56; shift >= 0; shift -= 8) out += char(std::bit_cast<uint64_t>(value) >> shift);
}

void Lasting::write(std::string& out, const std::string& value) {
  begin(out, Text, value.size());
  out += value;
}

// The members come without opening or closing bytes, so they can be put inside a finished record.
std::string Lasting::written(const nlohmann::json& members) {
  std::string out;
  for (const auto& [name, value] : members.items()) {
    write(out, name);
    nlohmann::json::to_cbor(value, out);
  }
  return out;
}
