#pragma once

#include "json/Enum.h"
#include "json/OrderedMap.h"

JSON_ENUM(ValidationErrorType, Uncategorized, MissingDataReference, Localization, NullValue, InvalidBoolean,
          MissingAsset, InvalidStringArrayValue, InvalidEnumeration);

// The result of a run: the problems by kind, and how many elements of each source are valid.
class ValidationReport {
 public:
  void Log(ValidationErrorType type, const std::string& line);
  // An element is valid only if it was valid each time.
  void Count(const std::string& source, const std::string& element, bool valid);

  std::string Summary() const;  // a line for each kind of problem that was found
  std::string Text() const;

 private:
  std::vector<std::pair<ValidationErrorType, std::vector<std::string>>>
      _log;  // in the order in which they were found
  Json::OrderedMap<std::map<std::string, bool>> _elements;
};
