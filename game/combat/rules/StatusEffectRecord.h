#pragma once

#include "game/combat/rules/RuleObject.h"
#include "game/combat/rules/StatusEffectSnapshot.h"

// The fields that moves and modifiers have in common, because both can be status effects of a combatant.
class StatusEffectRecord {
 public:
  bool DisplayStatusEffectIcon = false;  // if false, the effect is never removed, stolen or copied
  SpriteId Icon;
  TextId Name;
  TextId Description;
  int32_t VisibilityOrder = StatusEffectSnapshot::noVisibilityOrder;
  bool CanNotBeRemoved = false;
  bool CanBeCopied = true;

  // Takes a missing icon or name from the details for such an effect.
  void TakeMissingFrom(const StatusEffectDetailsData& details, std::string_view type,
                       std::string_view subType, float value);

  static void Describe(Type<StatusEffectRecord>& type);

 protected:
  // Called after the fields have been read. In these fields, a value of the wrong type counts as missing.
  void ForgetWrongValues(const Json::Value& record);
};
