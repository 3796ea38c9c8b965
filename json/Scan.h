#pragma once

#include "json/Standard.h"

#ifdef __SSE2__
#include <emmintrin.h>
#endif

// Looks at several bytes of text at once.
namespace Json {

constexpr int scanWidth = 16;

constexpr uint32_t wholePowers[] = {1, 10, 100, 1000, 10000, 100000, 1000000, 10000000, 100000000};

// How many of eight bytes are digits, up to the first that is none. The first byte is the lowest.
inline int CountDigits(uint64_t eight) {
  constexpr uint64_t each = 0x0101010101010101;
  const uint64_t above = eight + each * (0x80 - '9' - 1), below = eight - each * '0';
  const uint64_t others = (above | below | eight) & each * 0x80;
  return others ? std::countr_zero(others) / 8 : 8;
}

// The number that the first `count` of eight digits stand for.
inline uint32_t NumberOf(uint64_t eight, int count) {
  eight <<= 64 - 8 * count;  // zeros in front
  eight = (eight & 0x0F0F0F0F0F0F0F0F) * (10 << 8 | 1) >> 8;
  eight = (eight & 0x00FF00FF00FF00FF) * (100 << 16 | 1) >> 16;
  return static_cast<uint32_t>((eight & 0x0000FFFF0000FFFF) * (uint64_t{10000} << 32 | 1) >> 32);
}

inline bool IsEscaped(char c) {
  return c == '"' || c == '\\' || static_cast<uint8_t>(c) < ' ';
}

#ifdef __SSE2__

inline int CountUntil(__m128i found) {
  const int mask = _mm_movemask_epi8(found);
  return mask ? __builtin_ctz(mask) : scanWidth;
}

inline __m128i Load(const char* text) {
  return _mm_loadu_si128(reinterpret_cast<const __m128i*>(text));
}

// How many of the next bytes are neither a quotation mark nor a backslash.
inline int CountPlain(const char* text) {
  const __m128i bytes = Load(text);
  return CountUntil(
      _mm_or_si128(_mm_cmpeq_epi8(bytes, _mm_set1_epi8('"')), _mm_cmpeq_epi8(bytes, _mm_set1_epi8('\\'))));
}

// How many of the next bytes the writer need not escape.
inline int CountUnescaped(const char* text) {
  const __m128i bytes = Load(text);
  const auto are = [bytes](char c) { return _mm_cmpeq_epi8(bytes, _mm_set1_epi8(c)); };
  const __m128i control = _mm_cmpeq_epi8(_mm_min_epu8(bytes, _mm_set1_epi8(' ' - 1)), bytes);
  return CountUntil(_mm_or_si128(_mm_or_si128(are('"'), are('\\')), control));
}

// How many of the next bytes are blanks, line ends among them.
inline int CountBlanks(const char* text) {
  const __m128i bytes = Load(text);
  const __m128i control = _mm_sub_epi8(bytes, _mm_set1_epi8('\t'));
  const __m128i blank = _mm_or_si128(_mm_cmpeq_epi8(bytes, _mm_set1_epi8(' ')),
                                     _mm_cmpeq_epi8(_mm_min_epu8(control, _mm_set1_epi8(4)), control));
  return CountUntil(_mm_xor_si128(blank, _mm_set1_epi8(-1)));
}

#else

inline int CountPlain(const char* text) {
  return static_cast<int>(std::find_if(text, text + scanWidth, [](char c) { return c == '"' || c == '\\'; }) -
                          text);
}

inline int CountUnescaped(const char* text) {
  return static_cast<int>(std::find_if(text, text + scanWidth, IsEscaped) - text);
}

inline int CountBlanks(const char* text) {
  return static_cast<int>(
      std::find_if(text, text + scanWidth, [](char c) { return c != ' ' && (c < '\t' || c > '\r'); }) - text);
}

#endif

}  // namespace Json
