#pragma once

#include "json/Value.h"

// Thrown by whoever says no; nothing has changed then. The client reads {"success": false, "error": text} and
// the members of `details` beside them.
class Refusal : public std::runtime_error {
 public:
  explicit Refusal(const std::string& text, Json::Value details = {})
      : std::runtime_error(text), details(std::move(details)) {}

  Json::Value details;
};
