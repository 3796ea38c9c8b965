#pragma once

#include "game/cellar/RuleEnums.h"

class CharacterModifier;
class Lifecycle;
class MoveInstance;

// The state of a combatant's modifier or move at one moment, for the battle screens.
class StatusEffectSnapshot {
 public:
  static constexpr int32_t noVisibilityOrder = 1000;  // for effects whose record has none

  explicit StatusEffectSnapshot(const CharacterModifier& modifier);
  explicit StatusEffectSnapshot(const MoveInstance& move);

  std::string_view Type;     // "ImmunityModifier"
  std::string_view SubType;  // "Healing"
  float Value = 0;
  bool DisplayIcon = false;
  std::string_view Icon;
  std::string_view Name;
  std::string_view Description;
  std::string_view LifecycleType;
  int32_t LifecycleTicks = 0;
  bool IsPassive = false;
  PassiveMoveType PassiveType = PassiveMoveType::None;
  bool IsAlive = true;
  StatusEffectTagType Tag = StatusEffectTagType::None;
  int32_t VisibilityOrder = 0;

 private:
  // These keep the texts alive.
  std::shared_ptr<const void> _definition;
  std::shared_ptr<const Lifecycle> _lifecycle;
};
