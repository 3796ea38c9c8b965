#pragma once

#include "json/Value.h"

namespace Json {

// The compiled form of a tree: a file that is read in place. Each text is stored only once, in a table at the
// front. The members of an object are sorted by the hashes of their names. A hash of the whole file reveals
// damage.
//
// Values from a compiled file differ a little from others: members come in the order of their hashes, text is
// not converted to numbers, Size of a text counts bytes, and IsEmpty is true for numbers.
class Compiler {
 public:
  class CompilerException : public std::runtime_error {
   public:
    using std::runtime_error::runtime_error;
  };

  static std::string Compile(const Value& value, uint32_t fileVersion = 0, uint32_t stringHashSalt = 0);

  // Checks the whole file first. Throws CompilerException if it is damaged or has another version, and
  // std::out_of_range if something in it refers to a place outside.
  static Value Parse(std::string file, uint32_t fileVersion = 0);
  static Value Parse(std::shared_ptr<const std::string> file, uint32_t fileVersion = 0);  // without a copy

  static uint32_t FnvHash32Data(std::string_view bytes, uint32_t start);
  static uint32_t FnvHash32String(std::string_view text, uint32_t start) {
    return FnvHash32Data(text, start);
  }
  static uint32_t FnvHash32UInt(uint32_t number, uint32_t start);
};

}  // namespace Json
