#include "game/combat/sim/CharacterStatusData.h"

#include "game/cellar/Points.h"
#include "game/combat/sim/CombatantInstance.h"
#include "json/Converter.h"

CharacterStatusData::CharacterStatusData(int32_t health, int32_t maxHealth, int32_t shields, float speed,
                                         bool hasBeenDead, Json::OrderedMap<int32_t> abilityCooldowns)
    : Speed(speed), HasBeenDead(hasBeenDead), AbilityCooldowns(std::move(abilityCooldowns)) {
  SetHealth(health);
  SetMaxHealth(maxHealth);
  SetShields(shields);
}

// Health is stored in proportion to the character's own maximum, without the modifiers of the battle. Halves
// are rounded to the even number, but never to 0 for somebody who is alive.
CharacterStatusData CharacterStatusData::CreateFromCombatant(const CombatantInstance& combatant) {
  const int32_t maxHealth = combatant.GetMaxHPWithGearAsInt();
  const int32_t health =
      TruncateToPoints(std::nearbyint(combatant.HealthPercentage() * static_cast<float>(maxHealth)));
  return {combatant.HasHealthLeft() ? std::max(health, 1) : 0,
          maxHealth,
          combatant.Shields(),
          combatant.CurrentSpeed(),
          combatant.HasBeenDead(),
          combatant.GetMoveCooldowns()};
}

CharacterStatusData CharacterStatusData::FromJson(const Json::Value& json) {
  return {json["health"].AsInt(),
          json["maxHealth"].AsInt(),
          json["shields"].AsInt(),
          json["speed"].AsFloat(),
          json["hasBeenDead"].AsBoolean(),
          Json::Converter::AsObjectDictionary<int32_t>(json["abilityCooldowns"], &Json::Value::AsInt)};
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
