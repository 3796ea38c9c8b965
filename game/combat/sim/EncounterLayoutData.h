#pragma once

#include "game/data/records/ScriptedBattlePrototype.h"
#include "json/Builder.h"

// One wave of a battle: who defends, in team order.
class EncounterLayoutData {
 public:
  std::vector<std::string> DefenderStatusEffects;  // loaded and saved, but not used
  std::vector<EncounterCharacterSlotMapping> Defenders;

  Json::Builder Save() const;

  static void Describe(Type<EncounterLayoutData>& type);
};
