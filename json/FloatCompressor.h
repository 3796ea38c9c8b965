#pragma once

#include "json/Standard.h"

namespace Json {

// Half-precision numbers for compiled files. Digits that do not fit are cut off, not rounded.
class FloatCompressor {
 public:
  static uint16_t Compress(float value);
  static float Uncompress(uint16_t half);
};

}  // namespace Json
