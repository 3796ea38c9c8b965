#pragma once

#include "game/cellar/BattleWords.h"
#include "game/combat/rules/Modifier.h"

// Modifiers whose mere presence on a combatant changes a rule. They are recognised by their exact class, and
// count until they are taken off, also after they have run out.

// Attacks on a single enemy must aim at a taunting one.
class TauntModifier final : public Modifier {
 public:
  static void Describe(::Type<TauntModifier>& type) { type.Base<Modifier>(); }
};

// Cannot be singled out while another enemy can.
class InvisibilityModifier final : public Modifier {
 public:
  static void Describe(::Type<InvisibilityModifier>& type) { type.Base<Modifier>(); }
};

// Neither taunts nor invisibility keep the combatant from choosing its target.
class TrueSightModifier final : public Modifier {
 public:
  static void Describe(::Type<TrueSightModifier>& type) { type.Base<Modifier>(); }
};

class StunModifier final : public Modifier {
 public:
  static void Describe(::Type<StunModifier>& type) { type.Base<Modifier>(); }
};

// Leaves only the basic moves.
class AbilityBlockModifier final : public Modifier {
 public:
  static void Describe(::Type<AbilityBlockModifier>& type) { type.Base<Modifier>(); }
};

// Attacks whomever it can, with its basic move.
class EnrageModifier final : public Modifier {
 public:
  static void Describe(::Type<EnrageModifier>& type) { type.Base<Modifier>(); }
};

// Takes one hit in its owner's place and is gone.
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

// Among the modifiers of an ability that deals damage: whether that passes through shields.
class IgnoreShieldModifier final : public Modifier {
 public:
  bool Value = false;

  std::string GetDescription() const override;

  static void Describe(::Type<IgnoreShieldModifier>& type);
};
