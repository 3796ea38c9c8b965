#include "engine/base/Crypto.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

namespace {

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;

Key KeyOf(std::string_view bytes) {
  Key key(EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr,
                                       reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()),
          &EVP_PKEY_free);
  if (!key) throw std::invalid_argument("This is no signing key");
  return key;
}

}  // namespace

std::string Crypto::Sha1(std::string_view bytes) {
  std::string digest(SHA_DIGEST_LENGTH, '\0');
  SHA1(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(),
       reinterpret_cast<uint8_t*>(digest.data()));
  return digest;
}

std::string Crypto::Sha1Text(std::string_view bytes) {
  return Hex(Sha1(bytes));
}

std::string Crypto::Hex(std::string_view bytes) {
  std::string text;
  for (const char c : bytes) {
    text += "0123456789abcdef"[static_cast<uint8_t>(c) >> 4];
    text += "0123456789abcdef"[static_cast<uint8_t>(c) & 15];
  }
  return text;
}

std::string Crypto::RandomBytes(size_t count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(reinterpret_cast<uint8_t*>(bytes.data()), static_cast<int>(count)) != 1)
    throw std::runtime_error("There are no random bytes to be had");
  return bytes;
}

std::string Crypto::PublicKeyOf(std::string_view signingKey) {
  std::string bytes(32, '\0');
  size_t size = bytes.size();
  EVP_PKEY_get_raw_public_key(KeyOf(signingKey).get(), reinterpret_cast<uint8_t*>(bytes.data()), &size);
  return bytes;
}

std::string Crypto::Sign(std::string_view text, std::string_view signingKey) {
  const Key key = KeyOf(signingKey);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> work(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  std::string signature(64, '\0');
  size_t size = signature.size();
  if (EVP_DigestSignInit(work.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
      EVP_DigestSign(work.get(), reinterpret_cast<uint8_t*>(signature.data()), &size,
                     reinterpret_cast<const uint8_t*>(text.data()), text.size()) != 1)
    throw std::runtime_error("The text could not be signed");
  return signature;
}
