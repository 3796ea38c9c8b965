#include "game/cellar/Letters.h"

std::string FirstLetters(const std::string& text, int32_t count) {
  size_t end = 0;
  for (int32_t letters = 0; end < text.size(); ++end) {
    const bool begins = (static_cast<uint8_t>(text[end]) & 0xC0) != 0x80;
    if (begins && letters++ >= count) break;
  }
  return text.substr(0, end);
}
