#pragma once

#include "game/cellar/BattleWords.h"
#include "game/combat/rules/Modifier.h"

// Modifiers that change a rule by being on a combatant. They are recognized by their exact class, and count
// until they are removed, even if they have run out before.

// Attacks on a single enemy must aim at a taunting one.
class TauntModifier final : public Modifier {
 public:
  static void Describe(::Type<TauntModifier>& type) { type.Base<Modifier>(); }
};

// The combatant cannot be a single target while another enemy can.
class InvisibilityModifier final : public Modifier {
 public:
  static void Describe(::Type<InvisibilityModifier>& type) { type.Base<Modifier>(); }
};

// The combatant can choose any target, in spite of taunts and invisibility.
class TrueSightModifier final : public Modifier {
 public:
  static void Describe(::Type<TrueSightModifier>& type) { type.Base<Modifier>(); }
};

class StunModifier final : public Modifier {
 public:
  static void Describe(::Type<StunModifier>& type) { type.Base<Modifier>(); }
};

// Only basic moves can be used.
class AbilityBlockModifier final : public Modifier {
 public:
  static void Describe(::Type<AbilityBlockModifier>& type) { type.Base<Modifier>(); }
};

// The combatant attacks any possible target with its basic move.
class EnrageModifier final : public Modifier {
 public:
  static void Describe(::Type<EnrageModifier>& type) { type.Base<Modifier>(); }
};

// Absorbs one hit on its owner, and is removed.
class AwarenessModifier final : public Modifier {
 public:
  static void Describe(::Type<AwarenessModifier>& type) { type.Base<Modifier>(); }
};

class ImmunityModifier final : public Modifier {
 public:
  BattleWords::ImmunityType ImmunityType = BattleWords::ImmunityType::Damage;

  std::string_view GetSubType() const override { return Json::NameOf(ImmunityType); }
  std::string GetDescription() const override;

  static void Describe(::Type<ImmunityModifier>& type);
};

// For abilities that deal damage: whether they ignore shields.
class IgnoreShieldModifier final : public Modifier {
 public:
  bool Value = false;

  std::string GetDescription() const override;

  static void Describe(::Type<IgnoreShieldModifier>& type);
};
