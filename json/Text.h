#pragma once

#include "json/Standard.h"

// Numbers and text in a form that is the same on every device, whatever its language.
namespace Json {

// At most 7 significant digits: 0.1, 1234567, 1.234568E+07, 1E-05, NaN, Infinity.
std::string FormatFloat(float value);
// The same without a string: writes up to 16 bytes, and returns the place after the last one.
char* FormatFloat(char* to, float value);
// The same with at most 15 digits.
std::string FormatDouble(double value);

// A whole decimal number with an optional sign and white space around it. Nothing else is accepted.
std::optional<int64_t> ParseInteger(std::string_view text, int64_t lowest, int64_t highest);

// Accepts every common way to write a number: "1,234.5", "(7)", "3-", "1e5", "NaN".
std::optional<float> ParseFloat(std::string_view text);

// How many UTF-16 units the text takes.
int32_t Utf16Length(std::string_view text);
int32_t CountCharacters(std::string_view text);  // for the limits of texts: each character counts as one

bool IsUtf8(std::string_view text);
// Replaces invalid UTF-8 by U+FFFD.
std::string RepairUtf8(std::string_view text);

// The text of a file: UTF-8 unless it starts with the mark of another encoding. The mark is left out.
std::string DecodeFile(std::string bytes);

// For parts of an address: all but letters, digits and -_.!~*'() becomes %XX. A "+" does not mean a blank.
std::string EscapeUrl(std::string_view text);
std::string UnescapeUrl(std::string_view text);

// Writes one character and returns the place after it.
char* WriteUtf8(char* to, uint32_t character);

// Changes A to Z to small letters; all others stay.
std::string AsciiLower(std::string_view text);

// Removes the white space at both ends, or only at the front.
std::string_view Trim(std::string_view text);
std::string_view TrimFront(std::string_view text);

}  // namespace Json
