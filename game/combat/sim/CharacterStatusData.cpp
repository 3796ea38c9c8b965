#include "game/combat/sim/CharacterStatusData.h"

#include "game/combat/sim/CombatantInstance.h"
#include "json/Converter.h"

CharacterStatusData::CharacterStatusData(int32_t health, int32_t maxHealth, int32_t shields, float speed,
                                         bool hasBeenDead)
    : Speed(speed), HasBeenDead(hasBeenDead) {
  SetHealth(health);
  SetMaxHealth(maxHealth);
  SetShields(shields);
}

// Health is kept in proportion to what the character itself brings, without the modifiers of the battle.
CharacterStatusData CharacterStatusData::CreateFromCombatant(const CombatantInstance& combatant) {
  CharacterStatusData status;
  for (const auto& move : combatant.MoveList()) status.AbilityCooldowns[move->Id()] = move->CurrentCooldown();
  status.SetMaxHealth(combatant.GetMaxHPWithGearAsInt());
  status.SetHealth(RoundHalfToEven(combatant.HealthPercentage() * static_cast<float>(status._maxHealth)));
  status.SetShields(combatant.Shields());
  status.Speed = combatant.CurrentSpeed();
  status.HasBeenDead = combatant.HasBeenDead();
  return status;
}

CharacterStatusData CharacterStatusData::FromJson(const Json::Value& json) {
  CharacterStatusData status(json["health"].AsInt(), json["maxHealth"].AsInt(), json["shields"].AsInt(),
                             json["speed"].AsFloat(), json["hasBeenDead"].AsBoolean());
  status.AbilityCooldowns =
      Json::Converter::AsObjectDictionary<int32_t>(json["abilityCooldowns"], &Json::Value::AsInt);
  return status;
}

Json::Builder CharacterStatusData::Save() const {
  Json::Builder json;
  json["health"] = _health;
  json["maxHealth"] = _maxHealth;
  json["shields"] = _shields;
  json["speed"] = Speed;
  json["hasBeenDead"] = HasBeenDead;
  json["abilityCooldowns"] =
      Json::Builder::Build(AbilityCooldowns, [](int32_t cooldown) { return cooldown; });
  return json;
}
