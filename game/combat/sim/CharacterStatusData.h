#pragma once

#include "json/Builder.h"
#include "json/OrderedMap.h"

class CombatantInstance;

// A character's state after one battle, and therefore at the start of the next one.
class CharacterStatusData {
 public:
  float Speed = 0;
  bool HasBeenDead = true;  // an empty status is that of a dead character
  Json::OrderedMap<int32_t> AbilityCooldowns;

  CharacterStatusData() = default;
  CharacterStatusData(int32_t health, int32_t maxHealth, int32_t shields, float speed, bool hasBeenDead,
                      Json::OrderedMap<int32_t> abilityCooldowns = {});
  static CharacterStatusData CreateFromCombatant(const CombatantInstance& combatant);
  static CharacterStatusData FromJson(const Json::Value& json);
  Json::Builder Save() const;

  // None of these is ever below 0.
  int32_t Health() const { return _health; }
  int32_t MaxHealth() const { return _maxHealth; }
  int32_t Shields() const { return _shields; }
  void SetHealth(int32_t health) { _health = std::max(health, 0); }
  void SetMaxHealth(int32_t maxHealth) { _maxHealth = std::max(maxHealth, 0); }
  void SetShields(int32_t shields) { _shields = std::max(shields, 0); }
  bool IsDead() const { return _health < 1; }

  bool ContainsAbilityCooldown(std::string_view id) const { return AbilityCooldowns.contains(id); }
  int32_t GetAbilityCooldownOrDefault(std::string_view id, int32_t defaultValue) const {
    return ContainsAbilityCooldown(id) ? AbilityCooldowns.at(id) : defaultValue;
  }

 private:
  int32_t _health = 0;
  int32_t _maxHealth = 0;
  int32_t _shields = 0;
};

// The statuses of a team by the ids of its characters.
using CharacterStatusMap = Json::OrderedMap<CharacterStatusData>;
