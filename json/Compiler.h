#pragma once

#include "json/Value.h"

namespace Json {

// The compiled form of a tree: one file that is read in place. Every text stands once in a table at the
// front, the members of an object are sorted by the hash of their names, and a hash over all of it shows
// damage.
//
// What is read from it differs a little from a plain tree: members come in the order of their hashes, text is
// not converted to numbers, Size of a text counts bytes, and numbers call themselves empty.
class Compiler {
 public:
  class CompilerException : public std::runtime_error {
   public:
    using std::runtime_error::runtime_error;
  };

  static std::string Compile(const Value& value, uint32_t fileVersion = 0, uint32_t stringHashSalt = 0);

  // Checks the whole file before any of it is trusted. Throws CompilerException if it is damaged or of
  // another version, std::out_of_range if something in it lies outside.
  static Value Parse(std::string file, uint32_t fileVersion = 0);
  static Value Parse(std::shared_ptr<const std::string> file, uint32_t fileVersion = 0);  // without a copy

  static uint32_t FnvHash32Data(std::string_view bytes, uint32_t start);
  static uint32_t FnvHash32String(std::string_view text, uint32_t start) {
    return FnvHash32Data(text, start);
  }
  static uint32_t FnvHash32UInt(uint32_t number, uint32_t start);
};

}  // namespace Json
