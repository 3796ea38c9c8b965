#pragma once

#include "json/Standard.h"

namespace Json {

// Half-precision numbers as compiled files hold them. What a half cannot hold is cut off, not rounded.
class FloatCompressor {
 public:
  static uint16_t Compress(float value);
  static float Uncompress(uint16_t half);
};

}  // namespace Json
