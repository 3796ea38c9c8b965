#include "game/cellar/Guid.h"

#include <random>

std::string NewGuid() {
  static std::mt19937_64 generator{std::random_device{}()};
  std::string text = "xxxxxxxx-xxxx-4xxx-axxx-xxxxxxxxxxxx";
  uint64_t bits = 0;
  int left = 0;
  for (char& digit : text) {
    if (digit != 'x') continue;
    if (left == 0) {
      bits = generator();
      left = 16;
    }
    digit = "0123456789abcdef"[bits & 15];
    bits >>= 4;
    --left;
  }
  return text;
}
