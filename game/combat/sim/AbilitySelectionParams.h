#pragma once

#include "engine/base/Tracked.h"
#include "json/OrderedMap.h"

class EventManager;
class Object;

// The mark over a combatant that can be chosen.
struct Target {
  int32_t floaterID = 0;
  std::string targetCombatantID;
  Ref<Object> floater;
};

// What a screen that lists the targets of a move needs to report the player's choice.
struct AbilitySelectionParams {
  std::string characterID;
  Json::OrderedMap<int32_t> abilityCooldowns;
  std::string abilityProtoID;
  std::vector<Target> targetFloaters;

  // A negative index means that nothing was chosen.
  void OnSelectionMade(int32_t index, EventManager& events) const;
};
