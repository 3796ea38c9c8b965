#pragma once

#include "json/Value.h"

// Throw this to refuse an action; all its changes are then undone. The client receives {"success": false,
// "error": text}, together with the members of `details`.
class Refusal : public std::runtime_error {
 public:
  explicit Refusal(const std::string& text, Json::Value details = {})
      : std::runtime_error(text), details(std::move(details)) {}

  Json::Value details;
};
