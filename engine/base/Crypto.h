#pragma once

#include "json/Standard.h"

struct Crypto {
  static std::string Sha1(std::string_view bytes);      // 20 bytes
  static std::string Sha1Text(std::string_view bytes);  // as 40 lower-case hexadecimal digits
  static std::string RandomBytes(size_t count);         // that nobody can foresee
  static std::string Hex(std::string_view bytes);       // two lower-case digits for each

  // Signatures: whoever has the public key can tell that the owner of the signing key has written a text. The
  // keys have 32 bytes, a signature 64.
  static std::string PublicKeyOf(
      std::string_view signingKey);  // any 32 that nobody can guess are a signing key
  static std::string Sign(std::string_view text, std::string_view signingKey);
};
