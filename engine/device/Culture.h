#pragma once

#include "json/Standard.h"

// How the game's language writes numbers and dates and sorts its words. Process-wide; data files never use
// it.
class Culture {
 public:
  static void Set(const std::string& name);  // "pt-BR"
  static const std::string& Name();

  // "N0", "N1", "N2": grouped digits with so many decimals; "F3": without groups; "": no more than the number
  // needs. Halves are rounded away from zero, a float as it is written in decimals.
  static std::string Format(int64_t number, std::string_view format = "N0");
  static std::string Format(int32_t number, std::string_view format = "N0") {
    return Format(int64_t{number}, format);
  }
  static std::string Format(float number, std::string_view format);
  static std::string Format(double number, std::string_view format);
  // Reads the whole text as Format writes it.
  static std::optional<double> Parse(const std::string& text);

  static int Compare(const std::string& a, const std::string& b);  // below 0 when a comes first
  // As searches compare texts: whatever their capitals are, and however their marks are encoded.
  static std::string Folded(const std::string& text);
  static bool IsBlank(const std::string& text);                // there is nothing to see in it
  static std::string LowerInvariant(const std::string& text);  // whatever the language
  static std::string Upper(const std::string& text);

  // "7/31/26", in UTC
  static std::string ShortDate(int64_t unixSeconds);
};
