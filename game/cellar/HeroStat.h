#pragma once

#include "json/Enum.h"

// All stats of a character. Their values are in the game data.
JSON_ENUM(HeroStat, None, Strength, AtkMod, SpcMod, Agility, DRMod, Stamina, Intelligence, HP, Turn, XPMod,
          TalentPoint, Cooldown, Taunt, HealMod, HitChanceMod, Empower, Resistance, CriticalChance,
          CriticalDamage, Evasion, Speed, AffinityPower, AffinityDefense, ShieldHP, Any);
