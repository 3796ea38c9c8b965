#pragma once

#include "json/Value.h"

namespace Json {

// Backslashes and member names are written as they are: Factory::CreateStringSanitized is for text that a
// player typed. Data becomes <Base64>, which the parser does not read.
class Writer {
 public:
  static std::string Write(const Value& value, bool prettyPrint = true, std::string_view tab = "    ",
                           int32_t startingCapacity = 1024);
};

}  // namespace Json
