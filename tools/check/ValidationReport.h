#pragma once

#include "json/Enum.h"
#include "json/OrderedMap.h"

JSON_ENUM(ValidationErrorType, Uncategorized, MissingDataReference, Localization, NullValue, InvalidBoolean,
          MissingAsset, InvalidStringArrayValue, InvalidEnumeration);

// What a run has found: the problems by their kinds, and how much of each source is sound.
class ValidationReport {
 public:
  void Log(ValidationErrorType type, const std::string& line);
  // An element is valid if it was so each time.
  void Count(const std::string& source, const std::string& element, bool valid);

  std::string Summary() const;  // a line for each kind of problem that there was
  std::string Text() const;

 private:
  std::vector<std::pair<ValidationErrorType, std::vector<std::string>>>
      _log;  // in the order in which they came
  Json::OrderedMap<std::map<std::string, bool>> _elements;
};
