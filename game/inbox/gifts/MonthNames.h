#pragma once

#include "json/Standard.h"

class LocalizationManager;

// The months of the login bonuses, in the player's language.
struct MonthNames {
  static std::string Of(const LocalizationManager& texts, int64_t time, int32_t monthDelta = 0);
};
