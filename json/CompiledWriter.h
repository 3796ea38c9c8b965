#pragma once

#include "json/Compiled.h"

namespace Json {

// Puts a compiled file together: the header, then the table of texts, then the values.
class CompiledWriter {
 public:
  CompiledWriter(uint32_t fileVersion, uint32_t salt);

  uint32_t Position() const;
  void PutText(std::string_view text, uint32_t hash);
  void StartValues() { PutAt(rootPosition, Position()); }
  std::string Finish();  // with the hash

  template <class T>
  void Put(T number) {
    _file.append(reinterpret_cast<const char*>(&number), sizeof number);
  }
  template <class T>
  void Put(CompiledValueType tag, T number) {
    Put(tag);
    Put(number);
  }
  void PutAt(uint32_t position, uint32_t number) {
    std::memcpy(_file.data() + position, &number, sizeof number);
  }
  void PutBytes(std::string_view bytes) { _file += bytes; }

  // Uses the smallest form that the number fits into.
  void PutWhole(int64_t number, bool isInt);
  void PutCount(CompiledValueType narrow, size_t count);
  // Leaves room for positions that are filled in later.
  uint32_t PutSlots(size_t count);

 private:
  std::string _file;
};

uint32_t HashCompiled(std::string_view file, uint32_t fileVersion);

}  // namespace Json
