#include "json/Text.h"

#include <charconv>

namespace Json {

namespace {

// All white space in Unicode.
constexpr std::string_view blanks[] = {" ",      "\t",     "\n",     "\v",     "\f",     "\r",     "\u0085",
                                       "\u00A0", "\u1680", "\u2000", "\u2001", "\u2002", "\u2003", "\u2004",
                                       "\u2005", "\u2006", "\u2007", "\u2008", "\u2009", "\u200A", "\u2028",
                                       "\u2029", "\u202F", "\u205F", "\u3000"};

bool MayBeBlank(char byte) {
  return static_cast<signed char>(byte) <= ' ';
}

// The digits that are shown, without zeros at the end, and the power of ten of the first.
struct Decimal {
  uint64_t digits;
  int exponent;
};

Decimal Exactly(double value, int precision) {
  char text[32];
  const char* end =
      std::to_chars(text, text + sizeof text, value, std::chars_format::scientific, precision - 1).ptr;
  const char* mark = std::find(static_cast<const char*>(text), end, 'e');
  Decimal decimal{0, 0};
  for (const char* c = text; c != mark; ++c) {
    if (*c != '.') decimal.digits = decimal.digits * 10 + (*c - '0');
  }
  std::from_chars(mark[1] == '+' ? mark + 2 : mark + 1, end, decimal.exponent);
  return decimal;
}

// Seven digits by plain arithmetic, which is exact enough unless the remainder is close to a half.
Decimal Quickly(double value) {
  constexpr double powers[] = {1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8,  1e9,  1e10, 1e11,
                               1e12, 1e13, 1e14, 1e15, 1e16, 1e17, 1e18, 1e19, 1e20, 1e21, 1e22};
  if (value < 1e-15 || value >= 1e15) return Exactly(value, 7);
  int exponent = std::ilogb(value) * 1233 >> 12;  // the power of ten, or one less
  const auto scale = [&] {
    return exponent <= 6 ? value * powers[6 - exponent] : value / powers[exponent - 6];
  };
  double scaled = scale();
  if (scaled >= 1e7) ++exponent, scaled = scale();
  const auto digits = static_cast<uint64_t>(scaled);
  const double rest = scaled - static_cast<double>(digits);
  if (std::abs(rest - 0.5) < 1e-6 || digits < 1000000 || digits >= 9999999) return Exactly(value, 7);
  return {digits + (rest > 0.5), exponent};
}

char* Write(char* to, Decimal decimal, int precision) {
  while (decimal.digits % 10 == 0) decimal.digits /= 10;
  char digits[20];
  const auto count = std::to_chars(digits, digits + sizeof digits, decimal.digits).ptr - digits;
  const auto put = [&to](const char* from, ptrdiff_t length) { to = std::copy_n(from, length, to); };
  const auto zeros = [&to](ptrdiff_t length) { to = std::fill_n(to, length, '0'); };

  const int exponent = decimal.exponent;
  if (exponent < -4 || exponent >= precision) {
    *to++ = digits[0];
    if (count > 1) *to++ = '.';
    put(digits + 1, count - 1);
    *to++ = 'E';
    *to++ = exponent < 0 ? '-' : '+';
    if (std::abs(exponent) < 10) *to++ = '0';
    return std::to_chars(to, to + 3, std::abs(exponent)).ptr;
  }
  if (exponent < 0) {
    put("0.", 2);
    zeros(-exponent - 1);
    put(digits, count);
  } else if (count <= exponent + 1) {
    put(digits, count);
    zeros(exponent + 1 - count);
  } else {
    put(digits, exponent + 1);
    *to++ = '.';
    put(digits + exponent + 1, count - exponent - 1);
  }
  return to;
}

char* Format(char* to, double value, int precision) {
  const auto word = [to](std::string_view text) { return std::ranges::copy(text, to).out; };
  if (std::isnan(value)) return word("NaN");
  if (std::isinf(value)) return word(value > 0 ? "Infinity" : "-Infinity");
  if (value == 0) return word("0");
  if (value < 0) *to++ = '-';
  value = std::abs(value);
  return Write(to, precision == 7 ? Quickly(value) : Exactly(value, precision), precision);
}

}  // namespace

char* FormatFloat(char* to, float value) {
  return Format(to, value, 7);
}

std::string FormatFloat(float value) {
  char text[16];
  return {text, FormatFloat(text, value)};
}

std::string FormatDouble(double value) {
  char text[32];
  return {text, Format(text, value, 15)};
}

std::string_view TrimFront(std::string_view text) {
  const auto isFirst = [&text](std::string_view blank) { return text.starts_with(blank); };
  while (!text.empty() && MayBeBlank(text.front())) {
    const std::string_view* blank = std::find_if(std::begin(blanks), std::end(blanks), isFirst);
    if (blank == std::end(blanks)) break;
    text.remove_prefix(blank->size());
  }
  return text;
}

std::string AsciiLower(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower) {
    if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
  }
  return lower;
}

