#include "json/FloatCompressor.h"

#include <bit>

namespace Json {

uint16_t FloatCompressor::Compress(float value) {
  const auto bits = std::bit_cast<uint32_t>(value);
  const uint32_t sign = bits >> 16 & 0x8000;
  const uint32_t size = bits & 0x7FFFFFFF;
  uint32_t half = 0;
  if (std::isnan(value)) {
    half = std::max(size >> 13, 0x3FC01u) - 0x38000;  // still NaN, even if its payload is lost
  } else if (std::abs(value) > 65504) {
    half = 0x7C00;
  } else if (std::abs(value) < 0x1p-14f) {
    half = static_cast<uint32_t>(std::abs(value) * 0x1p24f);
  } else {
    half = (size >> 13) - 0x1C000;
  }
  return static_cast<uint16_t>(sign | half);
}

float FloatCompressor::Uncompress(uint16_t half) {
  const uint32_t sign = (half & 0x8000u) << 16;
  const uint32_t size = half & 0x7FFF;
  uint32_t bits = 0;
  if (size < 0x400) {
    bits = std::bit_cast<uint32_t>(static_cast<float>(size) * 0x1p-24f);
  } else {
    bits = (size + (size < 0x7C00 ? 0x1C000 : 0x38000)) << 13;
  }
  return std::bit_cast<float>(sign | bits);
}

}  // namespace Json
