#pragma once

#include "json/Standard.h"

namespace Json {

// LZF blocks: runs of up to 32 plain bytes, and references of up to 264 bytes into the last 8192.
class LZFCompression {
 public:
  static std::string Compress(std::string_view input);
  // Stops when the output is full or the input has ended, and returns how much there is. Throws
  // std::out_of_range if the input is not such a block.
  static size_t Expand(std::string_view input, std::span<char> output);
};

}  // namespace Json
