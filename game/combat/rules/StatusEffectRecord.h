#pragma once

#include "game/combat/rules/RuleObject.h"
#include "game/combat/rules/StatusEffectSnapshot.h"

// What the records of moves and of modifiers both say, because both can sit on a combatant as a status
// effect.
class StatusEffectRecord {
 public:
  bool DisplayStatusEffectIcon = false;  // what is not shown is never removed, stolen or copied
  SpriteId Icon;
  TextId Name;
  TextId Description;
  int32_t VisibilityOrder = StatusEffectSnapshot::noVisibilityOrder;
  bool CanNotBeRemoved = false;
  bool CanBeCopied = true;

  // A missing icon or name becomes the one that the details have for such an effect.
  void TakeMissingFrom(const StatusEffectDetailsData& details, std::string_view type,
                       std::string_view subType, float value);

  static void Describe(Type<StatusEffectRecord>& type);

 protected:
  // Once the fields are read: for these, a value of the wrong kind is as good as none.
  void ForgetWrongValues(const Json::Value& record);
};
