#include "engine/keystore.h"

#include <sodium.h>

#include <stdexcept>

#include "engine/files.h"

namespace {

using Bytes = std::basic_string<unsigned char>;

std::string toText(const Bytes& bytes) {
  std::string text(sodium_base64_ENCODED_LEN(bytes.size(), sodium_base64_VARIANT_ORIGINAL), '\0');
  sodium_bin2base64(text.data(), text.size(), bytes.data(), bytes.size(), sodium_base64_VARIANT_ORIGINAL);
  text.pop_back();  // the final zero
  return text;
}

std::optional<Bytes> toBytes(const std::string& text) {
  Bytes bytes(text.size(), 0);
  size_t size = 0;
  if (sodium_base642bin(bytes.data(), bytes.size(), text.data(), text.size(), nullptr, &size, nullptr,
                        sodium_base64_VARIANT_ORIGINAL) != 0)
    return std::nullopt;
  bytes.resize(size);
  return bytes;
}

class FileKeyStore : public KeyStore {
 public:
  std::string seal(const std::string& secret) override {
    Bytes sealed(crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES + secret.size(), 0);
    randombytes_buf(sealed.data(), crypto_secretbox_NONCEBYTES);
    crypto_secretbox_easy(sealed.data() + crypto_secretbox_NONCEBYTES,
                          reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), sealed.data(),
                          key.data());
    return toText(sealed);
  }

  std::optional<std::string> open(const std::string& text) override {
    constexpr size_t extra = crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES;
    const auto sealed = toBytes(text);
    if (!sealed || sealed->size() < extra) return std::nullopt;
    std::string secret(sealed->size() - extra, '\0');
    if (crypto_secretbox_open_easy(
            reinterpret_cast<unsigned char*>(secret.data()), sealed->data() + crypto_secretbox_NONCEBYTES,
            sealed->size() - crypto_secretbox_NONCEBYTES, sealed->data(), key.data()) != 0)
      return std::nullopt;
    return secret;
  }

 private:
  static Bytes readKey() {
    if (sodium_init() < 0) throw std::runtime_error("the encryption library can't start");
    const Path file = keyFolder() / "secrets.key";
    if (const auto kept = readFile(file)) {
      if (kept->size() == crypto_secretbox_KEYBYTES) return Bytes(kept->begin(), kept->end());
      keepAside(file, "it holds no key");
    }
    Bytes made(crypto_secretbox_KEYBYTES, 0);
    crypto_secretbox_keygen(made.data());
    writeFile(file, {reinterpret_cast<const char*>(made.data()), made.size()});
    return made;
  }

  const Bytes key = readKey();
};

std::unique_ptr<KeyStore>& store() {
  static std::unique_ptr<KeyStore> one;
  return one;
}

}  // namespace

KeyStore& KeyStore::current() {
  if (!store()) store() = std::make_unique<FileKeyStore>();
  return *store();
}

void KeyStore::use(std::unique_ptr<KeyStore> other) {
  store() = std::move(other);
}
