#pragma once

#include "json/Standard.h"

class OstrelApp;

// What the player's experience items can do for one of his heroes.
// later: the shopping cart, its price and its way to the server
class HeroLevelUpUC {
 public:
  void Setup(const OstrelApp& app) { _app = &app; }

  bool IsMaxLevel(std::string_view characterProtoId) const;
  // All items together are worth the whole of the hero's present level.
  bool HasEnoughXPToCoverLevelUp(std::string_view characterProtoId) const;

 private:
  const OstrelApp* _app = nullptr;
};
