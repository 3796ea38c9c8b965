#pragma once

#include "json/Value.h"

namespace Json {

enum class ParseObjectFlag : int32_t;

// Its message says what is wrong, and mostly also where, with the text around that place.
class ParseException : public std::runtime_error {
 public:
  ParseException(const std::string& message, int32_t line, int32_t column)
      : std::runtime_error(message), _line(line), _column(column) {}
  int32_t Line() const { return _line; }
  int32_t Column() const { return _column; }

 private:
  int32_t _line;
  int32_t _column;
};

class Parser {
 public:
  // The whole text must be one value; an empty text is null. Throws ParseException.
  static Value Parse(std::string_view text);
  static Value ParseFile(const std::string& path);
  // For files that people write: here, repeated names in an object and invalid UTF-8 are errors.
  static Value ParseWritten(std::string_view text);

  // The JSON tree of a C++ object. To call this, include json/Reflection.h.
  template <class T>
  static Value ParseObject(const T& object, ParseObjectFlag flags);

  // Parses on another thread. The caller must call Step in each frame until it returns true; the callback has
  // been called by then. If the text is not valid, Step throws, and the task is done, too.
  struct Task {
    std::future<Value> result;
    std::function<void(Value)> callback;
    bool Step();
  };
  static Task ParseAsync(std::string text, std::function<void(Value)> callback);
};

}  // namespace Json
