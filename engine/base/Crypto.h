#pragma once

#include "json/Standard.h"

struct Crypto {
  static std::string Sha1(std::string_view bytes);      // 20 bytes
  static std::string Sha1Text(std::string_view bytes);  // as 40 lower-case hexadecimal digits
  static std::string RandomBytes(size_t count);         // that nobody can foresee
};
