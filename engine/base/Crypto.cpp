#include "engine/base/Crypto.h"

#include <openssl/rand.h>
#include <openssl/sha.h>

std::string Crypto::Sha1(std::string_view bytes) {
  std::string digest(SHA_DIGEST_LENGTH, '\0');
  SHA1(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(),
       reinterpret_cast<uint8_t*>(digest.data()));
  return digest;
}

std::string Crypto::Sha1Text(std::string_view bytes) {
  std::string text;
  for (const char c : Sha1(bytes)) {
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
