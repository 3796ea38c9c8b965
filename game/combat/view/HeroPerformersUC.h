#pragma once

#include "engine/objects/Object.h"

class BattleModel;
class BattleStage;
class CombatantInstance;
class EventManager;
struct CharacterViewEntry;

// Tells the performers of one battle about their combatants. The BattleManager creates it.
class HeroPerformersUC final : public Tracked {
 public:
  HeroPerformersUC(BattleModel& battleModel, BattleStage& stage);

  EventManager& Events() const;
  float GetCalculatedAnimationSpeed() const;

  // Logs an error and returns null for an unknown id. For a defender in several waves, returns the newest.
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
