#pragma once

#include "json/Value.h"

namespace Json {

// Its message names line, column and the text around the place.
class ParseException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class Parser {
 public:
  // The whole text must be one value; an empty text is null. Throws ParseException.
  static Value Parse(std::string_view text);
  static Value ParseFile(const std::string& path);
};

}  // namespace Json
