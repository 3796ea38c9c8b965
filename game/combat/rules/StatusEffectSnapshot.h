#pragma once

#include "game/cellar/RuleEnums.h"

class CharacterModifier;
class Lifecycle;
class MoveInstance;

// A modifier or a move on a combatant as the battle screens show it: the way it was at one moment.
class StatusEffectSnapshot {
 public:
  static constexpr int32_t noVisibilityOrder = 1000;  // of an effect whose record gives none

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
  // They keep the texts.
  std::shared_ptr<const void> _definition;
  std::shared_ptr<const Lifecycle> _lifecycle;
};
