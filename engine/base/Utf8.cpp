#include "engine/base/Utf8.h"

#include <unicode/utf8.h>

std::u32string DecodeUtf8(std::string_view text) {
  std::u32string characters;
  for (int32_t i = 0, length = static_cast<int32_t>(text.size()); i < length;) {
    UChar32 code = 0;
    U8_NEXT_OR_FFFD(reinterpret_cast<const uint8_t*>(text.data()), i, length, code);
    characters.push_back(static_cast<char32_t>(code));
  }
  return characters;
}