std::string_view Trim(std::string_view text) {
  text = TrimFront(text);
  const auto isLast = [&text](std::string_view blank) { return text.ends_with(blank); };
  while (!text.empty() && MayBeBlank(text.back())) {
    const std::string_view* blank = std::find_if(std::begin(blanks), std::end(blanks), isLast);
    if (blank == std::end(blanks)) break;
    text.remove_suffix(blank->size());
  }
  return text;
}

std::optional<int64_t> ParseInteger(std::string_view text, int64_t lowest, int64_t highest) {
  text = Trim(text);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  if (number < lowest || number > highest) return std::nullopt;
  return number;
}

std::optional<float> ParseFloat(std::string_view text) {
  text = Trim(text);
  if (text == "NaN") return std::numeric_limits<float>::quiet_NaN();
  if (text == "Infinity") return std::numeric_limits<float>::infinity();
  if (text == "-Infinity") return -std::numeric_limits<float>::infinity();

  bool negative = false;
  bool signSeen = false;
  if (text.size() > 1 && text.front() == '(' && text.back() == ')') {
    negative = signSeen = true;
    text = Trim(text.substr(1, text.size() - 2));
  }
  const auto takeSign = [&](char sign) {
    if (signSeen || (sign != '-' && sign != '+')) return false;
    negative = sign == '-';
    return signSeen = true;
  };
  const auto takeCurrency = [&] {
    constexpr std::string_view currency = "\u00A4";
    if (text.starts_with(currency)) text = Trim(text.substr(currency.size()));
    if (text.ends_with(currency)) text = Trim(text.substr(0, text.size() - currency.size()));
  };
  takeCurrency();
  if (!text.empty() && takeSign(text.front())) text = Trim(text.substr(1));
  takeCurrency();
  if (!text.empty() && takeSign(text.back())) text = Trim(text.substr(0, text.size() - 1));

  std::string digits;
  bool fraction = false;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == ',' && !fraction && !digits.empty()) continue;
    fraction |= text[i] == '.' || text[i] == 'e' || text[i] == 'E';
    digits += text[i];
  }
  if (digits.empty() || !(std::isdigit(static_cast<unsigned char>(digits[0])) || digits[0] == '.'))
    return std::nullopt;
  double number = 0;
  const char* first = digits.data();
  const auto [end, error] = std::from_chars(first, first + digits.size(), number);
  if (error != std::errc() || end != first + digits.size()) return std::nullopt;
  const auto narrow = static_cast<float>(negative ? -number : number);
  if (std::isinf(narrow)) return std::nullopt;
  return narrow;
}

int32_t Utf16Length(std::string_view text) {
  int32_t units = 0;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    units += (byte & 0xC0) != 0x80;  // every character counts once,
    units += byte >= 0xF0;           // those beyond the basic plane twice
  }
  return units;
}

int32_t CountCharacters(std::string_view text) {
  return static_cast<int32_t>(std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; }));
}

char* WriteUtf8(char* to, uint32_t character) {
  const auto put = [&to](uint32_t byte) { *to++ = static_cast<char>(byte); };
  if (character < 0x80) {
    put(character);
    return to;
  }
  const int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
  put((0xFF00 >> (following + 1) & 0xFF) | character >> 6 * following);
  for (int i = following - 1; i >= 0; --i) put(0x80 | (character >> 6 * i & 0x3F));
  return to;
}

