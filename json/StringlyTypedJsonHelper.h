#pragma once

#include "json/Value.h"

// Converts flat JSON objects to the query of an address, key=value&key=value, and back. On the way back, only
// true and false are recognized; everything else stays text.
class StringlyTypedJsonHelper {
 public:
  // Throws std::invalid_argument for a member without a text form, or with one too long for an address.
  static std::string JsonObjectToQueryString(const Json::Value& json, bool addLeadingAmpersand = false);
  // Names stay as they are written. A name without "=" is null.
  static Json::Value QueryStringToJsonObject(std::string_view queryString);
  // Throws std::invalid_argument for a name that is there twice.
  static Json::Value QueryStringToJsonObject(const std::vector<std::pair<std::string, std::string>>& pairs);
  static Json::Value JsonValueFromString(const std::string& value);
};
