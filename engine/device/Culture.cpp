#include "engine/device/Culture.h"

#include <unicode/bytestream.h>
#include <unicode/normalizer2.h>
#include <unicode/ucol.h>
#include <unicode/udat.h>
#include <unicode/unum.h>
#include <unicode/ustring.h>

#include "json/Text.h"

namespace {

std::string name = "en-US";
// Created when first needed in this culture.
icu::LocalUCollatorPointer collator;
std::map<std::string, icu::LocalUNumberFormatPointer, std::less<>> numberFormats;

std::u16string ToUtf16(std::string_view text) {
  std::u16string wide(text.size(), u'\0');
  int32_t length = 0;
  UErrorCode error = U_ZERO_ERROR;
  u_strFromUTF8WithSub(wide.data(), static_cast<int32_t>(wide.size()), &length, text.data(),
                       static_cast<int32_t>(text.size()), 0xFFFD, nullptr, &error);
  wide.resize(static_cast<size_t>(length));
  return wide;
}

std::string ToUtf8(const UChar* text, int32_t size) {
  std::string narrow(static_cast<size_t>(size) * 3, '\0');
  int32_t length = 0;
  UErrorCode error = U_ZERO_ERROR;
  u_strToUTF8WithSub(narrow.data(), static_cast<int32_t>(narrow.size()), &length, text, size, 0xFFFD, nullptr,
                     &error);
  narrow.resize(static_cast<size_t>(length));
  return narrow;
}

UNumberFormat* NumberFormat(std::string_view format) {
  if (const auto known = numberFormats.find(format); known != numberFormats.end())
    return known->second.getAlias();
  UErrorCode error = U_ZERO_ERROR;
  UNumberFormat* made = unum_open(UNUM_DECIMAL, nullptr, 0, name.c_str(), nullptr, &error);
  if (!made) throw std::runtime_error("No number format for " + name);
  numberFormats.emplace(format, icu::LocalUNumberFormatPointer(made));

  const bool fixed = format.size() == 2 && (format[0] == 'N' || format[0] == 'F');
  unum_setAttribute(made, UNUM_ROUNDING_MODE, UNUM_ROUND_HALFUP);
  unum_setAttribute(made, UNUM_GROUPING_USED, format.starts_with('N'));
  unum_setAttribute(made, UNUM_MINIMUM_GROUPING_DIGITS, 1);
  unum_setAttribute(made, UNUM_MIN_FRACTION_DIGITS, fixed ? format[1] - '0' : 0);
  unum_setAttribute(made, UNUM_MAX_FRACTION_DIGITS, fixed ? format[1] - '0' : 15);
  return made;
}

std::string FormatDigits(const std::string& digits, std::string_view format) {
  UChar text[400];
  UErrorCode error = U_ZERO_ERROR;
  const int32_t length =
      unum_formatDecimal(NumberFormat(format), digits.data(), static_cast<int32_t>(digits.size()), text,
                         std::size(text), nullptr, &error);
  if (U_FAILURE(error)) return digits;
  // A number that rounds to zero has no sign.
  std::string formatted = ToUtf8(text, length);
  const bool zero = formatted.find_first_of("123456789") == std::string::npos;
  return zero && formatted.starts_with('-') ? formatted.substr(1) : formatted;
}

std::string FormatDate(int64_t unixSeconds, UDateFormatStyle time, UDateFormatStyle date) {
  UErrorCode error = U_ZERO_ERROR;
  const icu::LocalUDateFormatPointer format(
      udat_open(time, date, name.c_str(), u"UTC", 3, nullptr, 0, &error));
  UChar text[100];
  const int32_t length = udat_format(format.getAlias(), static_cast<double>(unixSeconds) * 1000, text,
                                     std::size(text), nullptr, &error);
  return U_SUCCESS(error) ? ToUtf8(text, length) : "";
}

}  // namespace

void Culture::Set(const std::string& culture) {
  name = culture;
  collator.adoptInstead(nullptr);
  numberFormats.clear();
}
const std::string& Culture::Name() {
  return name;
}

std::string Culture::Format(int64_t number, std::string_view format) {
  return FormatDigits(std::to_string(number), format);
}
std::string Culture::Format(float number, std::string_view format) {
  return FormatDigits(Json::FormatFloat(number), format);
}
std::string Culture::Format(double number, std::string_view format) {
  char digits[32];
  std::snprintf(digits, sizeof digits, "%.15g", number);
  return FormatDigits(digits, format);
}

std::optional<double> Culture::Parse(const std::string& text) {
  const std::u16string wide = ToUtf16(text);
  int32_t end = 0;
  UErrorCode error = U_ZERO_ERROR;
  const double number =
      unum_parseDouble(NumberFormat("N2"), wide.data(), static_cast<int32_t>(wide.size()), &end, &error);
  if (U_FAILURE(error) || end != static_cast<int32_t>(wide.size())) return std::nullopt;
  return number;
}

int Culture::Compare(const std::string& a, const std::string& b) {
  UErrorCode error = U_ZERO_ERROR;
  if (collator.isNull()) collator.adoptInstead(ucol_open(name.c_str(), &error));
  return ucol_strcollUTF8(collator.getAlias(), a.data(), static_cast<int32_t>(a.size()), b.data(),
                          static_cast<int32_t>(b.size()), &error);
}

std::string Culture::Folded(const std::string& text) {
  std::string folded;
  icu::StringByteSink<std::string> sink(&folded);
  UErrorCode error = U_ZERO_ERROR;
  const icu::Normalizer2* letters = icu::Normalizer2::getNFKCCasefoldInstance(error);
  letters->normalizeUTF8(0, text, sink, nullptr, error);
  return folded;
}

bool Culture::IsBlank(const std::string& text) {
  return Json::Trim(Folded(text)).empty();
}

std::string Culture::LowerInvariant(const std::string& text) {
  const std::u16string wide = ToUtf16(text);
  std::u16string lower(wide.size() * 3, u'\0');
  UErrorCode error = U_ZERO_ERROR;
  const int32_t length = u_strToLower(lower.data(), static_cast<int32_t>(lower.size()), wide.data(),
                                      static_cast<int32_t>(wide.size()), "", &error);
  return ToUtf8(lower.data(), length);
}

std::string Culture::Upper(const std::string& text) {
  const std::u16string wide = ToUtf16(text);
  std::u16string upper(wide.size() * 3, u'\0');
  UErrorCode error = U_ZERO_ERROR;
  const int32_t length = u_strToUpper(upper.data(), static_cast<int32_t>(upper.size()), wide.data(),
                                      static_cast<int32_t>(wide.size()), name.c_str(), &error);
  return ToUtf8(upper.data(), length);
}

std::string Culture::ShortDate(int64_t unixSeconds) {
  return FormatDate(unixSeconds, UDAT_NONE, UDAT_SHORT);
}
