#pragma once

#include "engine/objects/Object.h"

class BattleModel;
class BattleStage;
class CombatantInstance;
class EventManager;
struct CharacterViewEntry;

// What the performers of one battle ask about their combatants. The battle's host makes it.
class HeroPerformersUC final : public Tracked {
 public:
  HeroPerformersUC(BattleModel& battleModel, BattleStage& stage);

  EventManager& Events() const;
  float GetCalculatedAnimationSpeed() const;

  // Null, with an error in the log, for a stranger. Of a defender who stands in several waves, the newest.
  const CombatantInstance* GetCombatantInstanceForCombatantID(std::string_view combatantID) const;
  int32_t GetFactionByCombatantID(std::string_view combatantID) const;
  std::shared_ptr<const CharacterViewEntry> GetCharacterViewEntryByCombatantID(
      std::string_view combatantID) const;

  Ref<Object> ClaimCharacterModelByCombatantID(std::string_view combatantID) const;
  static void ReleaseCharacterModel(Object& model);

 private:
  const Ref<BattleModel> _battleModel;
  const Ref<BattleStage> _stage;
};
