#pragma once

#include "game/cellar/HeroStat.h"
#include "game/combat/rules/Modifier.h"

// Changes one stat.
class StatModifier final : public Modifier {
 public:
  HeroStat Stat = HeroStat::None;
  float StatValue = 0;
  StatScoringType ScoringType = StatScoringType::None;

  std::string_view GetSubType() const override { return Json::NameOf(Stat); }
  float GetValue() const override { return StatValue; }
  // Includes what children for the same stat add. Their percentages refer to this modifier's own value.
  float GetValue(MoveExecutionInfo& execInfo) const;
  std::string GetDescription() const override;

  static void Describe(::Type<StatModifier>& type);
};