namespace {

// The bytes of the character there, 0 if it is none.
int CharacterLength(const char* at, const char* end) {
  const auto byte = [at](int i) { return static_cast<unsigned char>(at[i]); };
  const int length = byte(0) < 0x80 ? 1 : byte(0) < 0xC2 ? 0 : byte(0) < 0xE0 ? 2 : byte(0) < 0xF0 ? 3 : 4;
  if (length < 2) return length;
  if (byte(0) > 0xF4 || end - at < length) return 0;
  for (int i = 1; i < length; ++i) {
    if ((byte(i) & 0xC0) != 0x80) return 0;
  }
  const int start = byte(0) << 8 | byte(1);
  const bool unsound = (start >= 0xE000 && start < 0xE0A0) || (start >= 0xEDA0 && start < 0xEE00) ||
                       (start >= 0xF000 && start < 0xF090) || start >= 0xF490;
  return unsound ? 0 : length;
}

// Skips characters of two and three bytes that are certainly valid.
const char* SkipUsual(const char* at, const char* end) {
  while (end - at >= 4) {
    uint32_t four;
    std::memcpy(&four, at, sizeof four);
    const uint32_t first = four & 0xFF;
    if ((four & 0xC0C0F0) == 0x8080E0 && first != 0xE0 && first != 0xED) {
      at += 3;
    } else if ((four & 0xC0E0) == 0x80C0 && first >= 0xC2) {
      at += 2;
    } else {
      break;
    }
  }
  return at;
}

// The first place that is not valid UTF-8, or the end.
const char* FindUnsound(const char* at, const char* end) {
  while (at < end) {
    while (end - at >= 8) {
      uint64_t eight;
      std::memcpy(&eight, at, sizeof eight);
      if (eight & 0x8080808080808080) break;
      at += 8;
    }
    at = SkipUsual(at, end);
    if (at == end) break;
    const int length = CharacterLength(at, end);
    if (length == 0) return at;
    at += length;
  }
  return end;
}

// Converts text with units of two or four bytes.
std::string Utf8Of(std::string_view bytes, size_t width, bool bigEndian) {
  const auto unit = [&](size_t at) {
    uint32_t value = 0;
    for (size_t i = 0; i < width; ++i) {
      value = value << 8 | static_cast<unsigned char>(bytes[at + (bigEndian ? i : width - 1 - i)]);
    }
    return value;
  };
  std::string text;
  for (size_t at = 0; at + width <= bytes.size(); at += width) {
    uint32_t character = unit(at);
    if (width == 2 && character >> 10 == 0x36 && at + 4 <= bytes.size() && unit(at + 2) >> 10 == 0x37) {
      at += 2;
      character = 0x10000 + ((character & 0x3FF) << 10) + (unit(at) & 0x3FF);
    }
    if (character > 0x10FFFF || character >> 11 == 0x1B) character = 0xFFFD;
    char utf8[4];
    text.append(utf8, WriteUtf8(utf8, character));
  }
  return text;
}

}  // namespace

bool IsUtf8(std::string_view text) {
  const char* end = text.data() + text.size();
  return FindUnsound(text.data(), end) == end;
}

std::string RepairUtf8(std::string_view text) {
  std::string repaired;
  const char* at = text.data();
  const char* const end = at + text.size();
  while (true) {
    const char* unsound = FindUnsound(at, end);
    repaired.append(at, unsound);
    if (unsound == end) return repaired;
    repaired += "\uFFFD";
    at = unsound + 1;
  }
}

std::string DecodeFile(std::string bytes) {
  const auto startsWith = [&](std::string_view mark) { return bytes.starts_with(mark); };
  if (startsWith("\xEF\xBB\xBF")) return bytes.substr(3);
  if (startsWith({"\xFF\xFE\0\0", 4})) return Utf8Of(std::string_view(bytes).substr(4), 4, false);
  if (startsWith({"\0\0\xFE\xFF", 4})) return Utf8Of(std::string_view(bytes).substr(4), 4, true);
  if (startsWith("\xFF\xFE")) return Utf8Of(std::string_view(bytes).substr(2), 2, false);
  if (startsWith("\xFE\xFF")) return Utf8Of(std::string_view(bytes).substr(2), 2, true);
  return bytes;
}

std::string EscapeUrl(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    if (byte < 0x80 && (std::isalnum(byte) || std::strchr("-_.!~*'()", c)) && c != '\0') {
      escaped += c;
    } else {
      constexpr char digits[] = "0123456789ABCDEF";
      escaped += {'%', digits[byte >> 4], digits[byte & 15]};
    }
  }
  return escaped;
}

std::string UnescapeUrl(std::string_view text) {
  std::string plain;
  while (!text.empty()) {
    uint8_t byte = 0;
    if (text[0] == '%' && text.size() > 2 &&
        std::from_chars(text.data() + 1, text.data() + 3, byte, 16).ptr == text.data() + 3) {
      plain += static_cast<char>(byte);
      text.remove_prefix(3);
    } else {
      plain += text[0];
      text.remove_prefix(1);
    }
  }
  return IsUtf8(plain) ? plain : RepairUtf8(plain);
}

}  // namespace Json
