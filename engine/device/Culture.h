#pragma once

#include "json/Standard.h"

// How the game's language writes numbers and dates, and sorts words. It is global. Data files never use it.
class Culture {
 public:
  static void Set(const std::string& name);  // "pt-BR"
  static const std::string& Name();

  // "N0", "N1", "N2": grouped digits with that many decimals; "F3": not grouped; "": no more than needed.
  // Halves are rounded away from zero. A float counts as the decimal number that it is written as.
  static std::string Format(int64_t number, std::string_view format = "N0");
  static std::string Format(int32_t number, std::string_view format = "N0") {
    return Format(int64_t{number}, format);
  }
  static std::string Format(float number, std::string_view format);
  static std::string Format(double number, std::string_view format);
  // Reads a number as Format writes it. The text must contain nothing else.
  static std::optional<double> Parse(const std::string& text);

  static int Compare(const std::string& a, const std::string& b);  // below 0 when a comes first
  // For searches: the text without differences in case, or in how its accents are encoded.
  static std::string Folded(const std::string& text);
  static bool IsBlank(const std::string& text);                // has no visible characters
  static std::string LowerInvariant(const std::string& text);  // independent of the language
  static std::string Upper(const std::string& text);

  // "7/31/26", in UTC
  static std::string ShortDate(int64_t unixSeconds);
};
