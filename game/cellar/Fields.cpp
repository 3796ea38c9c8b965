#include "game/cellar/Fields.h"

#include "engine/device/Culture.h"

std::string LowerCase(std::string text) {
  bool isAscii = true;  // ids are, and they are looked up all the time
  for (char& c : text) {
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    isAscii &= static_cast<uint8_t>(c) < 0x80;
  }
  return isAscii ? text : Culture::LowerInvariant(text);
}

std::string RangeExpected(int64_t least, int64_t most) {
  const std::string from = std::to_string(least);
  return most == anyAmount ? "at least " + from + " is expected"
                           : from + " to " + std::to_string(most) + " is expected";
}
