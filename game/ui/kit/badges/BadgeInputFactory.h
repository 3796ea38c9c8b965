#pragma once

#include "game/ui/kit/badges/BadgeInput.h"

class BadgeInputFactory {
 public:
  // An unknown kind gives an input that is always 0, and a warning in the log.
  static std::unique_ptr<BadgeInput> CreateBadgeInput(const BadgeDefinition::Input& inputDefinition);
};
