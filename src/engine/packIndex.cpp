/*
 * Writes a catalogue as JSON, signs it, and reads it back once its signature has been checked;
 * libsodium does the signing and hashing. The signature covers the exact bytes, so what text()
 * returned must be signed and stored unchanged. Keys, signatures and hashes are passed around as
 * hex text, which toHex and fromHex convert.
 */
#include "engine/packIndex.h"

#include <sodium.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <nlohmann/json.hpp>
#include <stdexcept>

// The member names become the JSON keys, so renaming one changes the format. A missing key throws
// when read.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(PackIndex::Bundle, file, size, hash)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(PackIndex::File, bundle, at, size, hash, type, labels)

namespace {

const unsigned char* raw(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

}  // namespace

bool PackIndex::File::has(std::string_view label) const {
  return std::ranges::find(labels, label) != labels.end();
}

std::string PackIndex::text() const {
  return nlohmann::json{{"name", name}, {"number", number}, {"bundles", bundles}, {"files", files}}.dump();
}

PackIndex PackIndex::read(const std::string& text, const std::string& signature,
                          const std::string& publicKey) {
  const auto key = fromHex(publicKey), sign = fromHex(signature);
  // fromHex doesn't throw on bad text but returns fewer bytes. The lengths must be tested before
  // libsodium, which reads a fixed number of bytes from each pointer.
  if (key.size() != crypto_sign_PUBLICKEYBYTES) throw std::runtime_error("no key is trusted");
  if (sign.size() != crypto_sign_BYTES ||
      crypto_sign_verify_detached(sign.data(), raw(text), text.size(), key.data()) != 0)
    throw std::runtime_error("its signature is not by the trusted key, or it was changed afterwards");
  // Parsed only after the signature fits, so changed text never gets this far.
  const auto json = nlohmann::json::parse(text);
  // The values follow the order of the members in the header; the empty one is `labels`, filled in
  // below.
  PackIndex index{json.at("name"), json.at("number"), json.at("bundles"), json.at("files"), {}};
  // "a.bundle" passes, "../a.bundle" throws.
  for (const Bundle& bundle : index.bundles)
    if (bundle.file.find('/') != std::string::npos || !bundle.file.ends_with(".bundle"))
      throw std::runtime_error("a bundle can't be named " + bundle.file);
  for (const auto& [address, file] : index.files)
    for (const std::string& label : file.labels) index.labels[label].insert(file.bundle);
  return index;
}

// 32 bytes of BLAKE2b without a key, as 64 hex digits; hashOfFile gives the same for the same
// bytes.
std::string hashOf(std::string_view bytes) {
  unsigned char hash[crypto_generichash_BYTES];
  crypto_generichash(hash, sizeof hash, raw(bytes), bytes.size(), nullptr, 0);
  return toHex({hash, sizeof hash});
}

// Piece by piece: a bundle may be larger than the memory that a phone has to spare.
std::string hashOfFile(const std::filesystem::path& path) {
  crypto_generichash_state state;
  crypto_generichash_init(&state, nullptr, 0, crypto_generichash_BYTES);
  std::ifstream file(path, std::ios::binary);
  std::array<char, 1 << 16> piece;
  // A short last read fails, yet gcount tells what it brought. 70000 bytes come as 65536 and 4464,
  // then 0 ends the loop.
  while (file.read(piece.data(), piece.size()) || file.gcount())
    crypto_generichash_update(&state, raw({piece.data(), size_t(file.gcount())}), size_t(file.gcount()));
  unsigned char hash[crypto_generichash_BYTES];
  crypto_generichash_final(&state, hash, sizeof hash);
  return toHex({hash, sizeof hash});
}

std::string signatureOf(std::string_view text, const std::string& secretKey) {
  const auto key = fromHex(secretKey);
  if (key.size() != crypto_sign_SECRETKEYBYTES) throw std::runtime_error("there is no key to sign with");
  unsigned char signature[crypto_sign_BYTES];
  crypto_sign_detached(signature, nullptr, raw(text), text.size(), key.data());
  return toHex({signature, sizeof signature});
}

std::string toHex(std::basic_string_view<unsigned char> bytes) {
  // One more than the digits, for the zero that sodium_bin2hex writes at the end.
  std::string text(bytes.size() * 2 + 1, '\0');
  sodium_bin2hex(text.data(), text.size(), bytes.data(), bytes.size());
  text.pop_back();  // the final zero
  return text;
}

std::basic_string<unsigned char> fromHex(std::string_view text) {
  std::basic_string<unsigned char> bytes(text.size() / 2, 0);
  size_t size = 0;
  // `size` counts the bytes before the first character that isn't hex, so 64 digits and a line
  // break still give 32 bytes.
  sodium_hex2bin(bytes.data(), bytes.size(), text.data(), text.size(), nullptr, &size, nullptr);
  bytes.resize(size);
  return bytes;
}
