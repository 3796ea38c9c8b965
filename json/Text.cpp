#include "json/Text.h"

#include <charconv>

namespace Json {

namespace {

std::string Format(double value, int precision) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  if (value == 0) return "0";

  char scientific[32];
  const char* end = std::to_chars(scientific, scientific + sizeof scientific, value,
                                  std::chars_format::scientific, precision - 1)
                        .ptr;
  const char* mark = std::find(static_cast<const char*>(scientific), end, 'e');
  int exponent = 0;
  std::from_chars(mark[1] == '+' ? mark + 2 : mark + 1, end, exponent);

  std::string digits;
  for (const char* c = scientific; c != mark; ++c) {
    if (*c >= '0' && *c <= '9') digits += *c;
  }
  digits.resize(digits.find_last_not_of('0') + 1);

  std::string text = value < 0 ? "-" : "";
  if (exponent < -4 || exponent >= precision) {
    text += digits[0];
    if (digits.size() > 1) text += "." + digits.substr(1);
    const std::string power = std::to_string(std::abs(exponent));
    return text + (exponent < 0 ? "E-" : "E+") + (power.size() < 2 ? "0" : "") + power;
  }
  if (exponent < 0) return text + "0." + std::string(-exponent - 1, '0') + digits;
  const size_t whole = exponent + 1;
  if (digits.size() <= whole) return text + digits + std::string(whole - digits.size(), '0');
  return text + digits.substr(0, whole) + "." + digits.substr(whole);
}

}  // namespace

std::string FormatFloat(float value) {
  return Format(value, 7);
}
std::string FormatDouble(double value) {
  return Format(value, 15);
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view white = " \t\n\v\f\r";
  const size_t first = text.find_first_not_of(white);
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(white) - first + 1);
}

std::optional<int64_t> ParseInteger(std::string_view text, int64_t lowest, int64_t highest) {
  text = Trim(text);
  if (text.starts_with('+')) text.remove_prefix(1);
  if (text.empty() || (text[0] == '-' && text.size() > 1 && text[1] == '+')) return std::nullopt;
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
  if (number > std::numeric_limits<float>::max()) return std::nullopt;
  return static_cast<float>(negative ? -number : number);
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

}  // namespace Json
