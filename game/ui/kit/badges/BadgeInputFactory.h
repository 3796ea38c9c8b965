#pragma once

#include "game/ui/kit/badges/BadgeInput.h"

class BadgeInputFactory {
 public:
  // A kind that counts nothing gives an input that is always 0.
  static std::unique_ptr<BadgeInput> CreateBadgeInput(const BadgeDefinition::Input& inputDefinition);
};
