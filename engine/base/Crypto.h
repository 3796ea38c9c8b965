#pragma once

#include "json/Standard.h"

struct Crypto {
  static std::string Sha1(std::string_view bytes);      // 20 bytes
  static std::string Sha1Text(std::string_view bytes);  // as 40 lower-case hexadecimal digits
  static std::string RandomBytes(size_t count);         // unpredictable
  static std::string Hex(std::string_view bytes);       // two lower-case digits for each

  // Signatures. With the public key, anybody can check that a text comes from the owner of the signing key.
  // Keys have 32 bytes, signatures 64. Any 32 unpredictable bytes can serve as a signing key.
  static std::string PublicKeyOf(std::string_view signingKey);
  static std::string Sign(std::string_view text, std::string_view signingKey);
};
