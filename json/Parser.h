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
