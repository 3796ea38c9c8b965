#pragma once

#include "json/Value.h"

namespace Json {

enum class ParseObjectFlag : int32_t;

// Its message says what is wrong, and for most faults the place with the text around it.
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
  // For what people write: a name that is in its object twice is a mistake, and so is what is no UTF-8.
  static Value ParseWritten(std::string_view text);

  // The tree of an object; whoever calls it includes json/Reflection.h.
  template <class T>
  static Value ParseObject(const T& object, ParseObjectFlag flags);

  // Parses on another thread. Whoever asked steps the task once in each frame until it says that it is done;
  // the callback was called then. A text that does not parse throws there, and the task is done as well.
  struct Task {
    std::future<Value> result;
    std::function<void(Value)> callback;
    bool Step();
  };
  static Task ParseAsync(std::string text, std::function<void(Value)> callback);
};

}  // namespace Json
